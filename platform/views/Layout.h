#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "views/Geometry.h"
#include "views/View.h"

// How a view takes its room. A parent proposes a size, which may be open on either axis; the child
// answers with its own; the parent places it. Everything here changes the question or the answer.

/// Lengths left open follow the view. A fixed length is both the least and the most.
struct Frame {
  std::optional<double> width = {};
  std::optional<double> height = {};
  std::optional<double> minWidth = {};
  /// The answer when the proposal is open, whatever the view holds.
  std::optional<double> idealWidth = {};
  /// `unlimited` takes all the width that is offered.
  std::optional<double> maxWidth = {};
  std::optional<double> minHeight = {};
  std::optional<double> idealHeight = {};
  std::optional<double> maxHeight = {};
  Alignment alignment = Alignment::center;

  bool operator==(const Frame&) const = default;
};
Modifier frame(Frame frame);

/// Takes the whole width that is offered.
Modifier fillWidth(Alignment alignment = Alignment::center);
/// Takes all the room that is offered.
Modifier fill(Alignment alignment = Alignment::center);

/// Room around a view. Negative lengths let it reach beyond its place.
struct Padding {
  double horizontal = 0;  ///< On both sides, added to `leading` and `trailing`.
  double vertical = 0;    ///< Above and below, added to `top` and `bottom`.
  double leading = 0;
  double trailing = 0;
  double top = 0;
  double bottom = 0;
};
Modifier padding(Padding padding);
/// The same on all sides.
Modifier padding(double length);

/// Holds a view at its ideal size, so that it neither shrinks nor grows.
Modifier idealSize();
/// As `idealSize`, on one axis; the other one follows what is offered.
Modifier idealWidth();
Modifier idealHeight();

/// Who gets room first in a stack: higher numbers, 0 if nothing is said.
Modifier layoutPriority(double priority);

/// Behind a view and no larger than it: a colour, a shape, any view.
Modifier background(View view, Alignment alignment = Alignment::center);
/// The same in front.
Modifier overlay(View view, Alignment alignment = Alignment::center);

namespace views {
class Node;
View firstThatFits(Axis axis, std::vector<View> candidates);
}  // namespace views

/// Shows the first of several arrangements whose ideal length on `axis` is no more than what is
/// offered, else the last one.
template <class... Candidates>
View firstThatFits(Axis axis, Candidates&&... candidates) {
  return views::firstThatFits(axis, {views::viewOf(std::forward<Candidates>(candidates))...});
}

/// As many equal columns as fit, each at least `minimumColumnWidth` wide.
struct AdaptiveGrid {
  double minimumColumnWidth = 0;
  double spacing = 8;
  Alignment cellAlignment = Alignment::center;
};
View grid(AdaptiveGrid grid, View cells);

/// So many equal columns.
struct ColumnGrid {
  size_t columns = 1;
  double columnSpacing = 8;
  double rowSpacing = 8;
};
View grid(ColumnGrid grid, View cells);

/// Takes all the room that is offered and builds its content for it, from the top left corner.
View withSize(std::function<View(Size)> content);

// Layouts of your own

/// A view as a layout sees it.
class LayoutChild {
 public:
  explicit LayoutChild(views::Node& node) : node_(&node) {}
  Size size(const ProposedSize& proposal) const;
  /// From its top to the baseline of its first line of text.
  std::optional<double> firstBaseline(const ProposedSize& proposal) const;

 private:
  friend struct LayoutResult;
  views::Node* node_;
};

/// What a layout answers to a proposal: its size, and where its children go. One that isn't placed
/// isn't shown.
struct LayoutResult {
  Size size;

  /// Puts the top left corner of `child` at `origin`, with its own answer to `proposal` as its size.
  void place(const LayoutChild& child, Point origin, const ProposedSize& proposal);

  struct Place {
    views::Node* child;
    Point origin;
    ProposedSize proposal;
  };
  std::vector<Place> places = {};
};

using LayoutRule =
    std::function<LayoutResult(const ProposedSize& proposal, const std::vector<LayoutChild>& children)>;

/// Arranges `content` by a rule of your own. The rule is asked for several proposals and must
/// answer the same to the same.
View layout(LayoutRule rule, View content);

/// Offers a single view something else than there is, such as no more than a width.
View offering(std::function<ProposedSize(const ProposedSize& proposal, const LayoutChild& child)> offer,
              View content);
