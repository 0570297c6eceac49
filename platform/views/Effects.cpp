#include "views/Effects.h"

#include <cmath>
#include <numbers>

#include "views/tree/Painting.h"
#include "views/tree/ViewTree.h"

namespace views {

namespace {

struct Look {
  double opacity = 1;
  Point offset = {};
  double degrees = 0;
  bool isMirrored = false;

  bool operator==(const Look&) const = default;
  Look towards(const Look& other, double part) const {
    const auto between = [part](double from, double to) { return from + (to - from) * part; };
    return {between(opacity, other.opacity),
            {between(offset.x, other.offset.x), between(offset.y, other.offset.y)},
            between(degrees, other.degrees),
            other.isMirrored};
  }
};

class Effect final : public Wrapper {
 public:
  Effect(View content, Look look) : Wrapper(std::move(content)), look_(look) {}

  Difference update(Node& node, const Element* previous) const override {
    if (!previous) return Difference::layout;
    const Look& former = static_cast<const Effect&>(*previous).look_;
    if (former == look_) return Difference::none;
    const Look shown = current(node, former);
    auto& change = node.data<Change>();
    change.motion.reset();
    if (const auto& animation = node.tree().animation()) {
      change = {shown, Motion{{}, Clock::uptime(), *animation}};
    }
    return Difference::look;
  }

  bool transformsPainting() const override { return true; }
  bool isMoving(Node& node) const override {
    const Change& change = node.data<Change>();
    return change.motion && !change.motion->isOver();
  }

  Rect paintedArea(const Node& node, const Rect& bounds, const Rect& children) const override {
    const Look look = current(node, look_);
    if (look.opacity <= 0) return {};
    Rect area = children;
    if (look.isMirrored) area.x = 2 * bounds.center().x - area.right();
    if (look.degrees != 0) {
      const double angle = look.degrees * std::numbers::pi / 180;
      const Point middle = {area.center().x - bounds.center().x, area.center().y - bounds.center().y};
      const Point turned = {middle.x * std::cos(angle) - middle.y * std::sin(angle),
                            middle.x * std::sin(angle) + middle.y * std::cos(angle)};
      const double width = std::abs(area.width * std::cos(angle)) + std::abs(area.height * std::sin(angle));
      const double height = std::abs(area.width * std::sin(angle)) + std::abs(area.height * std::cos(angle));
      area = {bounds.center().x + turned.x - width / 2, bounds.center().y + turned.y - height / 2, width,
              height};
    }
    return area.movedBy(look.offset);
  }

  void paint(Node& node, Painting& painting) const override {
    const Look look = current(node, look_);
    if (look.opacity <= 0) return;
    const auto content = [&] { paintMoved(node, painting, look); };
    if (look.opacity >= 1) return content();
    painting.asPicture(node.paintedArea(), content, [&](QPainter& picture) {
      picture.resetTransform();
      picture.setCompositionMode(QPainter::CompositionMode_DestinationIn);
      picture.fillRect(QRect(-1, -1, 100000, 100000),
                       QColor::fromRgbF(0, 0, 0, static_cast<float>(look.opacity)));
    });
  }

 private:
  struct Change {
    Look from;
    std::optional<Motion> motion;
  };

  static Look current(const Node& node, const Look& target) {
    const Change* change = node.existingData<Change>();
    if (!change || !change->motion || change->motion->isOver()) return target;
    return change->from.towards(target, change->motion->progress());
  }

  static void paintMoved(Node& node, Painting& painting, const Look& look) {
    if (look.offset == Point() && look.degrees == 0 && !look.isMirrored) return painting.paintChildren(node);
    QPainter& painter = painting.painter();
    const QPointF middle = toQt(node.bounds().center());
    painter.save();
    painter.translate(toQt(look.offset) + middle);
    painter.rotate(look.degrees);
    if (look.isMirrored) painter.scale(-1, 1);
    painter.translate(-middle);
    painting.transformed([&] { painting.paintChildren(node); });
    painter.restore();
  }

  Look look_;
};

class Invisible final : public Wrapper {
 public:
  using Wrapper::Wrapper;
  Difference differenceFrom(const Element&) const override { return Difference::none; }
  void paint(Node&, Painting&) const override {}
  bool hides() const override { return true; }
};

Modifier effect(Look look) {
  return [=](View view) { return make<Effect>(std::move(view), look); };
}

}  // namespace

}  // namespace views

Modifier opacity(double opacity) {
  return views::effect({.opacity = opacity});
}
Modifier offset(double x, double y) {
  return views::effect({.offset = {x, y}});
}
Modifier rotated(double degrees) {
  return views::effect({.degrees = degrees});
}
Modifier mirrored() {
  return views::effect({.isMirrored = true});
}
Modifier invisible() {
  return [](View view) { return views::make<views::Invisible>(std::move(view)); };
}
