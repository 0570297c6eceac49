#include "views/Stacks.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "views/tree/Arranging.h"
#include "views/tree/Painting.h"

namespace views {

namespace {

/// Reads and makes sizes along a stack ("length") and across it ("breadth").
struct Direction {
  Axis axis;

  bool isRow() const { return axis == Axis::horizontal; }
  double length(Size size) const { return isRow() ? size.width : size.height; }
  double breadth(Size size) const { return isRow() ? size.height : size.width; }
  Size size(double length, double breadth) const {
    return isRow() ? Size{length, breadth} : Size{breadth, length};
  }
  std::optional<double> length(const ProposedSize& proposal) const {
    return isRow() ? proposal.width : proposal.height;
  }
  ProposedSize with(ProposedSize proposal, std::optional<double> length) const {
    (isRow() ? proposal.width : proposal.height) = length;
    return proposal;
  }
};

/// What each view of a stack is offered, so that all fit as well as they can.
std::vector<ProposedSize> shareRoom(Direction direction, double spacing, const std::vector<Node*>& boxes,
                                    const ProposedSize& proposal) {
  std::vector<ProposedSize> offers(boxes.size(), proposal);
  const std::optional<double> offered = direction.length(proposal);
  if (!offered || boxes.size() == 1) return offers;

  const auto lengthFor = [&](size_t index, double length) {
    return direction.length(boxes[index]->answer(direction.with(proposal, length)).size);
  };
  struct Claim {
    size_t index;
    double priority;
    double least = 0;
    double leeway = 0;
  };
  std::vector<Claim> claims;
  claims.reserve(boxes.size());
  for (size_t index = 0; index < boxes.size(); ++index)
    claims.push_back({index, boxes[index]->element().priority(*boxes[index])});
  std::ranges::stable_sort(claims, std::ranges::greater(), &Claim::priority);

  double left = std::max(0.0, *offered - spacing * static_cast<double>(boxes.size() - 1));
  double reserved = 0;
  const double highest = claims.front().priority;
  for (Claim& claim : claims) {
    if (claim.priority == highest) continue;
    claim.least = lengthFor(claim.index, 0);
    reserved += claim.least;
  }
  for (auto group = claims.begin(); group != claims.end();) {
    const auto end = std::find_if(group, claims.end(),
                                  [&](const Claim& claim) { return claim.priority != group->priority; });
    if (group->priority != highest) {
      for (auto claim = group; claim != end; ++claim) reserved -= claim->least;
    }
    double others = 0;  // The least that the rest of the group needs.
    if (end - group > 1) {
      for (auto claim = group; claim != end; ++claim) {
        claim->least = lengthFor(claim->index, 0);
        claim->leeway = lengthFor(claim->index, unlimited) - claim->least;
        others += claim->least;
      }
      // Those that can't give way take theirs before the others share the rest.
      std::stable_sort(group, end,
                       [](const Claim& one, const Claim& other) { return one.leeway < other.leeway; });
    }
    for (; group != end; ++group) {
      others -= group->least;
      const double room = std::max(0.0, left - reserved);
      const double share = std::clamp(room - others, 0.0, room / static_cast<double>(end - group));
      offers[group->index] = direction.with(proposal, share);
      if (std::isfinite(left)) left -= lengthFor(group->index, share);
    }
  }
  return offers;
}

class Stack final : public Element {
 public:
  Stack(Axis axis, StackOptions options, std::vector<View> children)
      : axis_(axis), options_(options), children_(std::move(children)) {}

  std::span<const View> children(Node&) const override { return children_; }
  std::optional<Axis> axis() const override { return axis_; }
  Difference differenceFrom(const Element& other) const override {
    const auto& previous = static_cast<const Stack&>(other);
    if (axis_ != previous.axis_ || options_.alignment != previous.options_.alignment
        || options_.spacing != previous.options_.spacing) {
      return Difference::layout;
    }
    return options_.behindEach == previous.options_.behindEach ? Difference::none : Difference::look;
  }
  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    return arrangeStack(axis_, options_, node.boxes(), proposal);
  }

  bool paints() const override { return options_.behindEach.has_value(); }
  bool paintsAroundChildren() const override { return paints(); }
  void paint(Node& node, Painting& painting) const override {
    if (options_.behindEach) {
      for (const Node* box : node.boxes()) {
        painting.painter().fillRect(toQt(onPixels(painting.painter(), box->bounds())),
                                    toQt(*options_.behindEach));
      }
    }
    painting.paintChildren(node);
  }

 private:
  Axis axis_;
  StackOptions options_;
  std::vector<View> children_;
};

class Layers final : public Element {
 public:
  Layers(Alignment alignment, std::vector<View> children)
      : alignment_(alignment), children_(std::move(children)) {}

  std::span<const View> children(Node&) const override { return children_; }
  Difference differenceFrom(const Element& other) const override {
    return alignment_ == static_cast<const Layers&>(other).alignment_ ? Difference::none : Difference::layout;
  }
  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    Arrangement arrangement;
    for (Node* box : node.boxes()) {
      const Size size = box->answer(proposal).size;
      arrangement.size = {std::max(arrangement.size.width, size.width),
                          std::max(arrangement.size.height, size.height)};
      arrangement.children.push_back({box, {}, proposal, alignment_});
    }
    for (Placement& placement : arrangement.children) {
      placement.area = Rect::at({}, arrangement.size);
      const Answer answer = placement.child->answer(proposal);
      if (answer.firstBaseline && !arrangement.firstBaseline) {
        arrangement.firstBaseline =
            *answer.firstBaseline + alignedOrigin(alignment_, answer.size, arrangement.size).y;
      }
    }
    return arrangement;
  }

 private:
  Alignment alignment_;
  std::vector<View> children_;
};

class Spacer final : public Element {
 public:
  explicit Spacer(double minimumLength) : minimumLength_(minimumLength) {}

  Difference differenceFrom(const Element& other) const override {
    return minimumLength_ == static_cast<const Spacer&>(other).minimumLength_ ? Difference::none
                                                                              : Difference::layout;
  }
  double priority(Node&) const override { return -unlimited; }
  /// Room along the stack only: across it, a spacer is as thin as can be.
  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    const Node* parent = node.parent();
    while (parent && parent->element().isTransparent()) parent = parent->parent();
    const Direction direction = {parent ? parent->element().axis().value_or(Axis::vertical) : Axis::vertical};
    return {{direction.size(std::max(minimumLength_, direction.length(proposal).value_or(0)), 0)}};
  }

 private:
  double minimumLength_;
};

}  // namespace

Arrangement arrangeStack(Axis axis, const StackOptions& options, const std::vector<Node*>& boxes,
                         const ProposedSize& proposal) {
  if (boxes.empty()) return {};
  const Direction direction = {axis};
  const std::vector<ProposedSize> offers = shareRoom(direction, options.spacing, boxes, proposal);
  const bool alignsText = direction.isRow() && options.alignment == Alignment::firstTextBaseline;

  double baseline = 0;
  if (alignsText) {
    for (size_t index = 0; index < boxes.size(); ++index) {
      const Answer answer = boxes[index]->answer(offers[index]);
      baseline = std::max(baseline, answer.firstBaseline.value_or(answer.size.height));
    }
  }

  Arrangement arrangement;
  double length = 0;
  double breadth = 0;
  for (size_t index = 0; index < boxes.size(); ++index) {
    const Answer answer = boxes[index]->answer(offers[index]);
    const double drop = alignsText ? baseline - answer.firstBaseline.value_or(answer.size.height) : 0;
    if (index > 0) length += options.spacing;
    arrangement.children.push_back({boxes[index], Rect::at({length, drop}, answer.size), offers[index]});
    length += direction.length(answer.size);
    breadth = std::max(breadth, direction.breadth(answer.size) + drop);
  }
  arrangement.size = direction.size(std::max(0.0, length), breadth);

  for (Placement& placement : arrangement.children) {
    Rect& area = placement.area;
    if (!direction.isRow()) area = Rect::at({0, area.x}, area.size());
    if (!alignsText) {
      const Point aligned = alignedOrigin(options.alignment, area.size(), arrangement.size);
      (direction.isRow() ? area.y : area.x) = direction.isRow() ? aligned.y : aligned.x;
    }
    const auto firstBaseline = placement.child->answer(placement.proposal).firstBaseline;
    if (firstBaseline && !arrangement.firstBaseline) arrangement.firstBaseline = area.y + *firstBaseline;
  }
  return arrangement;
}

Arrangement arrangeAsOne(const std::vector<Node*>& boxes, const ProposedSize& proposal) {
  if (boxes.size() != 1) return arrangeStack(Axis::vertical, {.spacing = 0}, boxes, proposal);
  const Answer answer = boxes[0]->answer(proposal);
  return {answer, {{boxes[0], Rect::at({}, answer.size), proposal}}};
}

Arrangement moved(Arrangement inner, Point offset, Size size) {
  inner.size = size;
  if (inner.firstBaseline) *inner.firstBaseline += offset.y;
  for (Placement& placement : inner.children) placement.area = placement.area.movedBy(offset);
  return inner;
}

View stack(Axis axis, StackOptions options, std::vector<View> children) {
  return make<Stack>(axis, options, std::move(children));
}

View layers(Alignment alignment, std::vector<View> children) {
  return make<Layers>(alignment, std::move(children));
}

}  // namespace views

View spacer(double minimumLength) {
  return views::make<views::Spacer>(minimumLength);
}
