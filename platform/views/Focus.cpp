/*
 * Draws the focus ring and ties views to the keyboard focus held by the tree's Interaction.
 * FocusBound works both ways: reports about the focus are written to its binding, and each
 * painting compares the binding with the value last seen, to move the focus when it was changed
 * from outside. TabStop turns arrow keys into focus moves within its view, while FocusMark paints
 * its content only beneath the focused control. The remaining modifiers just set environment
 * values.
 */
#include "views/Focus.h"

#include <Qt>
#include <algorithm>
#include <cmath>

#include "views/tree/FocusRing.h"
#include "views/tree/Painting.h"
#include "views/tree/TextStyle.h"
#include "views/tree/ViewTree.h"

namespace views {

// The path is the middle of the stroke, so moving it out by `distance` plus half the width leaves
// a gap of exactly `distance` between control and ring. The corner radius grows by `distance` to
// run along with the control's own corners, but never falls below `leastRadius`.
void FocusRing::paint(const Node& node, Painting& painting, double cornerRadius) {
  constexpr double leastRadius = 6;
  if (!node.value(showsFocusRingKey) || !node.tree().interaction().showsFocus()) return;
  QPainter& painter = painting.painter();
  // Where there is no room around the control, the line stays inside.
  const Rect line =
      onPixels(painter, node.bounds()).insetBy(-distance - width / 2).intersected(node.clip().insetBy(width));
  painter.setRenderHint(QPainter::Antialiasing);
  painter.strokePath(toQt(Outline().addRoundedRect(line, std::max(cornerRadius + distance, leastRadius))),
                     QPen(toQt(foregroundOf(*node.values()).withOpacity(0.7)), width));
  // The painter belongs to the Painting, so the hint would otherwise carry over to what is painted
  // next.
  painter.setRenderHint(QPainter::Antialiasing, false);
}

namespace {

class FocusBound final : public TransparentWrapper {
 public:
  FocusBound(View content, Binding<bool> isFocused)
      : TransparentWrapper(std::move(content)), isFocused_(std::move(isFocused)) {}

  void focus(Node& node, bool isInside) const override {
    node.data<Known>().isInside = isInside;
    tell(node);
  }
  // What `tell` writes depends on whether the focus is shown as well as on where it is, so it is
  // worked out again from the stored `isInside`.
  void focusIsSeen(Node& node) const override { tell(node); }

  /// A wish is a value that changed without the focus having moved.
  bool followsLife() const override { return true; }
  // Known starts with `wish` false, so a binding that is already true counts as a change here and
  // moves the focus at once.
  void appeared(Node& node) const override { painted(node); }
  void painted(Node& node) const override {
    Known& known = node.data<Known>();
    const bool wish = isFocused_.get();
    // The exchange stores the new wish before anything moves, so one change is acted on once.
    // Nothing is done when the focus is already where the wish wants it.
    if (std::exchange(known.wish, wish) == wish || wish == known.isInside) return;
    Interaction& interaction = node.tree().interaction();
    if (Node* control = wish ? Interaction::firstFocusable(node) : nullptr) {
      interaction.goTo(*control);
    } else {
      interaction.focus(nullptr);
    }
  }

 private:
  struct Known {
    bool isInside = false;
    bool wish = false;
  };
  // `known.wish` must be stored before the binding is set: the next `painted` then finds no change
  // and doesn't take this report for a wish. A button focused while the focus isn't shown has
  // `isInside` true but `wish` false, and keeps the focus although its binding says false.
  void tell(Node& node) const {
    const Interaction& interaction = node.tree().interaction();
    const Node* focused = interaction.focused();
    const bool isSeen = interaction.showsFocus() || (focused && focused->element().takesText());
    Known& known = node.data<Known>();
    known.wish = known.isInside && isSeen;
    isFocused_.set(known.wish);
  }

  Binding<bool> isFocused_;
};

class FocusMark final : public TransparentWrapper {
 public:
  using TransparentWrapper::TransparentWrapper;

  /// The control is painted anew when it gets or loses the focus, and this with it.
  void paint(Node& node, Painting& painting) const override {
    const Interaction& interaction = node.tree().interaction();
    if (!interaction.showsFocus()) return;
    // The search starts at the parent and goes up to the root, so the control may be any number of
    // levels above the mark.
    for (const Node* outer = node.parent(); outer; outer = outer->parent())
      if (outer == interaction.focused()) return painting.paintChildren(node);
  }
};

class TabStop final : public TransparentWrapper {
 public:
  using TransparentWrapper::TransparentWrapper;
  bool isOneTabStop() const override { return true; }
  bool key(Node& node, const KeyEvent& event) const override {
    // Keypad keys carry KeypadModifier in Qt, and arrow keys can too, so it is let through; with
    // any other modifier the key is left unhandled.
    if (event.modifiers & ~Qt::KeypadModifier) return false;
    Interaction& interaction = node.tree().interaction();
    const std::vector<Node*> controls = Interaction::focusOrderIn(node);
    const auto present = std::ranges::find(controls, interaction.focused());
    if (present == controls.end()) return false;
    Node* next = nullptr;
    if (event.key == Qt::Key_Left && present != controls.begin()) next = present[-1];
    if (event.key == Qt::Key_Right && present + 1 != controls.end()) next = present[1];
    if (event.key == Qt::Key_Up) next = nearest(**present, controls, -1);
    if (event.key == Qt::Key_Down) next = nearest(**present, controls, 1);
    if (next) interaction.goTo(*next);
    // True only when the focus moved. Left on the first control, for example, finds no `next` and
    // leaves the key unhandled.
    return next;
  }

 private:
  /// Below the present one, or above it.
  static Node* nearest(const Node& present, const std::vector<Node*>& controls, int direction) {
    const Point from = present.bounds().center();
    Node* best = nullptr;
    double least = unlimited;
    for (Node* control : controls) {
      const Point to = control->bounds().center();
      const double distance = std::hypot(to.x - from.x, to.y - from.y);
      // Multiplying by `direction` makes distances upwards positive for -1. With a present control
      // 20 high and centred at y 50, going down needs a centre at 60 or lower, which leaves out
      // its own row. Of equally near controls the first in focus order wins.
      if ((to.y - from.y) * direction < present.bounds().height / 2 || distance >= least) continue;
      best = control;
      least = distance;
    }
    return best;
  }
};

}  // namespace

}  // namespace views

Modifier focused(Binding<bool> isFocused) {
  return [=](View view) { return views::make<views::FocusBound>(std::move(view), isFocused); };
}

Modifier withoutFocusRing() {
  return environment(views::showsFocusRingKey, false);
}
Modifier seenInFocus() {
  return [](View view) { return views::make<views::FocusMark>(std::move(view)); };
}
Modifier oneTabStop() {
  return [](View view) { return views::make<views::TabStop>(std::move(view)); };
}
Modifier inheritsFocus(bool isHeir) {
  return environment(views::inheritsFocusKey, isHeir);
}
Modifier notFocusable() {
  return environment(views::isFocusableKey, false);
}
