/*
 * Answers size proposals for elements that change a view's room, decorate it, choose among views
 * or arrange several. The functions at the end make these elements; during layout, their `arrange`
 * asks the boxes of the node, often with a changed proposal, and returns a size with the places of
 * the children. Most of them hold just their settings, so they can be asked repeatedly with
 * different proposals. `WithSize` also keeps state in its node, because its content is built once
 * the final size is known.
 */
#include "views/Layout.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "views/tree/Arranging.h"

namespace views {

namespace {

// An open length stays open. The lower bound is applied last and wins if the two contradict each
// other: a length of 50 with least 80 and most 60 gives 80. Without a lower bound the result still
// doesn't go below 0.
std::optional<double> within(std::optional<double> length, std::optional<double> least,
                             std::optional<double> most) {
  if (!length) return {};
  return std::max(least.value_or(0), std::min(*length, most.value_or(unlimited)));
}

class Framed final : public Wrapper {
 public:
  Framed(View content, Frame frame) : Wrapper(std::move(content)), frame_(frame) {}

  Difference differenceFrom(const Element& other) const override {
    return frame_ == static_cast<const Framed&>(other).frame_ ? Difference::none : Difference::layout;
  }
  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    const Lengths width = {frame_.width, frame_.minWidth, frame_.idealWidth, frame_.maxWidth};
    const Lengths height = {frame_.height, frame_.minHeight, frame_.idealHeight, frame_.maxHeight};
    Arrangement inner =
        arrangeAsOne(node.boxes(), {width.offer(proposal.width), height.offer(proposal.height)});
    const Size size = {width.answer(proposal.width, inner.size.width),
                       height.answer(proposal.height, inner.size.height)};
    const Point offset = alignedOrigin(frame_.alignment, inner.size, size);
    return moved(std::move(inner), offset, size);
  }

 private:
  struct Lengths {
    std::optional<double> fixed;
    std::optional<double> least;
    std::optional<double> ideal;
    std::optional<double> most;

    std::optional<double> offer(std::optional<double> offered) const {
      // The ideal length stands in for an open proposal before the limits apply. With ideal 200
      // and most 150, the content is offered 150; without an ideal it gets the open proposal.
      return fixed ? fixed : within(offered ? offered : ideal, least, most);
    }
    double answer(std::optional<double> offered, double content) const {
      if (fixed) return *fixed;
      if (!offered) return *within(ideal.value_or(content), least, most);
      // With a limit, the frame takes what is offered up to there, but no less than its content.
      const double wanted = most ? std::max(content, *offered) : content;
      // With most 200 and content 120, an offer of 80 gives 120, 150 gives 150 and 300 gives 200.
      // Without a limit the offer plays no part, and the content's length is raised to `least` if
      // need be.
      return *within(wanted, least, most);
    }
  };

  Frame frame_;
};

class Padded final : public Wrapper {
 public:
  Padded(View content, double left, double top, double right, double bottom)
      : Wrapper(std::move(content)), left_(left), top_(top), right_(right), bottom_(bottom) {}

  Difference differenceFrom(const Element& other) const override {
    const auto& previous = static_cast<const Padded&>(other);
    return left_ == previous.left_ && top_ == previous.top_ && right_ == previous.right_
                   && bottom_ == previous.bottom_
               ? Difference::none
               : Difference::layout;
  }
  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    // Open lengths stay open, and the content isn't offered less than 0. Negative padding enlarges
    // the offer: -10 on both sides turns 100 into 120. Content that takes it all then counts as
    // 100 wide again, and starts at -10.
    const auto shrunk = [](std::optional<double> length, double by) {
      return length ? std::optional(std::max(0.0, *length - by)) : std::nullopt;
    };
    Arrangement inner = arrangeAsOne(
        node.boxes(), {shrunk(proposal.width, left_ + right_), shrunk(proposal.height, top_ + bottom_)});
    const Size size = {std::max(0.0, inner.size.width + left_ + right_),
                       std::max(0.0, inner.size.height + top_ + bottom_)};
    return moved(std::move(inner), {left_, top_}, size);
  }

 private:
  double left_, top_, right_, bottom_;
};

class HeldAtIdeal final : public Wrapper {
 public:
  HeldAtIdeal(View content, bool width, bool height)
      : Wrapper(std::move(content)), width_(width), height_(height) {}

  Difference differenceFrom(const Element& other) const override {
    const auto& previous = static_cast<const HeldAtIdeal&>(other);
    return width_ == previous.width_ && height_ == previous.height_ ? Difference::none : Difference::layout;
  }
  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    // An open length asks the content for its ideal one. The answer is passed on as it is, so a
    // held view can come out larger than what was proposed.
    return arrangeAsOne(node.boxes(),
                        {width_ ? std::nullopt : proposal.width, height_ ? std::nullopt : proposal.height});
  }

 private:
  bool width_, height_;
};

class Prioritized final : public Wrapper {
 public:
  Prioritized(View content, double priority) : Wrapper(std::move(content)), priority_(priority) {}

  Difference differenceFrom(const Element& other) const override {
    return priority_ == static_cast<const Prioritized&>(other).priority_ ? Difference::none
                                                                         : Difference::layout;
  }
  double priority(Node&) const override { return priority_; }

 private:
  double priority_;
};

/// A view with another one behind or in front of it.
class Decorated final : public Element {
 public:
  enum class Side { behind, inFront };

  // The index carries the side: the decoration is child 0 when it is behind the content and child
  // 1 when in front. `arrange` finds it at `1 - content_`.
  Decorated(View content, View decoration, Side side, Alignment alignment)
      : content_(side == Side::behind ? 1 : 0), alignment_(alignment) {
    views_[content_] = std::move(content);
    views_[1 - content_] = std::move(decoration);
  }

  std::span<const View> children(Node&) const override { return views_; }
  bool isThere(Node& node) const override { return !node.boxesOf(content_).empty(); }
  // Changing sides swaps the two indexes. Such elements aren't the same kind, or the old content
  // would be paired with the new decoration.
  bool isSameKindAs(const Element& other) const override {
    return content_ == static_cast<const Decorated&>(other).content_;
  }
  Difference differenceFrom(const Element& other) const override {
    return alignment_ == static_cast<const Decorated&>(other).alignment_ ? Difference::none
                                                                         : Difference::layout;
  }
  // Passes on the content's priority, so that a background doesn't hide it from a stack. Content
  // of no box or of several counts as 0.
  double priority(Node& node) const override {
    const auto content = node.boxesOf(content_);
    return content.size() == 1 ? content[0]->element().priority(*content[0]) : 0;
  }
  // The content is arranged as if it were alone, and its size is what the decoration is offered. A
  // decoration that answers with more doesn't enlarge the whole.
  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    Arrangement arrangement = arrangeAsOne(node.boxesOf(content_), proposal);
    for (Node* box : node.boxesOf(1 - content_)) {
      arrangement.children.push_back({box, Rect::at({}, arrangement.size), arrangement.size, alignment_});
    }
    return arrangement;
  }

 private:
  size_t content_;
  Alignment alignment_;
  std::array<View, 2> views_;
};

class FirstThatFits final : public Element {
 public:
  FirstThatFits(Axis axis, std::vector<View> candidates) : axis_(axis), candidates_(std::move(candidates)) {}

  std::span<const View> children(Node&) const override { return candidates_; }
  Difference differenceFrom(const Element& other) const override {
    return axis_ == static_cast<const FirstThatFits&>(other).axis_ ? Difference::none : Difference::layout;
  }
  double priority(Node& node) const override {
    const auto first = node.boxesOf(0);
    return first.size() == 1 ? first[0]->element().priority(*first[0]) : 0;
  }
  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    // The last candidate isn't measured, as it is taken when nothing before it fits. With 300
    // offered and ideal widths of 420, 280 and 100, the second is chosen, and then arranged with
    // the real proposal.
    for (size_t index = 0; index + 1 < candidates_.size(); ++index) {
      const auto boxes = node.boxesOf(index);
      if (fits(boxes, proposal)) return arrangeAsOne(boxes, proposal);
    }
    return arrangeAsOne(node.boxesOf(candidates_.size() - 1), proposal);
  }

 private:
  bool fits(const std::vector<Node*>& boxes, const ProposedSize& proposal) const {
    // Sums of the same lengths in another order differ in their last bits.
    constexpr double tolerance = 0.001;
    // Leaving the axis open makes the candidates tell their ideal length there, while the other
    // axis keeps its proposal. If the axis is open to begin with, the first candidate fits at
    // once.
    if (axis_ == Axis::horizontal) {
      return !proposal.width
             || arrangeAsOne(boxes, {{}, proposal.height}).size.width <= *proposal.width + tolerance;
    }
    return !proposal.height
           || arrangeAsOne(boxes, {proposal.width, {}}).size.height <= *proposal.height + tolerance;
  }

  Axis axis_;
  std::vector<View> candidates_;
};

/// Cells in rows of equal columns.
class Grid final : public Wrapper {
 public:
  Grid(View cells, AdaptiveGrid grid) : Wrapper(std::move(cells)), adaptive_(grid) {}
  Grid(View cells, ColumnGrid grid) : Wrapper(std::move(cells)), columns_(grid) {}

  bool isThere(Node&) const override { return true; }
  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    const auto& boxes = node.boxes();
    const double spacing = adaptive_ ? adaptive_->spacing : columns_.columnSpacing;
    const double rowSpacing = adaptive_ ? adaptive_->spacing : columns_.rowSpacing;
    const size_t columns = columnCount(proposal.width, boxes.size());
    // `columnCount` gives at least 1, so the subtraction can't wrap around.
    const auto gaps = static_cast<double>(columns - 1);
    std::optional<double> cellWidth;
    if (proposal.width)
      cellWidth = std::max(0.0, (*proposal.width - spacing * gaps) / static_cast<double>(columns));
    // An open or infinite width can't be shared out, so the columns become as wide as the widest
    // cell wants to be.
    if (!cellWidth || !std::isfinite(*cellWidth)) cellWidth = widestCell(boxes);

    Arrangement arrangement;
    double top = 0;
    for (size_t row = 0; row < boxes.size(); row += columns) {
      if (row > 0) top += rowSpacing;
      const size_t end = std::min(row + columns, boxes.size());
      // The row's height must be known before its cells are placed, as they are aligned within the
      // full height. That takes two passes; the last row may be short, hence `end`.
      double height = 0;
      for (size_t index = row; index < end; ++index) {
        height = std::max(height, boxes[index]->answer({cellWidth, {}}).size.height);
      }
      for (size_t index = row; index < end; ++index) {
        const double left = static_cast<double>(index - row) * (*cellWidth + spacing);
        arrangement.children.push_back({boxes[index],
                                        {left, top, *cellWidth, height},
                                        {cellWidth, {}},
                                        adaptive_ ? adaptive_->cellAlignment : Alignment::center});
      }
      top += height;
    }
    arrangement.size = {*cellWidth * static_cast<double>(columns) + spacing * gaps, top};
    return arrangement;
  }

 private:
  size_t columnCount(std::optional<double> width, size_t cells) const {
    if (!adaptive_) return std::max<size_t>(1, columns_.columns);
    if (!width || !std::isfinite(*width)) return std::max<size_t>(1, cells);
    // There is one gap less than there are columns, so a gap is added to the width before
    // dividing. For a width of 500, a minimum of 120 and gaps of 8, 508 / 128 is 3.97, which gives
    // 3 columns of about 161. Below the minimum there is still one column, narrower than asked
    // for.
    const double fitting =
        (*width + adaptive_->spacing) / (adaptive_->minimumColumnWidth + adaptive_->spacing);
    return static_cast<size_t>(std::max(1.0, std::floor(fitting)));
  }
  double widestCell(const std::vector<Node*>& boxes) const {
    double width = adaptive_ ? adaptive_->minimumColumnWidth : 0;
    for (Node* box : boxes) width = std::max(width, box->answer({}).size.width);
    return width;
  }

  std::optional<AdaptiveGrid> adaptive_;
  ColumnGrid columns_;
};

// Builds in two steps, as the content depends on the size it is placed with. Until that is known,
// `children` yields an empty view and `arrange` answers from the proposal alone. `prepareToPlace`
// then stores the size and rebuilds, so that `content_` is called with it.
class WithSize final : public Element {
 public:
  explicit WithSize(std::function<View(Size)> content) : content_(std::move(content)) {}

  std::span<const View> children(Node& node) const override {
    Built& built = node.data<Built>();
    built.view = built.size ? content_(*built.size) : View();
    return {&built.view, 1};
  }
  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    constexpr double ideal = 10;
    const Size size = {proposal.width.value_or(ideal), proposal.height.value_or(ideal)};
    Arrangement arrangement = {{size}};
    for (Node* box : node.boxes()) arrangement.children.push_back({box, Rect::at({}, size), size});
    return arrangement;
  }
  void prepareToPlace(Node& node, Size size) const override {
    auto& built = node.data<Built>();
    // Without this check, placing at an unchanged size would build the content anew, and a rebuild
    // that leads to another placing might not end.
    if (built.size == size) return;
    built.size = size;
    node.rebuildInPlace();
  }

 private:
  struct Built {
    std::optional<Size> size;
    View view;
  };
  std::function<View(Size)> content_;
};

class CustomLayout final : public Wrapper {
 public:
  CustomLayout(LayoutRule rule, View content) : Wrapper(std::move(content)), rule_(std::move(rule)) {}

  // The rule gets handles on the boxes, in their order. Its places hold proposals rather than
  // sizes, so the placed children are asked again here to find how large their areas are.
  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    std::vector<LayoutChild> children;
    for (Node* box : node.boxes()) children.emplace_back(*box);
    const LayoutResult result = rule_(proposal, children);
    Arrangement arrangement = {{result.size}};
    for (const LayoutResult::Place& place : result.places) {
      const Answer answer = place.child->answer(place.proposal);
      arrangement.children.push_back({place.child, Rect::at(place.origin, answer.size), place.proposal});
      // The baseline comes from the first placed child that has one, in the order of the `place`
      // calls. A child at y 20 with its baseline at 12 makes the whole report 32.
      if (answer.firstBaseline && !arrangement.firstBaseline) {
        arrangement.firstBaseline = place.origin.y + *answer.firstBaseline;
      }
    }
    return arrangement;
  }

 private:
  LayoutRule rule_;
};

Modifier heldAtIdeal(bool width, bool height) {
  return [=](View view) { return make<HeldAtIdeal>(std::move(view), width, height); };
}

}  // namespace

View firstThatFits(Axis axis, std::vector<View> candidates) {
  return make<FirstThatFits>(axis, std::move(candidates));
}

}  // namespace views

Modifier frame(Frame frame) {
  return [=](View view) { return views::make<views::Framed>(std::move(view), frame); };
}

Modifier fillWidth(Alignment alignment) {
  return frame({.maxWidth = unlimited, .alignment = alignment});
}

Modifier fill(Alignment alignment) {
  return frame({.maxWidth = unlimited, .maxHeight = unlimited, .alignment = alignment});
}

// The length for an axis and the one for a side add up: `horizontal` 8 and `leading` 4 give 12 on
// the left and 8 on the right.
Modifier padding(Padding padding) {
  return [=](View view) {
    return views::make<views::Padded>(std::move(view), padding.horizontal + padding.leading,
                                      padding.vertical + padding.top, padding.horizontal + padding.trailing,
                                      padding.vertical + padding.bottom);
  };
}

Modifier padding(double length) {
  return padding({.horizontal = length, .vertical = length});
}

Modifier idealSize() {
  return views::heldAtIdeal(true, true);
}
Modifier idealWidth() {
  return views::heldAtIdeal(true, false);
}
Modifier idealHeight() {
  return views::heldAtIdeal(false, true);
}

Modifier layoutPriority(double priority) {
  return [=](View view) { return views::make<views::Prioritized>(std::move(view), priority); };
}

// The returned function isn't mutable, so it copies `behind` whenever it is applied, and one
// modifier can serve several views.
Modifier background(View behind, Alignment alignment) {
  return [=](View view) {
    return views::make<views::Decorated>(std::move(view), behind, views::Decorated::Side::behind, alignment);
  };
}

Modifier overlay(View inFront, Alignment alignment) {
  return [=](View view) {
    return views::make<views::Decorated>(std::move(view), inFront, views::Decorated::Side::inFront,
                                         alignment);
  };
}

View grid(AdaptiveGrid grid, View cells) {
  return views::make<views::Grid>(std::move(cells), grid);
}
View grid(ColumnGrid grid, View cells) {
  return views::make<views::Grid>(std::move(cells), grid);
}

View withSize(std::function<View(Size)> content) {
  return views::make<views::WithSize>(std::move(content));
}

Size LayoutChild::size(const ProposedSize& proposal) const {
  return node_->answer(proposal).size;
}
std::optional<double> LayoutChild::firstBaseline(const ProposedSize& proposal) const {
  return node_->answer(proposal).firstBaseline;
}

// Pass the proposal the child was measured with: its size is asked for again with this one, and
// another could give a different size.
void LayoutResult::place(const LayoutChild& child, Point origin, const ProposedSize& proposal) {
  places.push_back({child.node_, origin, proposal});
}

View layout(LayoutRule rule, View content) {
  return views::make<views::CustomLayout>(std::move(rule), std::move(content));
}

View offering(std::function<ProposedSize(const ProposedSize&, const LayoutChild&)> offer, View content) {
  return layout(
      [offer = std::move(offer)](const ProposedSize& proposal, const std::vector<LayoutChild>& children) {
        if (children.empty()) return LayoutResult{};
        // Further children aren't placed. Measuring and placing use the same offer, so the layout
        // is as large as the child: with 900 cut down to 600, a child that fills its offer makes
        // it 600 wide.
        const LayoutChild& child = children.front();
        const ProposedSize offered = offer(proposal, child);
        LayoutResult result = {child.size(offered)};
        result.place(child, {}, offered);
        return result;
      },
      std::move(content));
}
