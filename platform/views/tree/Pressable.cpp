#include "views/tree/Pressable.h"

#include <Qt>
#include <algorithm>
#include <cmath>

#include "views/Effects.h"
#include "views/Layout.h"
#include "views/Shape.h"
#include "views/Text.h"
#include "views/tree/FocusRing.h"
#include "views/tree/Painting.h"
#include "views/tree/PanelColors.h"
#include "views/tree/ViewTree.h"

namespace views {

namespace {

const EnvironmentKey<AnyButtonStyle> buttonStyleKey{views::anyButtonStyle(PlainButtonStyle{})};

}  // namespace

std::span<const View> Pressable::children(Node& node) const {
  Now& now = node.data<Now>();
  ViewContext context(node);
  const AnyButtonStyle& style = node.value(buttonStyleKey);
  const bool wouldDoSomething = isEnabled(node) && node.value(takesPressesKey).value_or(true);
  now.body = style.body(style.style, context, {content_, now.isPressed, now.isHovered && wouldDoSomething});
  return {&now.body, 1};
}

Rect Pressable::paintedArea(const Node&, const Rect& bounds, const Rect& children) const {
  return FocusRing::area(bounds).united(children);
}

void Pressable::paint(Node& node, Painting& painting) const {
  painting.paintChildren(node);
  if (node.data<Now>().isFocused) FocusRing::paint(node, painting, node.value(buttonStyleKey).cornerRadius);
}

bool Pressable::takesPointer(const Node& node, Point position) const {
  const Rect& bounds = node.bounds();
  const double radius =
      std::min({node.value(buttonStyleKey).cornerRadius, bounds.width / 2, bounds.height / 2});
  const Rect inner = bounds.insetBy(radius);
  const Point nearest = {std::clamp(position.x, inner.x, inner.right()),
                         std::clamp(position.y, inner.y, inner.bottom())};
  return std::hypot(position.x - nearest.x, position.y - nearest.y) <= radius;
}

void Pressable::pointer(Node& node, const PointerEvent& event) const {
  if (!isEnabled(node)) return;
  if (event.kind == PointerEvent::Kind::down && takesFocus(node)) node.tree().interaction().focus(&node);
  Now& now = node.data<Now>();
  const bool isPressed = event.isInside && event.kind != PointerEvent::Kind::up;
  const bool wasPressed = std::exchange(now.isPressed, isPressed);
  if (isPressed != wasPressed) node.rebuildLater();
  if (event.kind == PointerEvent::Kind::up && event.isInside && wasPressed) press(node);
}

void Pressable::touched(Node& node, bool isHeld) const {
  node.data<Now>().isPressed = isHeld && isEnabled(node);
  node.rebuildLater();
}

void Pressable::hover(Node& node, bool isInside) const {
  node.data<Now>().isHovered = isInside;
  node.rebuildLater();
}

bool Pressable::takesFocus(const Node& node) const {
  return node.value(isFocusableKey);
}

void Pressable::focus(Node& node, bool isInside) const {
  node.data<Now>().isFocused = isInside;
  node.lookChanged();
}

bool Pressable::key(Node& node, const KeyEvent& event) const {
  const bool presses =
      event.key == Qt::Key_Space || event.key == Qt::Key_Return || event.key == Qt::Key_Enter;
  if (!presses || (event.modifiers & ~Qt::KeypadModifier)) return false;
  // Nor does it press another one while this one can't be pressed.
  if (!event.isRepeat) press(node);
  return true;
}

bool Pressable::press(Node& node) const {
  if (!isEnabled(node)) return false;
  act(node);
  return true;
}

void Pressable::describe(Node& node, std::vector<Semantics>& elements) const {
  Semantics button = {
      .node = &node, .role = role(), .label = joinedLabels(elements), .bounds = node.bounds()};
  takeStates(button, elements);
  button.isEnabled = isEnabled(node);
  button.isFocused = node.data<Now>().isFocused;
  button.takesFocus = button.isEnabled && takesFocus(node);
  button.press = [&node] { node.element().press(node); };
  elements = {std::move(button)};
}

Modifier setButtonStyle(AnyButtonStyle style) {
  return environment(buttonStyleKey, std::move(style));
}

}  // namespace views

View PlainButtonStyle::body(ViewContext& context, const ButtonLook& look) const {
  const PanelStyle colors =
      views::panelColors(context[views::panelStyleKey], context[Environment::colorScheme]);
  const View veil = when(
      look.isHovered, [&] { return roundedRectangle(6).filled(colors.text.withOpacity(0.1)) | padding(-3); });
  return look.label | recolored(colors.secondaryText, look.isHovered ? colors.text : colors.secondaryText)
         | overlay(veil)
         | opacity(!context[Environment::isEnabled] ? 0.4
                   : look.isPressed                 ? 0.7
                                                    : 1);
}
