#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>

#include "views/View.h"
#include "views/ViewContext.h"

/// A control that runs `action` when it is clicked or, in keyboard focus, pressed with Space or
/// Return. The whole rectangle of its label can be clicked.
View button(View label, std::function<void()> action);
View button(std::string title, std::function<void()> action);

/// Neither clicks, keys nor shortcuts reach the controls in the view, and they take no focus.
Modifier disabled(bool isDisabled);

/// For buttons that come up where people have just pressed, and would stop what that began: they take no
/// press in the first second, and look so, and take each one after that. The focus reaches them at once, and
/// what a screen reader presses counts at once.
Modifier offAtFirst();
/// The same for what can't be taken back, until people have seen it for a second without pressing anything.
Modifier offUntilCalm();
/// For buttons that take their row away, so that the next one comes up in the same place. People who go on
/// are quicker than some double-click: there, presses that are 0.3 s apart count each.
Modifier pressedRowByRow();

/// What a button style is given to show.
struct ButtonLook {
  View label;
  bool isPressed = false;
  /// The pointer rests on it, and a press would do something.
  bool isHovered = false;
};

/// A struct that draws buttons. Whether the button is enabled, it reads from the environment. With a
/// `static constexpr double cornerRadius`, clicks and the line that shows the focus keep to its corners.
///
///     struct QuietStyle {
///       View body(ViewContext& context, const ButtonLook& look) const {
///         return look.label | opacity(look.isPressed ? 0.7 : 1);
///       }
///       bool operator==(const QuietStyle&) const = default;
///     };
template <class Style>
concept ButtonStyling = requires(const Style& style, ViewContext& context, const ButtonLook& look) {
  { style.body(context, look) } -> std::convertible_to<View>;
} && std::equality_comparable<Style>;

namespace views {
struct AnyButtonStyle {
  AnyValue style;
  View (*body)(const AnyValue& style, ViewContext& context, const ButtonLook& look);
  double cornerRadius = 0;
  bool operator==(const AnyButtonStyle& other) const { return style == other.style; }
};

template <ButtonStyling Style>
AnyButtonStyle anyButtonStyle(Style style) {
  AnyButtonStyle any = {AnyValue::of(std::move(style)),
                        [](const AnyValue& value, ViewContext& context, const ButtonLook& look) {
                          return View(value.as<Style>().body(context, look));
                        }};
  if constexpr (requires { Style::cornerRadius; }) any.cornerRadius = Style::cornerRadius;
  return any;
}
Modifier setButtonStyle(AnyButtonStyle style);
}  // namespace views

/// Draws the buttons in the view.
template <ButtonStyling Style>
Modifier buttonStyle(Style style) {
  return views::setButtonStyle(views::anyButtonStyle(std::move(style)));
}

/// The label alone, with a veil under the pointer, and dimmed while it is pressed or disabled: how buttons
/// look unless another style is set.
struct PlainButtonStyle {
  View body(ViewContext& context, const ButtonLook& look) const;
  bool operator==(const PlainButtonStyle&) const = default;
};

/// Keys that press a button wherever the focus is. "Command" is the Control key here.
class Shortcut {
 public:
  /// Return, as long as nothing else in focus takes it.
  static Shortcut defaultAction() { return {Kind::defaultAction, 0}; }
  /// Escape.
  static Shortcut cancelAction() { return {Kind::cancelAction, 0}; }
  /// Escape, or Alt and the left arrow.
  static Shortcut back() { return {Kind::back, 0}; }
  static Shortcut command(char key) { return {Kind::command, key}; }
  /// Delete, as in the file manager, or Control with either of the deleting keys.
  static Shortcut commandDelete() { return {Kind::commandDelete, 0}; }

  enum class Kind { defaultAction, cancelAction, back, command, commandDelete };
  Kind kind() const { return kind_; }
  char key() const { return key_; }

 private:
  Shortcut(Kind kind, char key) : kind_(kind), key_(key) {}
  Kind kind_;
  char key_;
};

/// Lets the keys press the button in the view, if it is on the screen and enabled.
Modifier shortcut(Shortcut shortcut);
