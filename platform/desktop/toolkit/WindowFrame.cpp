#include "desktop/toolkit/WindowFrame.h"

#include <QScreen>
#include <QVBoxLayout>

#include "desktop/toolkit/Appearance.h"
#include "desktop/toolkit/Commands.h"
#include "foundation/MainQueue.h"
#include "foundation/Settings.h"
#include "views/tree/Node.h"

namespace {

QSize toQt(Size size) {
  return QSizeF(size.width, size.height).toSize();
}

}  // namespace

Window::Frame::Frame(Options given, View content)
    : QWidget(nullptr, given.isPanel ? Qt::Tool | Qt::WindowStaysOnTopHint : Qt::Window),
      options(std::move(given)),
      view_(WithAlerts{std::move(content), alerts}, this),
      appearance_(handDownAppearance(view_)) {
  auto* layout = new QVBoxLayout(this);
  layout->setContentsMargins({});
  layout->addWidget(&view_);
  setWindowTitle(QString::fromStdString(options.title));
  setMinimumSize(toQt(options.minimumSize));
  giveCommands(*this);
  if (!restoreFrame()) center();
}

bool Window::Frame::hasSheet() {
  for (const views::Node* node = view_.tree().modal(); node; node = node->parent()) {
    if (node->isPresented()) return true;
  }
  return false;
}

void Window::Frame::closeEvent(QCloseEvent* event) {
  QWidget::closeEvent(event);
  if (options.onClose) MainQueue::post(options.onClose);
}

void Window::Frame::hideEvent(QHideEvent*) {
  if (options.remembersFrame) Settings::standard().set(frameKey(), Data{saveGeometry().toStdString()});
}

void Window::Frame::center() {
  const QRect room = screen()->availableGeometry();
  resize(toQt(options.size).boundedTo(room.size()));
  QRect frame = rect();
  frame.moveCenter(room.center());
  move(frame.topLeft());
}

bool Window::Frame::restoreFrame() {
  if (!options.remembersFrame) return false;
  const auto saved = Settings::standard().data(frameKey());
  return saved && restoreGeometry(QByteArray::fromStdString(saved->bytes));
}
