/*
 * Paints the nodes that touch the area in need, and cuts content to shapes with smooth corners.
 * Painting goes down from `paint` through the elements, which can call `paintChildren`. `clipped`
 * splits its work in two: corner squares go through `asPicture`, where the outside is erased, and
 * the rest is painted directly under a region. Both swap the painter or the area for a while and
 * put it back, so nested calls see the right one.
 */
#include "views/tree/Painting.h"

#include <QImage>
#include <QRegion>
#include <algorithm>
#include <cmath>

namespace views {

void Painting::paint(Node& node) {
  // A transparent view is passed through whatever its area, as the views in it are tested
  // themselves.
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
  // The length of a transformed unit step, so a rotation doesn't alter it: a quarter turn at scale
  // 2 has m11 = 0 and m12 = 2, and still gives 2.
  return std::hypot(transform.m11(), transform.m12());
}

/// All pixels that the area touches, and none besides: what is painted twice on them looks darker.
Rect wholePixels(const Rect& area, double scale) {
  // At scale 2, a left edge of 10.3 becomes 20.6 pixels, goes down to 20 and returns as 10. A
  // right edge of 15.2 goes up to 31 pixels, or 15.5.
  const double left = std::floor(area.x * scale) / scale;
  const double top = std::floor(area.y * scale) / scale;
  return {left, top, std::ceil(area.right() * scale) / scale - left,
          std::ceil(area.bottom() * scale) / scale - top};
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
  // Four squares that don't overlap.
  return std::min({std::ceil(reach), std::floor(bounds.width / 2), std::floor(bounds.height / 2)});
}

/// The part of `area` whose pixels lie wholly inside the shape, in strips of a few lines.
QRegion pixelsInside(const QPainterPath& shape, const QRect& area) {
  if (area.isEmpty()) return {};
  constexpr int stripHeight = 3;
  // One byte of coverage for each unit of the shape's coordinates; 0xFF means wholly covered.
  QImage mask(area.size(), QImage::Format_Alpha8);
  mask.fill(0);
  QPainter painter(&mask);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.translate(-area.topLeft());
  painter.fillPath(shape, Qt::black);
  painter.end();
  QRegion region;
  // Strips keep the region to few rectangles. A column counts when all lines of the strip are
  // covered, and the first run of such columns is taken. Without one the rectangle has no width
  // and adds nothing.
  for (int top = 0; top < area.height(); top += stripHeight) {
    const int bottom = std::min(top + stripHeight, area.height());
    const auto isInside = [&](int x) {
      for (int y = top; y < bottom; ++y) {
        if (mask.constScanLine(y)[x] != 0xFF) return false;
      }
      return true;
    };
    int first = 0;
    while (first < area.width() && !isInside(first)) ++first;
    int end = first;
    while (end < area.width() && isInside(end)) ++end;
    region += QRect(area.x() + first, area.y() + top, end - first, bottom - top);
  }
  return region;
}

}  // namespace

void Painting::asPicture(const Rect& area, const std::function<void()>& block,
                         const std::function<void(QPainter&)>& finish) {
  const double scale = pixelsPerPoint(*painter_);
  const Rect visible = wholePixels(area.intersected(area_), scale);
  if (visible.isEmpty()) return;
  QImage picture(static_cast<int>(std::ceil(visible.width * scale)),
                 static_cast<int>(std::ceil(visible.height * scale)), QImage::Format_ARGB32_Premultiplied);
  // Lets the block go on painting in points while the picture has the full number of pixels.
  picture.setDevicePixelRatio(scale);
  // A new image has undefined content.
  picture.fill(Qt::transparent);
  QPainter pictured(&picture);
  pictured.setRenderHints(painter_->renderHints());
  pictured.translate(-visible.x, -visible.y);
  // What the block paints goes through `painter_`, so it lands in the picture. `finish` then gets
  // the same coordinates, as the translation still holds.
  QPainter* outer = std::exchange(painter_, &pictured);
  block();
  painter_ = outer;
  finish(pictured);
  pictured.end();
  painter_->drawImage(toQt(visible.origin()), picture);
}

void Painting::clipped(const Rect& bounds, const QPainterPath& shape, const std::function<void()>& block) {
  // The toolkit cuts along paths with jagged edges. So what lies on the curves of the corners is
  // painted as pictures and cut there, and the rest as if there were straight edges only.
  const Rect visible = bounds.intersected(area_);
  if (visible.isEmpty()) return;
  const double corner = cornerReach(bounds, shape);
  const double right = bounds.right() - corner;
  const double bottom = bounds.bottom() - corner;
  QRegion inside(toQt(bounds).toAlignedRect());
  for (const Point at :
       {bounds.origin(), Point(right, bounds.y), Point(bounds.x, bottom), Point(right, bottom)}) {
    // On the pixel grid, so that the picture isn't blurred when drawn.
    const Rect square = onPixels(*painter_, Rect::at(at, {corner, corner}));
    const QRect pixels = toQt(square).toAlignedRect();
    const QRegion whole = pixelsInside(shape, pixels);
    // Takes the square out and puts back its fully covered pixels. This comes before the test of
    // visibility because the region has to be right for all four corners.
    inside = inside - pixels + whole;
    if (!square.intersects(visible)) continue;
    // Keeps the block from painting views that don't touch this corner.
    const Rect outer = std::exchange(area_, square.intersected(area_));
    painter_->save();
    // Leaves out what the last pass paints. Otherwise translucent content would be laid on twice:
    // half opaque would become three quarters.
    painter_->setClipRegion(QRegion(pixels) - whole, Qt::IntersectClip);
    asPicture(square, block, [&](QPainter& picture) {
      picture.setRenderHint(QPainter::Antialiasing);
      QPainterPath outside = shape;
      // With the odd-even rule, points within both shape and rectangle count twice and stay
      // unfilled. So the fill covers what lies outside the shape, and erases it with a smooth
      // edge.
      outside.addRect(toQt(bounds.insetBy(-2)));
      outside.setFillRule(Qt::OddEvenFill);
      picture.setCompositionMode(QPainter::CompositionMode_DestinationOut);
      picture.fillPath(outside, Qt::black);
    });
    painter_->restore();
    area_ = outer;
  }
  painter_->save();
  painter_->setClipRegion(inside, Qt::IntersectClip);
  // The block may have run for up to four corners before, so it has to paint the same each time.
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
        // For this kind, `end` is the origin and `control1` holds the width and height.
        path.addEllipse(toQt(Rect::at(step.end, {step.control1.x, step.control1.y})));
        break;
    }
  }
  // Qt's default is odd-even, which would leave holes where parts of an outline overlap.
  path.setFillRule(Qt::WindingFill);
  return path;
}

Rect onPixels(const QPainter& painter, const Rect& rect) {
  const double scale = pixelsPerPoint(painter);
  // Edges are rounded, not the size, so neighbours that share an edge still meet. At scale 1, a
  // view from 0.4 to 1.6 becomes 0 to 2, and the next one begins at 2.
  const double left = std::round(rect.x * scale) / scale;
  const double top = std::round(rect.y * scale) / scale;
  return {left, top, std::round(rect.right() * scale) / scale - left,
          std::round(rect.bottom() * scale) / scale - top};
}

}  // namespace views
