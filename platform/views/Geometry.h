#pragma once

#include <limits>
#include <optional>

/// Places and sizes, in points; x grows to the right and y downwards.
struct Point {
  double x = 0;
  double y = 0;

  Point operator+(Point other) const { return {x + other.x, y + other.y}; }
  Point operator-(Point other) const { return {x - other.x, y - other.y}; }
  bool operator==(const Point&) const = default;
};

struct Size {
  double width = 0;
  double height = 0;

  bool operator==(const Size&) const = default;
};

struct Rect {
  double x = 0;
  double y = 0;
  double width = 0;
  double height = 0;

  static Rect at(Point origin, Size size) { return {origin.x, origin.y, size.width, size.height}; }

  Point origin() const { return {x, y}; }
  Size size() const { return {width, height}; }
  double right() const { return x + width; }
  double bottom() const { return y + height; }
  Point center() const { return {x + width / 2, y + height / 2}; }
  bool isEmpty() const { return width <= 0 || height <= 0; }

  bool contains(Point point) const;
  bool intersects(const Rect& other) const;
  /// The smallest rectangle around both; an empty one adds nothing.
  Rect united(const Rect& other) const;
  /// What both cover, empty when they don't meet.
  Rect intersected(const Rect& other) const;
  Rect movedBy(Point offset) const { return {x + offset.x, y + offset.y, width, height}; }
  /// Smaller by `margin` on every side; a negative margin makes it larger.
  Rect insetBy(double margin) const {
    return {x + margin, y + margin, width - 2 * margin, height - 2 * margin};
  }

  bool operator==(const Rect&) const = default;
};

inline constexpr double unlimited = std::numeric_limits<double>::infinity();

/// What a parent offers a view: a length on each axis, or nothing, which asks for the view's ideal
/// length there. `unlimited` asks for the most that the view would take, 0 for the least.
struct ProposedSize {
  std::optional<double> width;
  std::optional<double> height;

  ProposedSize() = default;
  ProposedSize(std::optional<double> offeredWidth, std::optional<double> offeredHeight)
      : width(offeredWidth), height(offeredHeight) {}
  ProposedSize(Size size) : width(size.width), height(size.height) {}

  bool operator==(const ProposedSize&) const = default;
};

enum class Axis { horizontal, vertical };

/// Where a view sits in more room than it needs. A row looks at the vertical part alone, a column
/// at the horizontal one. `firstTextBaseline` lines up the first lines of text in a row.
enum class Alignment {
  topLeading,
  top,
  topTrailing,
  leading,
  center,
  trailing,
  bottomLeading,
  bottom,
  bottomTrailing,
  firstTextBaseline,
};

/// How far to go from the top left corner so that `inner` sits in `outer` as `alignment` says.
Point alignedOrigin(Alignment alignment, Size inner, Size outer);
