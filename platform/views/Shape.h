#pragma once

#include <functional>
#include <optional>

#include "views/Color.h"
#include "views/Outline.h"
#include "views/View.h"

struct Shadow {
  Color color;
  double radius = 0;
  Point offset = {};
  bool operator==(const Shadow&) const = default;
};

/// An outline for any room. Shapes take all the room they are offered:
///
///     content | background(roundedRectangle(8).filled(palette.groupedBackground))
///             | overlay(roundedRectangle(8).border(palette.controlBorder, 1))
class Shape {
 public:
  using Rule = std::function<Outline(const Rect& room)>;
  explicit Shape(Rule outlineIn) : outlineIn_(std::move(outlineIn)) {}

  Outline outlineIn(const Rect& room) const { return outlineIn_(room); }
  /// True when both draw the same line, as far as a sample tells.
  bool operator==(const Shape& other) const;

  /// Without a colour, fills and strokes take the foreground colour.
  View filled(std::optional<Color> color = {}, std::optional<Shadow> shadow = {}) const;
  /// A line wholly inside the shape.
  View border(Color color, double width) const;
  /// A line along the outline, with round ends and corners.
  View stroked(double width, std::optional<Color> color = {}) const;

 private:
  Rule outlineIn_;
};

Shape rectangle();
/// With smooth corners.
Shape roundedRectangle(double radius);
Shape capsule();
/// As large as the room lets it, in its middle.
Shape circle();

/// Shows only what lies inside the shape.
Modifier clipped(Shape shape);
