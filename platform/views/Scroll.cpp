#include "views/Scroll.h"

#include <QGradient>
#include <Qt>
#include <algorithm>
#include <cmath>

#include "views/tree/Arranging.h"
#include "views/tree/Painting.h"
#include "views/tree/Semantics.h"
#include "views/tree/TextStyle.h"
#include "views/tree/ViewTree.h"

namespace views {

namespace {

constexpr double indicatorWidth = 7;
constexpr double indicatorInset = 2;
constexpr double shortestIndicator = 24;

struct ScrollLook {
  Color ink;
  ColorScheme scheme = ColorScheme::light;
  bool increasesContrast = false;
  bool operator==(const ScrollLook&) const = default;
};

/// A soft shade, or a line for those who need contrast, along the upper edge, beyond which `hidden` points
/// more lie. The indicator alone is easily missed, and the content may end there just between two rows.
void paintUpperEdge(QPainter& painter, const Rect& bounds, double hidden, const ScrollLook& look) {
  if (hidden < 0.5) return;
  if (look.increasesContrast) {
    painter.fillRect(QRectF(bounds.x, bounds.y, bounds.width, 2), toQt(look.ink));
    return;
  }
  constexpr double depth = 16;
  const double deepest = (look.scheme == ColorScheme::dark ? 0.8 : 0.2) * std::min(1.0, hidden / depth);
  const auto fill = [&](QGradient&& shade, double left, double right) {
    for (const double way : {0.0, 0.25, 0.5, 0.75, 1.0})
      shade.setColorAt(way, toQt(Color::black().withOpacity(deepest * (1 - way) * (1 - way))));
    painter.fillRect(QRectF(left, bounds.y, right - left, depth), shade);
  };
  const double left = bounds.x + depth, right = bounds.right() - depth;
  fill(QRadialGradient(left, bounds.y, depth), bounds.x, left);
  fill(QLinearGradient(0, bounds.y, 0, bounds.y + depth), left, right);
  fill(QRadialGradient(right, bounds.y, depth), right, bounds.right());
}

class Scroll final : public Wrapper {
 public:
  using Wrapper::Wrapper;

  Difference update(Node& node, const Element*) const override {
    const ScrollLook look = {foregroundOf(*node.values()), node.value(Environment::colorScheme),
                             node.value(Environment::increasesContrast)};
    return std::exchange(node.data<State>().look, look) == look ? Difference::none : Difference::look;
  }
  bool clips() const override { return true; }

  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    Arrangement content = arrangeAsOne(node.boxes(), {proposal.width, {}});
    const Size size = {
        std::isfinite(proposal.width.value_or(unlimited)) ? *proposal.width : content.size.width,
        proposal.height.value_or(content.size.height)};
    const Point origin = {(size.width - content.size.width) / 2, -node.data<State>().offset};
    return moved(std::move(content), origin, size);
  }

  void prepareToPlace(Node& node, Size size) const override {
    State& state = node.data<State>();
    const double length = arrangeAsOne(node.boxes(), {size.width, {}}).size.height;
    if (length != state.length || size.height != state.room) node.lookChanged();  // For the indicator.
    state.room = size.height;
    state.length = length;
    const double offset = std::clamp(state.offset, 0.0, std::max(0.0, state.length - state.room));
    if (offset == state.placedOffset && size == state.placedSize) return;
    state.offset = state.placedOffset = offset;
    state.placedSize = size;
    node.tree().visiblePartChanged(node);
  }

  bool paints() const override { return true; }
  void paint(Node& node, Painting& painting) const override {
    const State& state = node.data<State>();
    const Rect bounds = onPixels(painting.painter(), node.bounds());
    QPainter& painter = painting.painter();
    painter.save();
    painter.setClipRect(toQt(bounds), Qt::IntersectClip);
    painting.paintChildren(node);
    paintUpperEdge(painter, bounds, state.offset, state.look);
    painter.translate(0, bounds.y + bounds.bottom());
    painter.scale(1, -1);  // The lower edge is the same, upside down.
    paintUpperEdge(painter, bounds, state.length - state.room - state.offset, state.look);
    painter.restore();
    const Rect indicator = indicatorOf(node);
    if (indicator.isEmpty()) return;
    painter.setRenderHint(QPainter::Antialiasing);
    painter.fillPath(toQt(Outline().addRoundedRect(indicator, indicatorWidth / 2)),
                     toQt(state.look.ink.withOpacity(0.35)));
    painter.setRenderHint(QPainter::Antialiasing, false);
  }

  bool scroll(Node& node, Point distance) const override {
    return scrollTo(node, node.data<State>().offset + distance.y);
  }

  bool takesPointer(const Node& node, Point position) const override {
    const Rect indicator = indicatorOf(node);
    return !indicator.isEmpty() && position.x >= indicator.x - indicatorInset;
  }
  void pointer(Node& node, const PointerEvent& event) const override {
    State& state = node.data<State>();
    const Rect indicator = indicatorOf(node);
    if (event.kind == PointerEvent::Kind::down) {
      const bool isOnIndicator = event.position.y >= indicator.y && event.position.y < indicator.bottom();
      state.grip = isOnIndicator ? event.position.y - indicator.y : indicator.height / 2;
    }
    if (event.kind == PointerEvent::Kind::cancel) return;
    const double way = state.room - indicator.height - 2 * indicatorInset;
    const double top = event.position.y - state.grip - node.bounds().y - indicatorInset;
    if (way > 0) scrollTo(node, top / way * (state.length - state.room));
  }

  bool key(Node& node, const KeyEvent& event) const override {
    const State& state = node.data<State>();
    constexpr double line = 40;
    switch (event.key) {
      case Qt::Key_PageDown:
        return scrollTo(node, state.offset + state.room - line);
      case Qt::Key_PageUp:
        return scrollTo(node, state.offset - state.room + line);
      case Qt::Key_Home:
        return scrollTo(node, 0);
      case Qt::Key_End:
        return scrollTo(node, state.length);
      case Qt::Key_Down:
        return scrollTo(node, state.offset + line);
      case Qt::Key_Up:
        return scrollTo(node, state.offset - line);
      default:
        return false;
    }
  }
  bool scrollsByKey() const override { return true; }

  void reveal(Node& node, const Rect& area) const override {
    constexpr double margin = 12;
    const State& state = node.data<State>();
    const double above = node.bounds().y + margin - area.y;
    const double below = area.bottom() + margin - node.bounds().bottom();
    if (above > 0) {
      scrollTo(node, state.offset - above);
    } else if (below > 0) {
      scrollTo(node, state.offset + std::min(below, -above));
    }
  }

  void describe(Node& node, std::vector<Semantics>& elements) const override {
    Semantics area = {.node = &node, .role = Role::scrollArea, .bounds = node.bounds()};
    area.children = std::exchange(elements, {});
    elements.push_back(std::move(area));
  }

 private:
  struct State {
    double offset = 0;
    double room = 0;
    double length = 0;
    double placedOffset = 0;
    Size placedSize;
    double grip = 0;
    ScrollLook look;
  };

  /// True when that moved the content.
  static bool scrollTo(Node& node, double offset) {
    State& state = node.data<State>();
    const double possible = std::clamp(offset, 0.0, std::max(0.0, state.length - state.room));
    if (std::exchange(state.offset, possible) == possible) return false;
    node.placementChanged();
    node.lookChanged();
    return true;
  }

  static Rect indicatorOf(const Node& node) {
    const State* state = node.existingData<State>();
    if (!state || state->length <= state->room + 0.5 || state->room <= 2 * indicatorInset) return {};
    const Rect& bounds = node.bounds();
    const double track = bounds.height - 2 * indicatorInset;
    const double height =
        std::clamp(track * state->room / state->length, std::min(shortestIndicator, track), track);
    const double top = (track - height) * state->offset / (state->length - state->room);
    return {bounds.right() - indicatorWidth - indicatorInset, bounds.y + indicatorInset + top, indicatorWidth,
            height};
  }
};

}  // namespace

}  // namespace views

View scroll(View content) {
  return views::make<views::Scroll>(std::move(content));
}
