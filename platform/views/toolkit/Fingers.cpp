#include "views/toolkit/Fingers.h"

#include <QScroller>
#include <QTouchEvent>
#include <QWidget>
#include <algorithm>

#include "views/toolkit/InputEvents.h"

namespace views {

Fingers::Fingers(QWidget& window, Interaction& interaction)
    : window_(window), interaction_(interaction), scroller_(*QScroller::scroller(this)) {
  window.setAttribute(Qt::WA_AcceptTouchEvents);
  QScrollerProperties properties = scroller_.scrollerProperties();
  constexpr double stillPress = 0.002;  // Metres.
  constexpr double friction = 0.3;      // The toolkit's own lets a quick swipe glide for four seconds.
  properties.setScrollMetric(QScrollerProperties::DragStartDistance, stillPress);
  properties.setScrollMetric(QScrollerProperties::DecelerationFactor, friction);
  scroller_.setScrollerProperties(properties);
}

bool Fingers::take(const QEvent& event) {
  switch (event.type()) {
    case QEvent::TouchBegin:
    case QEvent::TouchUpdate:
    case QEvent::TouchEnd:
      follow(static_cast<const QTouchEvent&>(event));
      return true;
    case QEvent::TouchCancel:  // It names no finger.
      scroller_.stop();
      interaction_.fingerMovedOn();
      return true;
    default:
      return false;
  }
}

void Fingers::follow(const QTouchEvent& event) {
  if (event.type() == QEvent::TouchBegin) finger_ = event.points().first().id();
  const auto finger = std::ranges::find(event.points(), finger_, &QEventPoint::id);
  if (finger == event.points().end()) return;
  // It may have come down on one of the toolkit's own widgets.
  const QPointF at = window_.mapFromGlobal(finger->globalPosition());
  if (event.type() == QEvent::TouchBegin) return comeDown({at.x(), at.y()}, event);

  const Press press = pressOf(event);
  const auto time = static_cast<qint64>(press.time);
  scroller_.handleInput(QScroller::InputMove, at, time);
  const bool isScrolling = scroller_.state() == QScroller::Dragging;
  if (isScrolling || event.points().size() > 1) interaction_.fingerMovedOn();
  // The scroller would follow the finger only in the next frame.
  if (isScrolling) interaction_.scroll(start_, {0, std::exchange(height_, at.y()) - at.y()});
  if (finger->state() != QEventPoint::Released) return;
  scroller_.handleInput(QScroller::InputRelease, at, time);
  interaction_.fingerLifted(press);
}

void Fingers::comeDown(Point place, const QTouchEvent& event) {
  // Who stops what still moves means nothing else.
  const bool stops = scroller_.state() == QScroller::Scrolling && scrollAreaAt(place) == scrollAreaAt(start_);
  start_ = place;
  height_ = place.y;
  scroller_.stop();
  const Press press = pressOf(event);
  scroller_.handleInput(QScroller::InputPress, {place.x, place.y}, static_cast<qint64>(press.time));
  if (!stops) interaction_.fingerPressed(press);
}

Press Fingers::pressOf(const QTouchEvent& event) const {
  Press press = views::pressOf(event);
  press.position = start_;
  press.reach = 25;
  return press;
}

bool Fingers::event(QEvent* event) {
  if (event->type() == QEvent::ScrollPrepare) {
    // It's told of a way without ends, of which the scroll areas take what they have room for.
    constexpr double far = 1e6;
    auto& start = static_cast<QScrollPrepareEvent&>(*event);
    start.setViewportSize(window_.size());
    start.setContentPosRange({0, 0, 0, 2 * far});
    start.setContentPos({0, far});
    scrolledTo_ = far;
    start.accept();
    return true;
  }
  if (event->type() != QEvent::Scroll) return QObject::event(event);
  const double place = static_cast<QScrollEvent&>(*event).contentPos().y();
  const double way = place - std::exchange(scrolledTo_, place);
  const bool isGliding = scroller_.state() == QScroller::Scrolling;
  if (isGliding && way != 0 && !interaction_.scroll(start_, {0, way})) scroller_.stop();
  return true;
}

const Node* Fingers::scrollAreaAt(Point place) const {
  return interaction_.find(place, [](const Node& node) { return node.element().scrollsByKey(); });
}

}  // namespace views
