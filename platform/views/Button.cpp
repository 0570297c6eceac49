#include "views/Button.h"

#include <QWidget>

#include "foundation/Clock.h"
#include "foundation/Task.h"
#include "views/Effects.h"
#include "views/Events.h"
#include "views/Text.h"
#include "views/tree/Interaction.h"
#include "views/tree/Pressable.h"

namespace views {

namespace {

class Button final : public Pressable {
 public:
  Button(View label, std::function<void()> action)
      : Pressable(std::move(label)), action_(std::move(action)) {}

 private:
  void act(Node&) const override {
    // The action may take this very button away.
    const std::function<void()> action = action_;
    if (action) action();
  }

  std::function<void()> action_;
};

class Disabling final : public TransparentWrapper {
 public:
  Disabling(View content, bool isDisabled)
      : TransparentWrapper(std::move(content)), isDisabled_(isDisabled) {}
  std::shared_ptr<const Values> valuesForChildren(const Node& node) const override {
    if (!isDisabled_) return node.values();
    return Values::with(node.values(), &Environment::isEnabled, AnyValue::of(false));
  }

 private:
  bool isDisabled_;
};

class Answering final : public TransparentWrapper {
 public:
  Answering(View content, Shortcut shortcut) : TransparentWrapper(std::move(content)), shortcut_(shortcut) {}

  bool answers(const KeyEvent& event) const override {
    const int modifiers = event.modifiers & ~Qt::KeypadModifier;
    switch (shortcut_.kind()) {
      case Shortcut::Kind::defaultAction:
        return modifiers == 0 && (event.key == Qt::Key_Return || event.key == Qt::Key_Enter);
      case Shortcut::Kind::cancelAction:
        return modifiers == 0 && event.key == Qt::Key_Escape;
      case Shortcut::Kind::back:
        return (modifiers == 0 && event.key == Qt::Key_Escape)
               || (modifiers == Qt::AltModifier && event.key == Qt::Key_Left);
      case Shortcut::Kind::command:
        return modifiers == Qt::ControlModifier && event.key == std::toupper(shortcut_.key());
      case Shortcut::Kind::commandDelete:
        return (modifiers == 0 && event.key == Qt::Key_Delete)
               || (modifiers == Qt::ControlModifier
                   && (event.key == Qt::Key_Backspace || event.key == Qt::Key_Delete));
    }
    return false;
  }

 private:
  Shortcut shortcut_;
};

constexpr int second = 10;  // Steps.
constexpr double step = 0.1;

Task takeAllAfterASecond(State<int> seen, const QWidget*) {
  for (int steps = 0;; ++steps) {
    seen.set(steps);
    if (steps == second || !co_await Task::sleep(step)) co_return;
  }
}

/// Once people have seen the button for a second without pressing anything. Who has been in another window
/// sees it anew.
Task takeThoseOfCalmPeople(State<int> seen, const QWidget* surface) {
  for (int calm = 0;;) {
    seen.set(calm);
    const std::uint64_t start = Clock::uptime(), presses = Haste::presses;
    if (!co_await Task::sleep(step)) co_return;
    if (surface && !surface->isActiveWindow()) calm = 0;
    if (calm == second) continue;
    // What was pressed while the program or the desktop stood still is still on its way.
    const bool stoodStill = static_cast<double>(Clock::uptime() - start) / 1e9 > 2 * step;
    if (!stoodStill && hasDesktopAnswered()) ++calm;
    if (Haste::presses != presses) calm = 0;
  }
}

/// Its colour comes while people wait, and goes back when they press too early.
struct OffAtFirst {
  View button;
  Task (*start)(State<int> seen, const QWidget* surface);

  View body(ViewContext& context) const {
    const auto seen = context.state(0);
    const bool takesPresses = *seen == second;
    return button | environment(takesPressesKey, takesPresses)
           | opacity(takesPresses ? 1 : 0.4 + 0.03 * *seen)
           | task([=, run = start, surface = context[surfaceKey]] { return run(seen, surface); });
  }
};

}  // namespace

}  // namespace views

View button(View label, std::function<void()> action) {
  return views::make<views::Button>(std::move(label), std::move(action));
}

View button(std::string title, std::function<void()> action) {
  return button(text(std::move(title)), std::move(action));
}

Modifier disabled(bool isDisabled) {
  return [=](View view) { return views::make<views::Disabling>(std::move(view), isDisabled); };
}

Modifier offAtFirst() {
  return [](View view) { return View(views::OffAtFirst{std::move(view), views::takeAllAfterASecond}); };
}

Modifier offUntilCalm() {
  return [](View view) { return View(views::OffAtFirst{std::move(view), views::takeThoseOfCalmPeople}); };
}

Modifier pressedRowByRow() {
  return environment(views::isPressedRowByRowKey, true);
}

Modifier shortcut(Shortcut shortcut) {
  return [=](View view) { return views::make<views::Answering>(std::move(view), shortcut); };
}
