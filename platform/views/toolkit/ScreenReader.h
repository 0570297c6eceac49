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
  /// Has the text spoken.
  void say(const std::string& text);
  /// The last of what was said.
  const std::vector<std::string>& said() const { return said_; }

  /// What the window says now.
  const std::vector<Semantics>& elements();
  const Semantics* find(const Node* node);
  const Semantics* parentOf(const Node* node);
  QAccessibleInterface* interfaceOf(const Semantics& element);
  ViewWidget& widget() { return widget_; }

 private:
  struct Place {
    const Semantics* element;
    const Semantics* parent;
  };
  void refresh();
  void list(const std::vector<Semantics>& elements, const Semantics* parent);

  ViewWidget& widget_;
  std::uint64_t seenTurn_ = UINT64_MAX;
  std::vector<Semantics> elements_;
  std::map<const Node*, Place> places_;
  std::map<const Node*, QAccessible::Id> interfaces_;
  const Node* focused_ = nullptr;
  std::vector<std::string> said_;
};

}  // namespace views
