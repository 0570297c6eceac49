#include "desktop/Alert.h"

#include <QCoreApplication>
#include <algorithm>

#include "desktop/TestDesktop.h"
#include "desktop/toolkit/WindowFrame.h"
#include "foundation/MainQueue.h"

namespace {

std::function<void()> cancelActionOf(const Dialog& dialog) {
  const auto cancels = [](const Dialog::Button& each) { return each.role == Dialog::Button::Role::cancel; };
  const auto found = std::ranges::find_if(dialog.buttons, cancels);
  return found == dialog.buttons.end() ? [] {} : found->action;
}

}  // namespace

void Alert::show(Dialog dialog, Window* window, const Modifier& look) {
  if (TestDesktop* test = TestDesktop::current()) {
    test->alert = std::move(dialog);
    return;
  }
  if (window) return Alerts::add(window->frame_->alerts, std::move(dialog), look);

  // It may go only after its own button's action has returned.
  const auto alone = std::make_shared<std::unique_ptr<Window>>();
  const auto close = [alone] { MainQueue::post([alone] { alone->reset(); }); };
  const auto cancel = [close, action = cancelActionOf(dialog)] {
    close();
    if (action) action();
  };
  for (Dialog::Button& button : dialog.buttons) {
    button.action = [close, action = std::move(button.action)] {
      close();
      if (action) action();
    };
  }
  const Window::Options options = {
      .title = QCoreApplication::applicationName().toStdString(), .size = {520, 320}, .onClose = cancel};
  *alone = std::make_unique<Window>(options, View(Color::clear()));
  (*alone)->frame_->setWindowModality(Qt::ApplicationModal);
  Alerts::add((*alone)->frame_->alerts, std::move(dialog), look);
  (*alone)->reveal();
}
