#include "views/Measuring.h"

#include <array>
#include <optional>

#include "views/tree/Arranging.h"
#include "views/tree/ViewTree.h"

namespace views {

namespace {

class Marked final : public Wrapper {
 public:
  Marked(View content, std::string name) : Wrapper(std::move(content)), name_(std::move(name)) {}
  Difference differenceFrom(const Element&) const override { return Difference::none; }
  const std::string* mark() const override { return &name_; }

 private:
  std::string name_;
};

const Node* findMark(Node& node, const std::string& name) {
  if (node.element().mark() && *node.element().mark() == name) return &node;
  for (Node* box : node.boxes()) {
    if (!box->isPlaced()) continue;
    if (const Node* found = findMark(*box, name)) return found;
  }
  return nullptr;
}

class OverMark final : public Element {
 public:
  OverMark(View content, std::string name, View over)
      : views_{std::move(content), std::move(over)}, name_(std::move(name)) {}

  std::span<const View> children(Node&) const override { return views_; }
  bool isThere(Node& node) const override { return !node.boxesOf(0).empty(); }
  Difference differenceFrom(const Element&) const override { return Difference::none; }

  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    Arrangement arrangement = arrangeAsOne(node.boxesOf(0), proposal);
    const auto& place = node.data<Found>().place;
    if (!place) return arrangement;
    for (Node* box : node.boxesOf(1)) {
      arrangement.children.push_back({box, *place, place->size(), Alignment::center});
    }
    return arrangement;
  }
  void prepareToPlace(Node& node, Size) const override { node.tree().checkPlaced(node); }
  void placed(Node& node) const override {
    std::optional<Rect> place;
    for (Node* box : node.boxesOf(0)) {
      const Node* marked = findMark(*box, name_);
      if (!marked) continue;
      const Point origin = node.placeInWindow().origin();
      place = marked->placeInWindow().movedBy({-origin.x, -origin.y});
      break;
    }
    if (std::exchange(node.data<Found>().place, place) != place) node.placementChanged();
  }

 private:
  struct Found {
    std::optional<Rect> place;
  };
  std::array<View, 2> views_;
  std::string name_;
};

}  // namespace

}  // namespace views

Modifier mark(std::string name) {
  return [=](View view) { return views::make<views::Marked>(std::move(view), name); };
}

Modifier overMark(std::string name, View over) {
  return [=](View view) { return views::make<views::OverMark>(std::move(view), name, over); };
}
