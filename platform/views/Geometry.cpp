/*
 * Tests and combines rectangles and places one size within another. Left and top edges belong to a
 * rectangle, right and bottom edges don't, so neighbours that merely touch have nothing in common.
 */
#include "views/Geometry.h"

#include <algorithm>

// In {0, 0, 10, 10} the point (0, 0) is inside and (10, 10) is not, so a point on a shared edge
// belongs to one neighbour only.
bool Rect::contains(Point point) const {
  return point.x >= x && point.x < right() && point.y >= y && point.y < bottom();
}

bool Rect::intersects(const Rect& other) const {
  return x < other.right() && other.x < right() && y < other.bottom() && other.y < bottom();
}

Rect Rect::united(const Rect& other) const {
  if (isEmpty()) return other;
  if (other.isEmpty()) return *this;
  double left = std::min(x, other.x);
  double top = std::min(y, other.y);
  return {left, top, std::max(right(), other.right()) - left, std::max(bottom(), other.bottom()) - top};
}

Rect Rect::intersected(const Rect& other) const {
  if (!intersects(other)) return {};
  double left = std::max(x, other.x);
  double top = std::max(y, other.y);
  return {left, top, std::min(right(), other.right()) - left, std::min(bottom(), other.bottom()) - top};
}

// Where `inner` is larger, the offsets turn negative: 120 centred in 100 starts at -10 and sticks
// out equally on both sides.
Point alignedOrigin(Alignment alignment, Size inner, Size outer) {
  double across = outer.width - inner.width;
  double down = outer.height - inner.height;
  switch (alignment) {
    case Alignment::topLeading:
      return {0, 0};
    case Alignment::top:
      return {across / 2, 0};
    case Alignment::topTrailing:
      return {across, 0};
    case Alignment::leading:
      return {0, down / 2};
    case Alignment::center:
      return {across / 2, down / 2};
    case Alignment::trailing:
      return {across, down / 2};
    case Alignment::bottomLeading:
      return {0, down};
    case Alignment::bottom:
      return {across / 2, down};
    case Alignment::bottomTrailing:
      return {across, down};
    // Sizes alone don't tell where a baseline is, so this is treated like `top`.
    case Alignment::firstTextBaseline:
      return {across / 2, 0};
  }
  return {};
}
