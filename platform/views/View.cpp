/*
 * Turns descriptions into elements: a screen becomes a component that runs its body, a list
 * becomes a group, and modifiers wrap a view to give it an id or an environment value. Components
 * and groups draw nothing themselves and only hand on their children.
 */
#include "views/View.h"

#include <algorithm>

#include "views/ViewContext.h"
#include "views/tree/Node.h"

namespace views {

namespace {

/// A screen's struct: shows what its body says.
class Component final : public Element {
 public:
  explicit Component(std::shared_ptr<const AnyScreen> screen) : screen_(std::move(screen)) {}

  bool isTransparent() const override { return true; }
  bool isSameKindAs(const Element& other) const override {
    // The cast relies on `other` being a component. Comparing the screens' types keeps one screen
    // from being matched with a different one.
    return screen_->type() == static_cast<const Component&>(other).screen_->type();
  }
  bool showsSameAs(const Element& next) const override {
    const auto* other = dynamic_cast<const Component*>(&next);
    // The types must be compared first, since `ScreenValue::showsSameAs` casts without checking.
    return other && isSameKindAs(next) && screen_->showsSameAs(*other->screen_);
  }
  Difference differenceFrom(const Element&) const override { return Difference::none; }
  std::span<const View> children(Node& node) const override {
    Body& body = node.data<Body>();
    ViewContext context(node);
    // Kept in the node because the returned span points to it; the next call replaces it.
    body.view = screen_->body(context);
    return {&body.view, 1};
  }

 private:
  struct Body {
    View view;
  };
  std::shared_ptr<const AnyScreen> screen_;
};

class Group final : public Element {
 public:
  explicit Group(std::vector<View> views) : views_(std::move(views)) {}

  bool isTransparent() const override { return true; }
  Difference differenceFrom(const Element&) const override { return Difference::none; }
  std::span<const View> children(Node&) const override { return views_; }

 private:
  std::vector<View> views_;
};

class Identified final : public TransparentWrapper {
 public:
  Identified(View content, ViewId id) : TransparentWrapper(std::move(content)), id_(std::move(id)) {}
  const ViewId* id() const override { return &id_; }

 private:
  ViewId id_;
};

class Informed final : public TransparentWrapper {
 public:
  Informed(View content, const void* key, AnyValue value)
      : TransparentWrapper(std::move(content)), key_(key), value_(std::move(value)) {}

  std::shared_ptr<const Values> valuesForChildren(const Node& node) const override {
    return Values::with(node.values(), key_, value_);
  }

 private:
  const void* key_;
  AnyValue value_;
};

}  // namespace

Modifier setEnvironment(const void* key, AnyValue value) {
  return [=](View view) { return make<Informed>(std::move(view), key, value); };
}

}  // namespace views

View::View(std::shared_ptr<const views::AnyScreen> screen)
    : View(views::make<views::Component>(std::move(screen))) {}

View::View(std::vector<View> views) {
  // An empty list, or one of nothings only, stays nothing. Otherwise the nothings are kept in the
  // group, so that a view at index 1 stays there when the one before it vanishes.
  if (!std::ranges::all_of(views, &View::isNothing)) *this = views::make<views::Group>(std::move(views));
}

Modifier operator|(Modifier first, Modifier second) {
  // `view | (a | b)` gives the same as `view | a | b`: `first` ends up inside, `second` around it.
  return [first = std::move(first), second = std::move(second)](View view) {
    return second(first(std::move(view)));
  };
}

Modifier id(ViewId id) {
  return [=](View view) { return views::make<views::Identified>(std::move(view), id); };
}
