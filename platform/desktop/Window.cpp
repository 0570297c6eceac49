#include "desktop/Window.h"

#include <QApplication>
#include <QCloseEvent>
#include <QScreen>
#include <QVBoxLayout>
#include <algorithm>

#include "desktop/toolkit/Appearance.h"
#include "foundation/MainQueue.h"
#include "foundation/Settings.h"
#include "views/toolkit/ViewWidget.h"
#include "views/tree/Node.h"

namespace {

std::vector<Window*>& windows() {
  static std::vector<Window*> all;
  return all;
}

QSize toQt(Size size) {
  return QSizeF(size.width, size.height).toSize();
}

}  // namespace

class Window::Frame final : public QWidget {
 public:
  Frame(Options given, View content)
      : QWidget(nullptr, given.isPanel ? Qt::Tool | Qt::WindowStaysOnTopHint : Qt::Window),
        options(std::move(given)),
        view(std::move(content), this),
        appearance_(handDownAppearance(view)) {
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(&view);
    setWindowTitle(QString::fromStdString(options.title));
    setMinimumSize(toQt(options.minimumSize));
    if (!restoreFrame()) center();
  }

  bool hasSheet() {
    for (const views::Node* node = view.tree().modal(); node; node = node->parent()) {
      if (node->isPresented()) return true;
    }
    return false;
  }

  const Options options;
  ViewWidget view;

 protected:
  void closeEvent(QCloseEvent* event) override {
    QWidget::closeEvent(event);
    if (options.onClose) MainQueue::post(options.onClose);
  }
  void hideEvent(QHideEvent*) override { saveFrame(); }

 private:
  std::string frameKey() const { return "tidewell.windowFrame." + options.identifier; }

  void center() {
    const QRect room = screen()->availableGeometry();
    resize(toQt(options.size).boundedTo(room.size()));
    QRect frame = rect();
    frame.moveCenter(room.center());
    move(frame.topLeft());
  }

  bool restoreFrame() {
    if (!options.remembersFrame) return false;
    const auto saved = Settings::standard().data(frameKey());
    return saved && restoreGeometry(QByteArray::fromStdString(saved->bytes));
  }

  void saveFrame() {
    if (!options.remembersFrame) return;
    Settings::standard().set(frameKey(), Data{saveGeometry().toStdString()});
  }

  Observation appearance_;
};

Window::Window(Options options, View content)
    : frame_(std::make_unique<Frame>(std::move(options), std::move(content))) {
  windows().push_back(this);
}

Window::~Window() {
  std::erase(windows(), this);
}

void Window::reveal() {
  frame_->setWindowState((frame_->windowState() & ~Qt::WindowMinimized) | Qt::WindowActive);
  frame_->show();
  frame_->raise();
  frame_->activateWindow();
}

void Window::orderOut() {
  frame_->hide();
}

const std::string& Window::identifier() const {
  return frame_->options.identifier;
}
bool Window::isPanel() const {
  return frame_->options.isPanel;
}
bool Window::isVisible() const {
  return frame_->isVisible();
}
bool Window::isMiniaturized() const {
  return frame_->isMinimized();
}
bool Window::hasSheet() const {
  return frame_->hasSheet();
}

const std::vector<Window*>& Window::all() {
  return windows();
}

Window* Window::key() {
  const auto isKey = [](const Window* window) { return window->frame_->isActiveWindow(); };
  const auto found = std::ranges::find_if(windows(), isKey);
  return found == windows().end() ? nullptr : *found;
}
