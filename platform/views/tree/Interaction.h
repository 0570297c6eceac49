#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "views/tree/Haste.h"
#include "views/tree/Node.h"

namespace views {

/// Brings pointer and keys to the views of a tree, and knows which one has the keyboard focus.
///
/// While a modal view is shown, everything outside of it is out of reach.
class Interaction {
 public:
  explicit Interaction(ViewTree& tree) : tree_(tree) {}

  void pointerMoved(Point position);
  void pointerLeft();
  void pointerPressed(const Press& press, int clicks = 1, int modifiers = 0);
  void pointerReleased(const Press& press);

  /// A finger may still go on to scroll. So what it has come down on only looks pressed until it's lifted.
  void fingerPressed(const Press& press);
  /// It won't press anything.
  void fingerMovedOn();
  void fingerLifted(const Press& press);

  /// The innermost view at `position`, the foremost first, for which `isWanted` holds.
  Node* find(Point position, const std::function<bool(Node&)>& isWanted) const;
  /// True when something there has moved by some of `distance`.
  bool scroll(Point position, Point distance);

  /// The view whose tooltip shows while the pointer rests at `position`.
  Node* withTooltip(Point position) const;

  /// True when a view keeps the key from all others. Has to be asked first, for presses and
  /// releases alike.
  bool swallows(const KeyEvent& event) const;
  /// True when the key was for the view in focus, moved the focus, or pressed a button by shortcut.
  bool key(const Press& press);
  /// Presses the button that has this shortcut.
  bool pressShortcut(const KeyEvent& event);

  /// False for what lies behind a modal view.
  bool reaches(const Node& node) const;

  Node* focused() const { return focused_; }
  /// Whether people see where the focus is. A press of the pointer hides it, the next key shows it again.
  bool showsFocus() const { return showsFocus_; }
  void focus(Node* node);
  /// The same, and scrolls there.
  void goTo(Node& node);
  void moveFocus(bool isForward);
  /// Where the window's work begins, if nothing in it has the focus yet.
  void begin();
  /// All views that take the focus now, in the order of Tab.
  std::vector<Node*> focusOrder() const;
  static std::vector<Node*> focusOrderIn(Node& node);
  static Node* firstFocusable(Node& node);

  void isLeaving(const Node& node);
  /// Moves the focus into a panel that has come up, back to where it was when that has gone, and on to the
  /// neighbour of a view that has gone.
  void treeChanged();
  Haste& haste() { return haste_; }

 private:
  /// Where the focus is, or was when something modal covered it.
  struct Place {
    std::uint64_t panel = 0;    ///< The number of the modal view, 0 for the page.
    std::uint64_t focused = 0;  ///< Likewise, 0 for none.
    /// All controls that there were, by which a neighbour is found.
    std::vector<std::uint64_t> controls = {};
    /// What the control in focus says, and what those said that went while they had it, the newest last. By
    /// these, people find back to where they left a page.
    std::string name = {};
    bool isOff = false;  ///< That control, so nobody went anywhere with it.
    std::vector<std::string> left = {};
  };

  Node& reachable() const;
  std::vector<Node*> controls() const;
  Node* beginningOf(Node& panel) const;
  static Node* returnedOf(Place& place, const std::vector<Node*>& controls);
  static Node* heirOf(const std::vector<Node*>& controls);
  static Node* remainingOf(Place& place, const std::vector<Node*>& controls);
  /// The view that would take the press now.
  Node* targetOf(const Press& press) const;
  /// The same, or null when people mean something else.
  Node* meantBy(const Press& press);
  void showFocus(bool isShown);
  void hoverOnly(const std::vector<Node*>& nodes);

  ViewTree& tree_;
  Haste haste_;
  Node* focused_ = nullptr;
  bool showsFocus_ = true;
  /// What the view that took the focus with it stood in, until those around it have been told.
  Node* bereft_ = nullptr;
  /// The page and the panels over it. The last one can be reached.
  std::vector<Place> places_ = {{}};
  Node* pressed_ = nullptr;
  std::vector<Node*> hovered_;
  std::optional<Point> pointer_;
};

/// True when the view and all around it may be used.
bool isEnabled(const Node& node);

}  // namespace views
