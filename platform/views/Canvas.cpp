#include "views/Canvas.h"

#include <QBuffer>
#include <cmath>

#include "views/tree/Painting.h"
#include "views/tree/Pixels.h"

namespace views {

namespace {

class Drawing final : public Element {
 public:
  explicit Drawing(std::function<void(Canvas&, Size)> draw) : draw_(std::move(draw)) {}

  Difference differenceFrom(const Element&) const override { return Difference::look; }
  Arrangement arrange(Node&, const ProposedSize& proposal) const override {
    constexpr double ideal = 10;
    return {{{proposal.width.value_or(ideal), proposal.height.value_or(ideal)}}};
  }
  bool paints() const override { return true; }
  void paint(Node& node, Painting& painting) const override {
    QPainter& painter = painting.painter();
    const Rect room = onPixels(painter, node.bounds());
    painter.save();
    painter.setClipRect(toQt(room), Qt::IntersectClip);
    painter.translate(toQt(room.origin()));
    Canvas canvas(painter, room.origin());
    draw_(canvas, node.bounds().size());
    painter.restore();
  }

 private:
  std::function<void(Canvas&, Size)> draw_;
};

}  // namespace

}  // namespace views

void Canvas::fill(const Rect& rect, Color color) {
  painter_.setRenderHint(QPainter::Antialiasing, false);
  painter_.fillRect(views::toQt(views::onPixels(painter_, rect)), views::toQt(color));
}

void Canvas::fill(const Outline& outline, Color color) {
  painter_.setRenderHint(QPainter::Antialiasing);
  painter_.fillPath(views::toQt(outline), views::toQt(color));
}

void Canvas::stroke(const Outline& outline, Color color, double width) {
  painter_.setRenderHint(QPainter::Antialiasing);
  painter_.strokePath(views::toQt(outline),
                      QPen(views::toQt(color), width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
}

View canvas(std::function<void(Canvas&, Size)> draw) {
  return views::make<views::Drawing>(std::move(draw));
}

Image Image::drawn(Size size, const std::function<void(Canvas&)>& draw, double scale) {
  auto pixels = std::make_shared<Pixels>();
  pixels->image =
      QImage(static_cast<int>(std::ceil(size.width * scale)),
             static_cast<int>(std::ceil(size.height * scale)), QImage::Format_ARGB32_Premultiplied);
  pixels->image.setDevicePixelRatio(scale);
  pixels->image.fill(Qt::transparent);
  QPainter painter(&pixels->image);
  Canvas canvas(painter);
  draw(canvas);
  painter.end();
  return Image(std::move(pixels));
}

int Image::width() const {
  return pixels_->image.width();
}
int Image::height() const {
  return pixels_->image.height();
}

Color Image::at(int x, int y) const {
  const QColor color = pixels_->image.pixelColor(x, y);
  return {color.red() / 255.0, color.green() / 255.0, color.blue() / 255.0, color.alpha() / 255.0};
}

bool Image::operator==(const Image& other) const {
  const auto format = QImage::Format_RGB32;
  return pixels_->image.convertToFormat(format) == other.pixels_->image.convertToFormat(format);
}

std::string Image::png() const {
  QByteArray bytes;
  QBuffer buffer(&bytes);
  buffer.open(QIODevice::WriteOnly);
  pixels_->image.save(&buffer, "PNG");
  return bytes.toStdString();
}
