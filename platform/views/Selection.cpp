#include "views/Selection.h"

#include <Qt>

#include "views/Stacks.h"
#include "views/tree/FocusRing.h"
#include "views/tree/Painting.h"
#include "views/tree/Semantics.h"
#include "views/tree/ViewTree.h"

namespace views {

namespace {

class Row final : public Wrapper {
 public:
  Row(View content, bool isSelected, std::function<void()> choose)
      : Wrapper(std::move(content)), isSelected_(isSelected), choose_(std::move(choose)) {}

  bool isSelected() const { return isSelected_; }

  Difference differenceFrom(const Element&) const override { return Difference::none; }
  bool takesPointer(const Node&, Point) const override { return true; }
  void pointer(Node& node, const PointerEvent& event) const override {
    if (event.kind != PointerEvent::Kind::down || !isEnabled(node)) return;
    for (Node* list = node.parent(); list; list = list->parent()) {
      if (!list->element().takesFocus(*list)) continue;
      node.tree().interaction().focus(list);
      break;
    }
    // With a key held, a click on the selected row would mean to take it out of the selection.
    if (!isSelected_ || event.modifiers == 0) press(node);
  }
  bool press(Node& node) const override {
    if (!isEnabled(node)) return false;
    const std::function<void()> choose = choose_;
    choose();
    return true;
  }
  void describe(Node& node, std::vector<Semantics>& elements) const override {
    Semantics row = {
        .node = &node, .role = Role::listItem, .label = joinedLabels(elements), .bounds = node.bounds()};
    row.isSelected = isSelected_;
    row.isEnabled = isEnabled(node);
    row.press = [&node] { node.element().press(node); };
    elements = {std::move(row)};
  }

 private:
  bool isSelected_;
  std::function<void()> choose_;
};

class List final : public Wrapper {
 public:
  List(View rows, size_t count, std::optional<size_t> selected, std::function<void(size_t)> choose)
      : Wrapper(std::move(rows)), count_(count), selected_(selected), choose_(std::move(choose)) {}

  Difference differenceFrom(const Element& other) const override {
    return selected_ == static_cast<const List&>(other).selected_ ? Difference::none : Difference::look;
  }

  bool paints() const override { return true; }
  Rect paintedArea(const Node&, const Rect& bounds, const Rect& children) const override {
    return FocusRing::area(bounds).united(children);
  }
  /// The selected row shows that the list has the focus.
  void paint(Node& node, Painting& painting) const override {
    painting.paintChildren(node);
    if (node.tree().interaction().focused() != &node) return;
    const Node* selected = selectedRow(node);
    FocusRing::paint(selected ? *selected : node, painting);
  }

  bool takesFocus(const Node& node) const override { return node.value(isFocusableKey); }
  void focus(Node& node, bool) const override { node.lookChanged(); }
  bool key(Node&, const KeyEvent& event) const override {
    const std::function<void(size_t)> choose = choose_;
    if (event.key == Qt::Key_Space || event.key == Qt::Key_Return || event.key == Qt::Key_Enter) {
      if (selected_ && !event.isRepeat) choose(*selected_);
      return true;
    }
    if (event.key != Qt::Key_Up && event.key != Qt::Key_Down) return false;
    if (count_ == 0) return true;
    size_t next = event.key == Qt::Key_Down ? 0 : count_ - 1;
    if (selected_)
      next = event.key == Qt::Key_Down ? std::min(*selected_ + 1, count_ - 1) : *selected_ - (*selected_ > 0);
    if (next != selected_) choose(next);
    return true;
  }
  void describe(Node& node, std::vector<Semantics>& elements) const override {
    Semantics list = {.node = &node, .role = Role::list, .bounds = node.bounds()};
    list.isFocused = node.tree().interaction().focused() == &node;
    list.takesFocus = isEnabled(node) && takesFocus(node);
    list.children = std::exchange(elements, {});
    for (Semantics& row : list.children)
      if (row.isSelected) row.isFocused = row.takesFocus = list.isFocused;
    elements.push_back(std::move(list));
  }

 private:
  static const Node* selectedRow(const Node& node) {
    for (const auto& child : node.children()) {
      if (!child) continue;
      const auto* row = dynamic_cast<const Row*>(&child->element());
      if (row && row->isSelected()) return child.get();
      const Node* found = row ? nullptr : selectedRow(*child);
      if (found) return found;
    }
    return nullptr;
  }

  size_t count_;
  std::optional<size_t> selected_;
  std::function<void(size_t)> choose_;
};

}  // namespace

View selectionList(std::vector<View> rows, std::optional<size_t> selected,
                   std::function<void(size_t)> choose) {
  const size_t count = rows.size();
  for (size_t index = 0; index < count; ++index) {
    rows[index] = make<Row>(std::move(rows[index]), index == selected, [choose, index] { choose(index); });
  }
  return make<List>(vstack({.alignment = Alignment::leading, .spacing = 0}, std::move(rows)), count, selected,
                    std::move(choose));
}

}  // namespace views
