#include "views/Button.h"

#include <Qt>

#include "views/Effects.h"
#include "views/Text.h"
#include "views/tree/FocusRing.h"
#include "views/tree/Interaction.h"
#include "views/tree/Painting.h"
#include "views/tree/Semantics.h"

namespace views {

namespace {

struct PlainStyle {
  View body(ViewContext& context, const ButtonLook& look) const {
    return look.label | opacity(!context[Environment::isEnabled] ? 0.4 : look.isPressed ? 0.7 : 1);
  }
  bool operator==(const PlainStyle&) const = default;
};

AnyButtonStyle styleOf() {
  return {AnyValue::of(PlainStyle{}),
          [](const AnyValue& style, ViewContext& context, const ButtonLook& look) {
            return style.as<PlainStyle>().body(context, look);
          }};
}

const EnvironmentKey<AnyButtonStyle> buttonStyleKey{styleOf()};

class Button final : public Wrapper {
 public:
  Button(View label, std::function<void()> action) : Wrapper(std::move(label)), action_(std::move(action)) {}

  std::span<const View> children(Node& node) const override {
    Now& now = node.data<Now>();
    ViewContext context(node);
    const AnyButtonStyle& style = node.value(buttonStyleKey);
    now.body = style.body(style.style, context, {content_, now.isPressed, now.isFocused});
    return {&now.body, 1};
  }
  bool isThere(Node&) const override { return true; }
  Difference differenceFrom(const Element&) const override { return Difference::none; }

  Rect paintedArea(const Node&, const Rect& bounds, const Rect& children) const override {
    return FocusRing::area(bounds).united(children);
  }
  void paint(Node& node, Painting& painting) const override {
    painting.paintChildren(node);
    if (node.data<Now>().isFocused) FocusRing::paint(node, painting);
  }

  bool takesPointer(const Node&, Point) const override { return true; }
  void pointer(Node& node, const PointerEvent& event) const override {
    if (!isEnabled(node)) return;
    const bool wasPressed = node.data<Now>().isPressed;
    setPressed(node, event.isInside && event.kind != PointerEvent::Kind::up);
    if (event.kind == PointerEvent::Kind::up && event.isInside && wasPressed) press(node);
  }
  bool takesFocus(const Node& node) const override { return node.value(isFocusableKey); }
  void focus(Node& node, bool isInside) const override {
    node.data<Now>().isFocused = isInside;
    node.lookChanged();
    node.rebuildLater();
  }
  bool key(Node& node, const KeyEvent& event) const override {
    const bool presses =
        event.key == Qt::Key_Space || event.key == Qt::Key_Return || event.key == Qt::Key_Enter;
    return presses && !(event.modifiers & ~Qt::KeypadModifier) && press(node);
  }
  bool press(Node& node) const override {
    if (!isEnabled(node)) return false;
    // The action may take this very button away.
    const std::function<void()> action = action_;
    if (action) action();
    return true;
  }

  void describe(Node& node, std::vector<Semantics>& elements) const override {
    Semantics button = {
        .node = &node, .role = Role::button, .label = joinedLabels(elements), .bounds = node.bounds()};
    button.isEnabled = isEnabled(node);
    button.isFocused = node.data<Now>().isFocused;
    button.takesFocus = button.isEnabled && takesFocus(node);
    button.press = [&node] { node.element().press(node); };
    elements = {std::move(button)};
  }

 private:
  struct Now {
    View body;
    bool isPressed = false;
    bool isFocused = false;
  };

  static void setPressed(Node& node, bool isPressed) {
    Now& now = node.data<Now>();
    if (std::exchange(now.isPressed, isPressed) != isPressed) node.rebuildLater();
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
      case Shortcut::Kind::command:
        return modifiers == Qt::ControlModifier && event.key == std::toupper(shortcut_.key());
      case Shortcut::Kind::commandDelete:
        return modifiers == Qt::ControlModifier &&
               (event.key == Qt::Key_Backspace || event.key == Qt::Key_Delete);
    }
    return false;
  }

 private:
  Shortcut shortcut_;
};

}  // namespace

Modifier setButtonStyle(AnyButtonStyle style) {
  return environment(buttonStyleKey, std::move(style));
}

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

Modifier shortcut(Shortcut shortcut) {
  return [=](View view) { return views::make<views::Answering>(std::move(view), shortcut); };
}
