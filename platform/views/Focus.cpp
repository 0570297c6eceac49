#include "views/Focus.h"

#include <algorithm>

#include "views/tree/FocusRing.h"
#include "views/tree/Painting.h"
#include "views/tree/TextStyle.h"
#include "views/tree/ViewTree.h"

namespace views {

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
  painter.setRenderHint(QPainter::Antialiasing, false);
}

namespace {

class FocusBound final : public TransparentWrapper {
 public:
  FocusBound(View content, Binding<bool> isFocused)
      : TransparentWrapper(std::move(content)), isFocused_(std::move(isFocused)) {}

  void focus(Node& node, bool isInside) const override {
    node.data<Known>().isInside = isInside;
    node.data<Known>().wish = isInside;
    isFocused_.set(isInside);
  }

  /// A wish is a value that changed without the focus having moved.
  bool followsLife() const override { return true; }
  void appeared(Node& node) const override { painted(node); }
  void painted(Node& node) const override {
    Known& known = node.data<Known>();
    const bool wish = isFocused_.get();
    if (std::exchange(known.wish, wish) == wish || wish == known.isInside) return;
    node.tree().interaction().focus(wish ? Interaction::firstFocusable(node) : nullptr);
  }

 private:
  struct Known {
    bool isInside = false;
    bool wish = false;
  };
  Binding<bool> isFocused_;
};

}  // namespace

}  // namespace views

Modifier focused(Binding<bool> isFocused) {
  return [=](View view) { return views::make<views::FocusBound>(std::move(view), isFocused); };
}

Modifier withoutFocusRing() {
  return environment(views::showsFocusRingKey, false);
}
Modifier notFocusable() {
  return environment(views::isFocusableKey, false);
}
