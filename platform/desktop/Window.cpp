#include "desktop/Window.h"

#include <algorithm>

#include "desktop/toolkit/TitleScheme.h"
#include "desktop/toolkit/WindowFrame.h"

namespace {

std::vector<Window*>& windows() {
  static std::vector<Window*> all;
  return all;
}

}  // namespace

Window::Window(Options options, View content)
    : frame_(std::make_unique<Frame>(std::move(options), std::move(content))) {
  windows().push_back(this);
}

Window::~Window() {
  std::erase(windows(), this);
  // The toolkit would tell screen readers that it hides a window which it has forgotten by then, and remember
  // it for ever: the next one in its memory ended the program.
  frame_->hide();
}

void Window::reveal() {
  frame_->setWindowState((frame_->windowState() & ~Qt::WindowMinimized) | Qt::WindowActive);
  frame_->show();
  frame_->beginWork();
  frame_->raise();
  frame_->activateWindow();
}

void Window::orderOut() {
  frame_->hide();
}

void Window::setTitleScheme(std::optional<ColorScheme> scheme) {
  ::setTitleScheme(*frame_, scheme);
}

bool Window::isVisible() const {
  return frame_->isVisible();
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
