#include "views/tree/Painting.h"

#include <QImage>
#include <QRegion>
#include <algorithm>
#include <cmath>

namespace views {

void Painting::paint(Node& node) {
  if (node.isShown() && (node.element().isTransparent() || node.paintedArea().intersects(area_))) {
    node.element().paint(node, *this);
  }
}

void Painting::paintChildren(Node& node) {
  for (const auto& child : node.children()) {
    if (child && !child->isPresented()) paint(*child);
  }
}

namespace {

double pixelsPerPoint(const QPainter& painter) {
  const QTransform transform = painter.deviceTransform();
  return std::hypot(transform.m11(), transform.m12());
}

/// The side of the squares in the corners of `bounds` outside of which `shape` follows the edges.
double cornerReach(const Rect& bounds, const QPainterPath& shape) {
  double reach = 0;
  for (int index = 0; index < shape.elementCount(); ++index) {
    const QPointF point = shape.elementAt(index);
    const double across = std::min(point.x() - bounds.x, bounds.right() - point.x());
    const double down = std::min(point.y() - bounds.y, bounds.bottom() - point.y());
    if (across > 0.01 && down > 0.01) reach = std::max({reach, across, down});
  }
  return std::ceil(std::min({reach, bounds.width / 2, bounds.height / 2}));
}

}  // namespace

void Painting::asPicture(const Rect& area, const std::function<void()>& block,
                         const std::function<void(QPainter&)>& finish) {
  const Rect visible = onPixels(*painter_, area.intersected(area_).insetBy(-1));
  if (visible.insetBy(1).isEmpty()) return;
  const double scale = pixelsPerPoint(*painter_);
  QImage picture(static_cast<int>(std::ceil(visible.width * scale)),
                 static_cast<int>(std::ceil(visible.height * scale)), QImage::Format_ARGB32_Premultiplied);
  picture.setDevicePixelRatio(scale);
  picture.fill(Qt::transparent);
  QPainter pictured(&picture);
  pictured.setRenderHints(painter_->renderHints());
  pictured.translate(-visible.x, -visible.y);
  QPainter* outer = std::exchange(painter_, &pictured);
  block();
  painter_ = outer;
  finish(pictured);
  pictured.end();
  painter_->drawImage(toQt(visible.origin()), picture);
}

void Painting::clipped(const Rect& bounds, const QPainterPath& shape, const std::function<void()>& block) {
  // The toolkit cuts paths with jagged edges. So the corners are painted as pictures and cut there;
  // the rest has straight edges.
  const Rect visible = bounds.intersected(area_);
  if (visible.isEmpty()) return;
  const double corner = cornerReach(bounds, shape);
  const double right = bounds.right() - corner;
  const double bottom = bounds.bottom() - corner;
  QRegion straight(toQt(bounds).toAlignedRect());
  for (const Point at :
       {bounds.origin(), Point(right, bounds.y), Point(bounds.x, bottom), Point(right, bottom)}) {
    const Rect square = onPixels(*painter_, Rect::at(at, {corner, corner}));
    straight -= toQt(square).toAlignedRect();
    if (!square.intersects(visible)) continue;
    const Rect outer = std::exchange(area_, square.intersected(area_));
    asPicture(square, block, [&](QPainter& picture) {
      picture.setRenderHint(QPainter::Antialiasing);
      QPainterPath outside = shape;
      outside.addRect(toQt(bounds.insetBy(-2)));
      outside.setFillRule(Qt::OddEvenFill);
      picture.setCompositionMode(QPainter::CompositionMode_DestinationOut);
      picture.fillPath(outside, Qt::black);
    });
    area_ = outer;
  }
  painter_->save();
  painter_->setClipRegion(straight, Qt::IntersectClip);
  block();
  painter_->restore();
}

QPainterPath toQt(const Outline& outline) {
  QPainterPath path;
  for (const Outline::Step& step : outline.steps()) {
    switch (step.kind) {
      case Outline::Step::Kind::move:
        path.moveTo(toQt(step.end));
        break;
      case Outline::Step::Kind::line:
        path.lineTo(toQt(step.end));
        break;
      case Outline::Step::Kind::curve:
        path.cubicTo(toQt(step.control1), toQt(step.control2), toQt(step.end));
        break;
      case Outline::Step::Kind::close:
        path.closeSubpath();
        break;
      case Outline::Step::Kind::ellipse:
        path.addEllipse(toQt(Rect::at(step.end, {step.control1.x, step.control1.y})));
        break;
    }
  }
  path.setFillRule(Qt::WindingFill);
  return path;
}

Rect onPixels(const QPainter& painter, const Rect& rect) {
  const double scale = pixelsPerPoint(painter);
  const double left = std::round(rect.x * scale) / scale;
  const double top = std::round(rect.y * scale) / scale;
  return {left, top, std::round(rect.right() * scale) / scale - left,
          std::round(rect.bottom() * scale) / scale - top};
}

}  // namespace views
