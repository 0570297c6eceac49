#include "desktop/toolkit/Popover.h"

#include <QGuiApplication>
#include <QKeyEvent>
#include <QPainter>
#include <QScreen>
#include <QVBoxLayout>
#include <algorithm>

#include "desktop/toolkit/Appearance.h"
#include "desktop/toolkit/X11.h"
#include "foundation/Clock.h"

Popover::Popover(QSize size, View content)
    : QWidget(nullptr, Qt::Tool | Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint),
      view_(std::move(content), this),
      appearance_(handDownAppearance(view_)) {
  auto* layout = new QVBoxLayout(this);
  layout->setContentsMargins(1, 1, 1, 1);
  layout->addWidget(&view_);
  setFixedSize(size + QSize(2, 2));
  setWindowTitle(QGuiApplication::applicationDisplayName());  // Nobody sees it, but screen readers say it.
}

void Popover::toggle(const QRect& icon) {
  // The click that should close it has taken the focus away first, and so closed it already.
  constexpr std::uint64_t oneClick = 300'000'000;  // Nanoseconds.
  const bool hasJustClosed = leftAt_ != 0 && Clock::uptime() - leftAt_ < oneClick;
  if (isVisible() || hasJustClosed) return dismiss();
  const QScreen* place = QGuiApplication::screenAt(icon.center());
  setGeometry(placeFor(size(), icon, (place ? place : screen())->availableGeometry()));
  x11::leaveOutOfTaskbar(*this);
  show();
  view_.tree().interaction().begin();
  raise();
  activateWindow();
}

void Popover::dismiss() {
  hide();
  leftAt_ = 0;
}

QRect Popover::placeFor(QSize size, const QRect& icon, const QRect& room) {
  QRect place(QPoint(icon.center().x() - size.width() / 2, icon.bottom() + 1), size);
  if (place.bottom() > room.bottom()) place.moveBottom(icon.top() - 1);
  place.moveLeft(std::max(room.left(), std::min(place.left(), room.right() + 1 - size.width())));
  place.moveTop(std::max(room.top(), std::min(place.top(), room.bottom() + 1 - size.height())));
  return place;
}

/// A thin edge, or it would blend with the windows below.
void Popover::paintEvent(QPaintEvent*) {
  QPainter painter(this);
  painter.setPen(QColor(0x8E, 0x8E, 0x93));
  painter.drawRect(rect().adjusted(0, 0, -1, -1));
}

bool Popover::event(QEvent* event) {
  if (event->type() == QEvent::WindowDeactivate && isVisible()) {
    leftAt_ = Clock::uptime();
    hide();
  }
  if (event->type() == QEvent::KeyPress && static_cast<QKeyEvent*>(event)->key() == Qt::Key_Escape) dismiss();
  return QWidget::event(event);
}
