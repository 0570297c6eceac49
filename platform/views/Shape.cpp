#include "views/Shape.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <vector>

#include "views/tree/Arranging.h"
#include "views/tree/Painting.h"
#include "views/tree/TextStyle.h"

namespace views {

namespace {

constexpr double ideal = 10;

/// How far a blur reaches, and how its steps are spread.
constexpr double blurReach = 1.5;

/// What takes all the room it is offered.
class Filling : public Element {
 public:
  Arrangement arrange(Node&, const ProposedSize& proposal) const override {
    return {{{proposal.width.value_or(ideal), proposal.height.value_or(ideal)}}};
  }
  bool paints() const override { return true; }
};

class ColorFill final : public Filling {
 public:
  explicit ColorFill(Color color) : color_(color) {}

  Difference differenceFrom(const Element& other) const override {
    return color_ == static_cast<const ColorFill&>(other).color_ ? Difference::none : Difference::look;
  }
  bool paints() const override { return color_.opacity > 0; }
  void paint(Node& node, Painting& painting) const override {
    if (paints())
      painting.painter().fillRect(toQt(onPixels(painting.painter(), node.bounds())), toQt(color_));
  }

 private:
  Color color_;
};

struct ShapeLook {
  enum class Kind { filled, border, stroked };
  Kind kind;
  std::optional<Color> color;
  double width = 0;
  std::optional<Shadow> shadow = {};
  bool operator==(const ShapeLook&) const = default;
};

/// Averages each run of `length` values with their neighbours, three times over, which comes close to
/// the bell curve of a soft shadow. `step` leads from one value to the next.
void blurLine(std::uint8_t* line, int length, int step, int reach) {
  std::vector<std::uint8_t> source(static_cast<size_t>(length));
  for (int pass = 0; pass < 3; ++pass) {
    for (int index = 0; index < length; ++index) source[static_cast<size_t>(index)] = line[index * step];
    const int width = 2 * reach + 1;
    int sum = 0;
    for (int index = -reach; index < length; ++index) {
      if (index + reach < length) sum += source[static_cast<size_t>(index + reach)];
      if (index > reach) sum -= source[static_cast<size_t>(index - reach - 1)];
      if (index >= 0) line[index * step] = static_cast<std::uint8_t>((sum + width / 2) / width);
    }
  }
}

/// The soft shadow of a shape, with room for the blur around it.
QImage shadowOf(const QPainterPath& path, const QSize& size, double reach, const Shadow& shadow) {
  QImage mask(size, QImage::Format_Alpha8);
  mask.fill(0);
  QPainter painter(&mask);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.translate(reach, reach);
  painter.fillPath(path, Qt::black);
  painter.end();
  const int blur = std::max(1, static_cast<int>(std::lround(shadow.radius / 2)));
  const auto bytesPerLine = static_cast<int>(mask.bytesPerLine());
  for (int y = 0; y < size.height(); ++y) blurLine(mask.bits() + y * bytesPerLine, size.width(), 1, blur);
  for (int x = 0; x < size.width(); ++x) blurLine(mask.bits() + x, size.height(), bytesPerLine, blur);
  QImage colored(size, QImage::Format_ARGB32_Premultiplied);
  colored.fill(toQt(shadow.color));
  QPainter masking(&colored);
  masking.setCompositionMode(QPainter::CompositionMode_DestinationIn);
  masking.drawImage(0, 0, mask);
  return colored;
}

class DrawnShape final : public Filling {
 public:
  DrawnShape(Shape shape, ShapeLook look) : shape_(std::move(shape)), look_(look) {}

  Difference update(Node& node, const Element* previous) const override {
    Shown& shown = node.data<Shown>();
    const Color color = look_.color.value_or(foregroundOf(*node.values()));
    const auto* former = static_cast<const DrawnShape*>(previous);
    const bool isSame = former && color == shown.color && look_ == former->look_ && shape_ == former->shape_;
    shown.color = color;
    if (!isSame) shown.shadow = {};
    return isSame ? Difference::none : previous ? Difference::look : Difference::layout;
  }

  Rect paintedArea(const Node&, const Rect& bounds, const Rect&) const override {
    if (look_.kind == ShapeLook::Kind::stroked) return bounds.insetBy(-look_.width);
    if (!look_.shadow) return bounds;
    return bounds.united(bounds.movedBy(look_.shadow->offset).insetBy(-look_.shadow->radius * blurReach));
  }

  void paint(Node& node, Painting& painting) const override {
    Shown& shown = node.data<Shown>();
    QPainter& painter = painting.painter();
    const Rect room = onPixels(painter, node.bounds());
    if (room.isEmpty()) return;
    painter.setRenderHint(QPainter::Antialiasing);
    const Color color = shown.color;
    switch (look_.kind) {
      case ShapeLook::Kind::filled:
        if (look_.shadow) paintShadow(painter, room, shown);
        if (color.opacity > 0) painter.fillPath(toQt(shape_.outlineIn(room)), toQt(color));
        break;
      case ShapeLook::Kind::border:
        painter.strokePath(toQt(shape_.outlineIn(room.insetBy(look_.width / 2))),
                           QPen(toQt(color), look_.width, Qt::SolidLine, Qt::FlatCap, Qt::MiterJoin));
        break;
      case ShapeLook::Kind::stroked:
        painter.strokePath(toQt(shape_.outlineIn(room)),
                           QPen(toQt(color), look_.width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        break;
    }
    painter.setRenderHint(QPainter::Antialiasing, false);
  }

 private:
  struct Shown {
    Color color;
    QImage shadow;
    Size shadowSize;
  };

  void paintShadow(QPainter& painter, const Rect& room, Shown& shown) const {
    const double reach = look_.shadow->radius * blurReach;
    if (shown.shadow.isNull() || shown.shadowSize != room.size()) {
      const QSize size(static_cast<int>(std::ceil(room.width + 2 * reach)),
                       static_cast<int>(std::ceil(room.height + 2 * reach)));
      shown.shadow = shadowOf(toQt(shape_.outlineIn(Rect::at({}, room.size()))), size, reach, *look_.shadow);
      shown.shadowSize = room.size();
    }
    painter.drawImage(toQt(room.origin() + look_.shadow->offset - Point(reach, reach)), shown.shadow);
  }

  Shape shape_;
  ShapeLook look_;
};

class Clipped final : public Wrapper {
 public:
  Clipped(View content, Shape shape) : Wrapper(std::move(content)), shape_(std::move(shape)) {}

  Difference differenceFrom(const Element& other) const override {
    return shape_ == static_cast<const Clipped&>(other).shape_ ? Difference::none : Difference::look;
  }
  bool clips() const override { return true; }
  /// In a way: a corner that moves uncovers something or hides it.
  bool paints() const override { return true; }
  void paint(Node& node, Painting& painting) const override {
    const Rect bounds = onPixels(painting.painter(), node.bounds());
    painting.clipped(bounds, toQt(shape_.outlineIn(bounds)), [&] { painting.paintChildren(node); });
  }

 private:
  Shape shape_;
};

}  // namespace

}  // namespace views

View::View(Color color) : View(views::make<views::ColorFill>(color)) {}

bool Shape::operator==(const Shape& other) const {
  constexpr Rect sample = {0, 0, 64, 48};
  return outlineIn(sample) == other.outlineIn(sample);
}

View Shape::filled(std::optional<Color> color, std::optional<Shadow> shadow) const {
  return views::make<views::DrawnShape>(*this,
                                        views::ShapeLook{views::ShapeLook::Kind::filled, color, 0, shadow});
}

View Shape::border(Color color, double width) const {
  return views::make<views::DrawnShape>(*this,
                                        views::ShapeLook{views::ShapeLook::Kind::border, color, width});
}

View Shape::stroked(double width, std::optional<Color> color) const {
  return views::make<views::DrawnShape>(*this,
                                        views::ShapeLook{views::ShapeLook::Kind::stroked, color, width});
}

Shape rectangle() {
  return Shape([](const Rect& room) { return Outline().addRect(room); });
}

Shape roundedRectangle(double radius) {
  return Shape([=](const Rect& room) { return Outline().addRoundedRect(room, radius); });
}

Shape capsule() {
  return roundedRectangle(unlimited);
}

Shape circle() {
  return Shape([](const Rect& room) {
    const double side = std::min(room.width, room.height);
    return Outline().addEllipse({room.center().x - side / 2, room.center().y - side / 2, side, side});
  });
}

Modifier clipped(Shape shape) {
  return [=](View view) { return views::make<views::Clipped>(std::move(view), shape); };
}
