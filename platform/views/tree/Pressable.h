#pragma once

#include "views/Button.h"
#include "views/tree/Element.h"
#include "views/tree/Semantics.h"

namespace views {

/// What all buttons have in common: their style, and being pressed by pointer, key or reader.
class Pressable : public Wrapper {
 public:
  using Wrapper::Wrapper;

  std::span<const View> children(Node& node) const override;
  bool isThere(Node&) const override { return true; }
  Difference differenceFrom(const Element&) const override { return Difference::none; }

  bool paints() const override { return true; }
  Rect paintedArea(const Node& node, const Rect& bounds, const Rect& children) const override;
  void paint(Node& node, Painting& painting) const override;

  bool takesPointer(const Node& node, Point position) const override;
  void pointer(Node& node, const PointerEvent& event) const override;
  void touched(Node& node, bool isHeld) const override;
  bool wantsHover() const override { return true; }
  void hover(Node& node, bool isInside) const override;
  bool takesFocus(const Node& node) const override;
  void focus(Node& node, bool isInside) const override;
  bool key(Node& node, const KeyEvent& event) const override;
  bool press(Node& node) const override;
  void describe(Node& node, std::vector<Semantics>& elements) const override;

 private:
  virtual void act(Node& node) const = 0;
  virtual Role role() const { return Role::button; }

  struct Now {
    View body;
    bool isPressed = false;
    bool isHovered = false;
    bool isFocused = false;
  };
};

}  // namespace views
