#include "views/Outline.h"

#include <algorithm>
#include <cmath>
#include <numbers>

Outline& Outline::moveTo(Point point) {
  steps_.push_back({Step::Kind::move, point});
  return *this;
}

Outline& Outline::lineTo(Point point) {
  steps_.push_back({Step::Kind::line, point});
  return *this;
}

Outline& Outline::curveTo(Point end, Point control1, Point control2) {
  steps_.push_back({Step::Kind::curve, end, control1, control2});
  return *this;
}

Outline& Outline::close() {
  steps_.push_back({Step::Kind::close});
  return *this;
}

Outline& Outline::arc(Point center, double radius, double from, double to) {
  const auto unit = [](double degrees) {
    const double angle = degrees * std::numbers::pi / 180;
    return Point(std::cos(angle), std::sin(angle));
  };
  const auto on = [&](Point direction, Point along = {}, double reach = 0) -> Point {
    return {center.x + radius * (direction.x - reach * along.y),
            center.y + radius * (direction.y + reach * along.x)};
  };
  if (isOpen()) {
    lineTo(on(unit(from)));
  } else {
    moveTo(on(unit(from)));
  }
  // One cubic curve follows a quarter of a circle closely, and no more than that.
  const int pieces = std::max(1, static_cast<int>(std::ceil(std::abs(to - from) / 90)));
  const double turn = (to - from) / pieces;
  const double reach = 4.0 / 3 * std::tan(turn * std::numbers::pi / 720);
  for (int piece = 0; piece < pieces; ++piece) {
    const Point start = unit(from + turn * piece);
    const Point end = unit(from + turn * (piece + 1));
    curveTo(on(end), on(start, start, reach), on(end, end, -reach));
  }
  return *this;
}

bool Outline::isOpen() const {
  return !steps_.empty() && steps_.back().kind != Step::Kind::close
         && steps_.back().kind != Step::Kind::ellipse;
}

Outline& Outline::addRect(const Rect& rect) {
  return moveTo(rect.origin())
      .lineTo({rect.right(), rect.y})
      .lineTo({rect.right(), rect.bottom()})
      .lineTo({rect.x, rect.bottom()})
      .close();
}

Outline& Outline::addEllipse(const Rect& bounds) {
  steps_.push_back({Step::Kind::ellipse, bounds.origin(), {bounds.width, bounds.height}});
  return *this;
}

Outline& Outline::addRoundedRect(const Rect& rect, double radius) {
  const double most = std::min(rect.width, rect.height) / 2;
  const double bend = std::min(radius, most);
  if (bend <= 0) return addRect(rect);
  // Each corner is a quarter of a superellipse that reaches further along the edges than a circle
  // would, as far as there is room, and passes the corner at the same distance.
  const double reach = std::min(bend * 1.6, most);
  const double power = -std::log2(1 - (1 - std::numbers::sqrt2 / 2) * bend / reach) * 2;
  const int pieces = std::clamp(static_cast<int>(bend), 6, 20);
  bool isFirst = true;
  const auto corner = [&](Point at, Point along, Point towards) {
    for (int piece = 0; piece <= pieces; ++piece) {
      const double angle = std::numbers::pi / 2 * piece / pieces;
      const double first = reach * (1 - std::pow(std::sin(angle), power));
      const double second = reach * (1 - std::pow(std::cos(angle), power));
      const Point point = {at.x + along.x * first + towards.x * second,
                           at.y + along.y * first + towards.y * second};
      if (isFirst) {
        moveTo(point);
      } else {
        lineTo(point);
      }
      isFirst = false;
    }
  };
  corner({rect.x, rect.y}, {0, 1}, {1, 0});
  corner({rect.right(), rect.y}, {-1, 0}, {0, 1});
  corner({rect.right(), rect.bottom()}, {0, -1}, {-1, 0});
  corner({rect.x, rect.bottom()}, {1, 0}, {0, -1});
  return close();
}

Outline Outline::stretched(const Rect& from, const Rect& to) const {
  const double across = to.width / from.width;
  const double down = to.height / from.height;
  const auto moved = [&](Point point) -> Point {
    return {to.x + (point.x - from.x) * across, to.y + (point.y - from.y) * down};
  };
  Outline result;
  for (const Step& step : steps_) {
    const bool isEllipse = step.kind == Step::Kind::ellipse;
    const Point control1 =
        isEllipse ? Point(step.control1.x * across, step.control1.y * down) : moved(step.control1);
    result.steps_.push_back({step.kind, moved(step.end), control1, moved(step.control2)});
  }
  return result;
}
