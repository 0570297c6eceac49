#pragma once

#include <QPainter>
#include <QPainterPath>
#include <functional>

#include "views/Color.h"
#include "views/Outline.h"
#include "views/tree/Node.h"

namespace views {

/// One pass of painting over a part of the window.
class Painting {
 public:
  Painting(QPainter& painter, Rect area) : painter_(&painter), area_(area) {}

  QPainter& painter() { return *painter_; }

  /// The view with all that is in it, if any of it lies in the painted part.
  void paint(Node& node);
  void paintChildren(Node& node);

  /// Paints what `block` paints as one picture, with `finish` applied to it before it is laid over
  /// what stands there.
  void asPicture(const Rect& area, const std::function<void()>& block,
                 const std::function<void(QPainter&)>& finish);
  /// Keeps `block` inside `shape`, whose edges are smooth.
  void clipped(const Rect& bounds, const QPainterPath& shape, const std::function<void()>& block);

  /// Everything painted in `block` is painted in full: its places on the screen aren't those of
  /// the views.
  template <class Block>
  void transformed(Block&& block) {
    const Rect outer = std::exchange(area_, {-1e6, -1e6, 2e6, 2e6});
    block();
    area_ = outer;
  }

 private:
  QPainter* painter_;
  Rect area_;
};

inline QRectF toQt(const Rect& rect) {
  return {rect.x, rect.y, rect.width, rect.height};
}
inline QPointF toQt(Point point) {
  return {point.x, point.y};
}
inline QColor toQt(const Color& color) {
  return QColor::fromRgbF(static_cast<float>(color.red), static_cast<float>(color.green),
                          static_cast<float>(color.blue), static_cast<float>(color.opacity));
}

QPainterPath toQt(const Outline& outline);

/// With its edges on whole pixels, so that they are sharp and neighbours meet without a seam.
Rect onPixels(const QPainter& painter, const Rect& rect);

}  // namespace views
