#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "views/Animation.h"
#include "views/Geometry.h"
#include "views/View.h"

struct MenuItem;

namespace views {

class Node;
class Painting;
class Values;
struct Semantics;

/// How a view answers a proposal.
struct Answer {
  Size size;
  /// From the view's top to the baseline of its first line of text.
  std::optional<double> firstBaseline = {};
};

/// Where one of a view's children goes: into `area`, with its own answer to `proposal` as its size.
struct Placement {
  Node* child;
  Rect area;
  ProposedSize proposal;
  Alignment alignment = Alignment::topLeading;
};

struct Arrangement : Answer {
  std::vector<Placement> children = {};
};

/// What an update has changed about a view itself, its children aside.
enum class Difference { none, look, layout };

struct PointerEvent {
  enum class Kind { down, up, move, cancel };
  Kind kind;
  Point position;  ///< In the window.
  bool isInside;   ///< The pointer is over the view that took the press.
  int clicks = 1;
  int modifiers = 0;  ///< Qt::KeyboardModifiers
};

struct KeyEvent {
  int key = 0;        ///< Qt::Key
  int modifiers = 0;  ///< Qt::KeyboardModifiers
  std::string text = {};
  bool isRelease = false;
  bool isRepeat = false;
};

/// The description behind a `View`: never changes once made. What must last lives in the `Node`
/// that stands for it on the screen.
class Element {
 public:
  virtual ~Element() = default;

  /// The views below this one, in painting order. They must live as long as the node's present
  /// element does.
  virtual std::span<const View> children(Node&) const { return {}; }

  /// True for what only groups or informs its children: they count as children of the parent.
  virtual bool isTransparent() const { return false; }
  /// False for what shows nothing and takes no place in a stack: a modified nothing, for example.
  virtual bool isThere(Node&) const { return true; }

  /// True when this element can take over a node that `other`, of the same class, has made.
  virtual bool isSameKindAs(const Element&) const { return true; }
  /// True when the node may keep `other` and all that is below instead of taking over this element.
  virtual bool showsSameAs(const Element&) const { return false; }
  virtual const ViewId* id() const { return nullptr; }

  /// Called when the element takes over its node, before its children are updated. `previous` is
  /// the element that stood there, null at first.
  virtual Difference update(Node&, const Element* previous) const {
    return previous ? differenceFrom(*previous) : Difference::layout;
  }
  /// For elements that look at nothing but themselves.
  virtual Difference differenceFrom(const Element&) const { return Difference::layout; }

  /// The size and the children's places for a proposal. Asked often: answers are remembered until
  /// something below has changed.
  virtual Arrangement arrange(Node&, const ProposedSize&) const { return {}; }
  /// Along which axis a spacer in this view takes room.
  virtual std::optional<Axis> axis() const { return {}; }
  /// Who gets room first in a stack.
  virtual double priority(Node&) const { return 0; }
  /// True when the view builds only those of its rows that can be seen.
  virtual bool isLazy() const { return false; }
  /// True when the child at `index` isn't part of the view but comes up over the window.
  virtual bool presents(size_t /*index*/) const { return false; }
  /// True when the child at `index` is out of view and needn't follow any change until it's seen.
  virtual bool sleeps(Node&, size_t /*index*/) const { return false; }
  /// Where in the window that child goes, as an arrangement of `boxes` in a room of that size.
  /// Called once everything else has its place.
  virtual Arrangement arrangePresented(Node&, const std::vector<Node*>& /*boxes*/, Size /*window*/) const {
    return {};
  }
  /// The name under which others find the place of this view.
  virtual const std::string* mark() const { return nullptr; }
  /// Called after everything has been placed, for those that asked with `ViewTree::checkPlaced`.
  /// What it changes is laid out again before anything is painted.
  virtual void placed(Node&) const {}
  /// Called with the final size before the children are placed; may build them.
  virtual void prepareToPlace(Node&, Size) const {}

  /// The values that the children are given.
  virtual std::shared_ptr<const Values> valuesForChildren(const Node& node) const;

  /// Paints the view and what is in it.
  virtual void paint(Node& node, Painting& painting) const;
  /// True when `paint` draws something of its own, so that a change of place must be painted.
  virtual bool paints() const { return false; }
  /// All that is painted when the view stands at `bounds` and its children cover `children`.
  virtual Rect paintedArea(const Node&, const Rect& bounds, const Rect& children) const {
    return paints() ? bounds.united(children) : children;
  }
  /// True when what the view itself paints follows the places of its children.
  virtual bool paintsAroundChildren() const { return false; }
  /// True when the children are painted elsewhere or otherwise than they stand: whatever changes
  /// in them, the whole of this view is painted again.
  virtual bool transformsPainting() const { return false; }
  /// While true, the view is painted in every frame. Asked only when it transforms.
  virtual bool isMoving(Node&) const { return false; }
  /// What changes below this view are animated with, if not with what is asked for above.
  virtual std::optional<Animation> animationBelow(const Node&) const { return {}; }
  /// True when nothing of the children can be seen or pressed outside of this view.
  virtual bool clips() const { return false; }

  /// True when what is in this view is neither painted nor pressed nor read out.
  virtual bool hides() const { return false; }

  // Pointer and keys. Only views that are shown are asked.

  virtual bool takesPointer(const Node&, Point /*position*/) const { return false; }
  virtual void pointer(Node&, const PointerEvent&) const {}
  /// A finger has come down on the view, or no longer lies there. What a press does comes with `pointer`.
  virtual void touched(Node&, bool /*isHeld*/) const {}
  /// True when the pointer goes through this view and all that is in it.
  virtual bool ignoresPointer() const { return false; }
  virtual bool wantsHover() const { return false; }
  virtual void hover(Node&, bool /*isInside*/) const {}
  virtual const std::string* tooltip() const { return nullptr; }
  virtual const std::vector<MenuItem>* contextMenu() const { return nullptr; }
  /// True when the view has moved its content by some of `distance`.
  virtual bool scroll(Node&, Point /*distance*/) const { return false; }

  /// Scrolls until `area` of the window can be seen.
  virtual void reveal(Node&, const Rect& /*area*/) const {}
  /// True when the view takes the keys that scroll, although it isn't in focus.
  virtual bool scrollsByKey() const { return false; }

  virtual bool takesFocus(const Node&) const { return false; }
  /// True when Tab stops only once in this view.
  virtual bool isOneTabStop() const { return false; }
  /// True for what people type into: a panel begins there.
  virtual bool takesText() const { return false; }
  /// The keyboard focus has come to this view or something in it, or gone from there.
  virtual void focus(Node&, bool /*isInside*/) const {}
  /// It is in this view, and people begin or cease to see it.
  virtual void focusIsSeen(Node&) const {}
  /// True when the key was for this view. Asked from the view in focus outwards.
  virtual bool key(Node&, const KeyEvent&) const { return false; }
  /// True when no other view may see the key. Asked for every press and release in the window.
  virtual bool swallows(const KeyEvent&) const { return false; }
  /// True when the key presses the button in this view, wherever the focus is.
  virtual bool answers(const KeyEvent&) const { return false; }
  /// Does what a click does. False for what can't be pressed now.
  virtual bool press(Node&) const { return false; }
  /// While this view is shown, nothing outside of it can be reached.
  virtual bool isModal() const { return false; }

  /// True for elements that want the calls below. They come in the order of the modifiers, inner
  /// ones first.
  virtual bool followsLife() const { return false; }
  /// The view has been painted: for the first time since it came on the screen, or again after an
  /// update.
  virtual void appeared(Node&) const {}
  virtual void painted(Node&) const {}
  /// What to do once the view has left the screen; its node may be gone by then.
  virtual std::function<void()> farewell(Node&) const { return {}; }

  /// Turns what the children tell assistive technologies into what this view tells.
  virtual void describe(Node&, std::vector<Semantics>&) const {}
};

/// An element around one view.
class Wrapper : public Element {
 public:
  explicit Wrapper(View content) : content_(std::move(content)) {}
  std::span<const View> children(Node&) const override { return {&content_, 1}; }
  bool isThere(Node& node) const override;
  /// The size and baseline of what it holds. Several views stand below each other.
  Arrangement arrange(Node& node, const ProposedSize& proposal) const override;
  double priority(Node& node) const override;

 protected:
  View content_;
};

/// A wrapper that only informs what it holds, or is informed by it.
class TransparentWrapper : public Wrapper {
 public:
  using Wrapper::Wrapper;
  bool isTransparent() const override { return true; }
  Difference differenceFrom(const Element&) const override { return Difference::none; }
};

template <class Kind, class... Arguments>
View make(Arguments&&... arguments) {
  return View(std::static_pointer_cast<const Element>(
      std::make_shared<const Kind>(std::forward<Arguments>(arguments)...)));
}

}  // namespace views
