#include "views/toolkit/ViewWidget.h"

#include <QHelpEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QToolTip>
#include <algorithm>
#include <cmath>

#include "foundation/Clock.h"
#include "foundation/MainQueue.h"
#include "views/toolkit/InputEvents.h"
#include "views/toolkit/MenuPopup.h"
#include "views/tree/Painting.h"
#include "views/tree/PanelColors.h"
#include "views/tree/TextLayout.h"

namespace {

Point position(const QPointF& point) {
  return {point.x(), point.y()};
}

views::Press pressOf(const QMouseEvent& event) {
  views::Press press = views::pressOf(event);
  press.position = position(event.position());
  return press;
}

bool isPress(const QEvent& event) {
  return event.type() == QEvent::MouseButtonPress || event.type() == QEvent::MouseButtonDblClick
         || event.type() == QEvent::TouchBegin || event.type() == QEvent::KeyPress;
}

QRegion regionOf(const std::vector<Rect>& rects) {
  // A region of many parts costs more than painting what lies between them.
  constexpr size_t mostParts = 40;
  QRegion region;
  for (const Rect& rect : rects) {
    if (!rect.isEmpty()) region += views::toQt(rect).toAlignedRect().adjusted(-1, -1, 1, 1);
    if (rects.size() > mostParts) region = region.boundingRect();
  }
  return region;
}

}  // namespace

ViewWidget::ViewWidget(View content, QWidget* parent)
    : QWidget(parent), tree_([this] { updateLater(); }, this) {
  views::ScreenReader::install();
  setMouseTracking(true);
  setFocusPolicy(Qt::StrongFocus);
  tree_.setShown(false);
  set(views::surfaceKey, this);
  show(std::move(content));
}

ViewWidget::~ViewWidget() {
  life_.reset();
}

void ViewWidget::show(View content) {
  tree_.show(std::move(content));
}

void ViewWidget::setValue(const void* key, const views::AnyValue& value) {
  values_ = views::Values::with(values_, key, value);
  tree_.setValues(values_);
}

Size ViewWidget::sizeFor(const ProposedSize& proposal) {
  return tree_.sizeFor(proposal);
}

QSize ViewWidget::sizeHint() const {
  const Size size = tree_.sizeFor({});
  return {static_cast<int>(std::ceil(size.width)), static_cast<int>(std::ceil(size.height))};
}

// Updates

void ViewWidget::updateLater() {
  MainQueue::post([life = std::weak_ptr(life_)] {
    const auto widget = life.lock();
    // A hidden one catches up when it is shown.
    if (widget && ((*widget)->isVisible() || (*widget)->isLeaving_)) (*widget)->bringUpToDate();
  });
}

void ViewWidget::bringUpToDate() {
  const std::weak_ptr life = life_;
  isLeaving_ = false;
  const QRegion changed = regionOf(tree_.update());
  if (!changed.isEmpty() && isVisible()) repaint(changed);
  tree_.afterPainting();
  if (life.expired()) return;
  reader_.treeChanged();
  if (!tree_.isMoving() || std::exchange(isFrameDue_, true)) return;
  Clock::callAfter(secondsPerFrame, [life] {
    MainQueue::post([life] {
      const auto widget = life.lock();
      if (!widget) return;
      (*widget)->isFrameDue_ = false;
      (*widget)->bringUpToDate();
    });
  });
}

void ViewWidget::paintEvent(QPaintEvent* event) {
  QPainter painter(this);
  for (const QRect& rect : event->region()) {
    painter.setClipRect(rect);
    tree_.paint(painter, {double(rect.x()), double(rect.y()), double(rect.width()), double(rect.height())});
  }
}

/// The toolkit paints right after these, so everything has to stand by then.
void ViewWidget::resizeEvent(QResizeEvent*) {
  tree_.resize({double(width()), double(height())});
  if (isVisible()) tree_.update();
}

void ViewWidget::showEvent(QShowEvent*) {
  // Or the toolkit would put the focus into the first text field.
  if (!window()->focusWidget()) setFocus(Qt::OtherFocusReason);
  tree_.setShown(true);
  tree_.update();
  updateLater();  // For the handlers.
}

void ViewWidget::hideEvent(QHideEvent*) {
  isLeaving_ = true;
  tree_.setShown(false);
}

// Pointer and keys

bool ViewWidget::event(QEvent* event) {
  if (isPress(*event)) {
    // When the program was busy, several come at once. Each has to meet what those before it have brought.
    const std::weak_ptr life = life_;
    MainQueue::run();
    if (life.expired()) return true;
  }
  if (fingers_.take(*event)) return true;
  if (views::isKeyEvent(*event)
      && tree_.interaction().swallows(views::keyEvent(*static_cast<QKeyEvent*>(event)))) {
    event->accept();
    return true;
  }
  if (event->type() == QEvent::FocusIn) {
    reader_.windowCameBack();
    updateLater();
  }
  if (event->type() == QEvent::ToolTip) {
    showTooltip(static_cast<QHelpEvent*>(event)->pos());
    return true;
  }
  return QWidget::event(event);
}

void ViewWidget::showTooltip(const QPoint& at) {
  const views::Node* node = tree_.interaction().withTooltip(position(at));
  if (!node) return QToolTip::hideText();
  const PanelStyle style =
      views::panelColors(node->value(views::panelStyleKey), node->value(Environment::colorScheme));
  const QFont font = views::toolkitFont({12 * style.textScale}, node->value(Environment::language));
  QPalette colors = palette();
  colors.setColor(QPalette::ToolTipBase, views::toQt(style.ground));
  colors.setColor(QPalette::ToolTipText, views::toQt(style.text));
  QToolTip::setPalette(colors);
  QToolTip::setFont(font);

  // The toolkit reads tooltips as markup when they look like it, so the text is escaped and said to
  // be markup. It would break long ones into a narrow column.
  const QString text = QString::fromStdString(*node->element().tooltip());
  const int width =
      std::min(QFontMetrics(font).size(0, text).width() + 1, static_cast<int>(320 * style.textScale));
  QToolTip::showText(mapToGlobal(at),
                     QString("<table width='%1'><tr><td style='white-space: pre-wrap'>%2</td></tr></table>")
                         .arg(width)
                         .arg(text.toHtmlEscaped()),
                     this, views::toQt(node->bounds()).toAlignedRect());
}

void ViewWidget::mouseMoveEvent(QMouseEvent* event) {
  tree_.interaction().pointerMoved(position(event->position()));
}

void ViewWidget::mousePressEvent(QMouseEvent* event) {
  if (event->button() == Qt::LeftButton)
    tree_.interaction().pointerPressed(pressOf(*event), 1, event->modifiers());
}

void ViewWidget::mouseDoubleClickEvent(QMouseEvent* event) {
  if (event->button() == Qt::LeftButton)
    tree_.interaction().pointerPressed(pressOf(*event), 2, event->modifiers());
}

void ViewWidget::mouseReleaseEvent(QMouseEvent* event) {
  if (event->button() == Qt::LeftButton) tree_.interaction().pointerReleased(pressOf(*event));
}

void ViewWidget::contextMenuEvent(QContextMenuEvent* event) {
  const bool isByKey = event->reason() == QContextMenuEvent::Keyboard;
  const auto hasMenu = [](const views::Node& node) { return node.element().contextMenu() != nullptr; };
  const views::Node* node =
      isByKey ? tree_.interaction().focused() : tree_.interaction().find(position(event->pos()), hasMenu);
  while (node && !hasMenu(*node)) node = node->parent();
  if (!node) return;
  const Point at = isByKey ? node->bounds().center() : position(event->pos());
  views::openMenu(*node->element().contextMenu(), *node, Rect::at(at, {}));
}

void ViewWidget::leaveEvent(QEvent*) {
  tree_.interaction().pointerLeft();
}

void ViewWidget::wheelEvent(QWheelEvent* event) {
  constexpr double pointsPerNotch = 60;
  constexpr double notch = 120;
  const QPointF pixels = event->pixelDelta();
  const QPointF angle = QPointF(event->angleDelta()) / notch * pointsPerNotch;
  const Point distance = position(pixels.isNull() ? -angle : -pixels);
  event->setAccepted(tree_.interaction().scroll(position(event->position()), distance));
}

void ViewWidget::keyPressEvent(QKeyEvent* event) {
  views::Press press = views::pressOf(*event);
  press.key = views::keyEvent(*event);
  // The toolkit doesn't always say that a key which is held down repeats. Nobody lets go and presses at once.
  if (event->timestamp() > 0 && event->key() == released_.key && event->timestamp() == released_.time)
    press.key.isRepeat = true;
  event->setAccepted(tree_.interaction().key(press));
}

void ViewWidget::keyReleaseEvent(QKeyEvent* event) {
  released_ = {event->key(), event->timestamp()};
  event->ignore();
}

/// Tab goes from view to view, not from widget to widget.
bool ViewWidget::focusNextPrevChild(bool isForward) {
  tree_.interaction().moveFocus(isForward);
  return true;
}
