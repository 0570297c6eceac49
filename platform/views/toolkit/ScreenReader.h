#pragma once

#include <QAccessible>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "views/tree/Semantics.h"

class ViewWidget;

namespace views {

/// Shows the elements of a window to assistive technologies, which reach it through the toolkit. It
/// costs next to nothing until one of them is there.
class ScreenReader {
 public:
  /// Makes all windows known to the toolkit. Safe to repeat.
  static void install();

  explicit ScreenReader(ViewWidget& widget) : widget_(widget) {}
  ~ScreenReader();
  ScreenReader(const ScreenReader&) = delete;
  ScreenReader& operator=(const ScreenReader&) = delete;

  /// Tells readers what the last update has changed.
  void treeChanged();
  /// Moves the reader's attention to the first element in the view.
  void moveTo(const Node& node);
  /// Says once more where the focus is: the window has come back to the front.
  void windowCameBack() { attended_ = 0; }
  /// Has the text spoken.
  void say(const std::string& text);
  /// The last of what was said.
  const std::vector<std::string>& said() const { return said_; }

  // Elements are known by the numbers of their nodes.

  /// What the window says now.
  const std::vector<Semantics>& elements();
  const Semantics* find(std::uint64_t node);
  const Semantics* parentOf(std::uint64_t node);
  const Semantics* focused();
  QAccessibleInterface* interfaceOf(const Semantics& element);
  ViewWidget& widget() { return widget_; }

 private:
  struct Place {
    const Semantics* element;
    const Semantics* parent;
  };
  /// What a reader was told of an element.
  struct Told {
    std::string label, description;
    std::optional<Semantics::Range> range;
    std::map<std::string, bool> states;
    bool operator==(const Told&) const = default;
  };
  static Told toldOf(const Semantics& element);
  void tellChange(const Semantics& element, const Told& before, const Told& now);
  void signal(QAccessibleInterface& source, const char* name, const std::string& detail, int value,
              const QVariant& content);
  void refresh();
  void list(const std::vector<Semantics>& elements, const Semantics* parent);

  ViewWidget& widget_;
  std::uint64_t seenTurn_ = UINT64_MAX;
  std::vector<Semantics> elements_;
  std::map<std::uint64_t, Place> places_;
  std::map<std::uint64_t, QAccessible::Id> interfaces_;
  std::map<std::uint64_t, Told> told_;
  std::uint64_t attended_ = 0;  ///< The number of the view that had the reader's attention last.
  std::vector<std::string> said_;
  std::vector<QAccessible::Id> notices_;  ///< Of the last of them, while somebody listens.
};

}  // namespace views
