#include "desktop/toolkit/WindowFrame.h"

#include <QBackingStore>
#include <QScreen>
#include <QTimer>
#include <QVBoxLayout>
#include <QWindow>

#include "desktop/toolkit/Appearance.h"
#include "desktop/toolkit/Commands.h"
#include "desktop/toolkit/QuitAction.h"
#include "desktop/toolkit/Session.h"
#include "desktop/toolkit/X11.h"
#include "foundation/MainQueue.h"
#include "foundation/Settings.h"
#include "views/tree/Haste.h"
#include "views/tree/Node.h"

namespace {

QSize toQt(Size size) {
  return QSizeF(size.width, size.height).toSize();
}

/// What the desktop adds to a window at the most: a title above, and on some desktops a line around it.
constexpr QSize edges(12, 48);

/// What a window can show on a screen.
QSize roomOn(const QScreen& screen) {
  return screen.availableGeometry().size() - edges;
}

}  // namespace

Window::Frame::Frame(Options given, View content)
    : options(std::move(given)),
      view_(WithAlerts{std::move(content), alerts}, this),
      appearance_(handDownAppearance(view_)) {
  auto* layout = new QVBoxLayout(this);
  layout->setContentsMargins({});
  layout->addWidget(&view_);
  setWindowTitle(QString::fromStdString(options.title));
  giveCommands(*this);
  views::hasDesktopAnswered = x11::hasDesktopAnswered;
  views::hasDesktopAnswered();  // After that it's known whether it ever does.
  if (!restoreFrame()) center(toQt(options.size));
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
  if (options.identifier.empty()) return;
  Settings::standard().set(frameKey(), Data{saveGeometry().toStdString()});
  // Some desktops take the size with which a window comes up for the one to go back to from its full size.
  if (isMaximized()) restoreFrame();
}

void Window::Frame::showEvent(QShowEvent*) {
  showQuitOffer(*this);  // Each time: for the desktop, a closed window comes up again as another one.
  titleScale_ = devicePixelRatioF();
  if (drawnScale_ == 0) drawnScale_ = titleScale_;  // Nothing is drawn yet.
  fitOnScreen();
  connect(windowHandle(), &QWindow::screenChanged, this, &Frame::fitOnScreen, Qt::UniqueConnection);
}

/// On a small screen, or a much enlarged one, the lower edge and the buttons would lie outside.
void Window::Frame::fitOnScreen() {
  const QSize room = roomOn(*screen());
  setMinimumSize(toQt(options.minimumSize).boundedTo(room));
  // Screens also change while a window is on them, such as when people turn on larger texts.
  connect(screen(), &QScreen::availableGeometryChanged, this, &Frame::fitOnScreen, Qt::UniqueConnection);
  if (isMaximized() || isFullScreen()) return;
  const bool isScaled = std::exchange(drawnScale_, devicePixelRatioF()) != devicePixelRatioF();
  // Smaller texts give back the room that larger ones have taken.
  const QSize wanted = isScaled ? sizeBeforeTextsGrew_.value_or(size()) : size();
  if (wanted.boundedTo(room) != size()) center(wanted);
  if (isScaled) sizeBeforeTextsGrew_ = size() == wanted ? std::nullopt : std::optional(wanted);
  // When texts grow or shrink, the toolkit draws by the new scale into a window and a picture of the old
  // size.
  if (!isScaled) return;
  windowHandle()->resize(size());
  if (QBackingStore* picture = backingStore()) picture->resize({1, 1});
  update();
  constexpr int untilTitleHasGrown = 3000;  // Milliseconds.
  if (isGnome()) QTimer::singleShot(untilTitleHasGrown, this, &Frame::renewTitle);
}

/// GNOME leaves the title where it was by the former scale, which is behind the page. A new one stands right.
void Window::Frame::renewTitle() {
  if (std::exchange(titleScale_, devicePixelRatioF()) == devicePixelRatioF() || !isVisible()) return;
  QWindow* window = windowHandle();
  const Qt::WindowFlags flags = window->flags();
  constexpr int pause = 500;  // Milliseconds, for the desktop to follow.
  if (isActiveWindow()) QTimer::singleShot(2 * pause, this, [this] { activateWindow(); });
  window->setFlags(flags | Qt::FramelessWindowHint);
  QTimer::singleShot(pause, this, [=] { window->setFlags(flags); });
}

/// In the middle of its screen, and as large as `wanted` if there is room.
void Window::Frame::center(const QSize& wanted) {
  resize(wanted.boundedTo(roomOn(*screen())));
  QRect frame({}, size() + edges);
  frame.moveCenter(screen()->availableGeometry().center());
  move(frame.topLeft());
}

bool Window::Frame::restoreFrame() {
  if (options.identifier.empty()) return false;
  const auto saved = Settings::standard().data(frameKey());
  return saved && restoreGeometry(QByteArray::fromStdString(saved->bytes));
}
