#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "foundation/Path.h"
#include "foundation/Uuid.h"

class View;
class ViewContext;
struct Color;

/// What a screen is made of: any struct whose fields are its inputs and whose `body` says what it
/// shows.
///
///     struct Greeting {
///       std::string name;
///       View body(ViewContext& context) const { return ::text("Hello " + name); }
///     };
template <class Value>
concept Screen = requires(const Value& value, ViewContext& context) {
  { value.body(context) } -> std::convertible_to<View>;
};

namespace views {
class Element;

/// A screen's value without its type.
class AnyScreen {
 public:
  virtual ~AnyScreen() = default;
  virtual View body(ViewContext& context) const = 0;
  virtual const std::type_info& type() const = 0;
  /// True when the view says that it can be compared and shows the same as `other`, of its type.
  virtual bool showsSameAs(const AnyScreen& other) const = 0;
};
}  // namespace views

/// A light value that describes what to show. It is made anew at every change and matched with what
/// stands on the screen, by its place and its id; state, focus and scroll positions stay there.
///
/// A view may be nothing, which takes no room and no gap in a stack, or several views one after the
/// other, which a stack takes as if they had been written out.
class View {
 public:
  /// Nothing.
  View() = default;

  template <Screen Value>
  View(Value value);

  template <std::convertible_to<View> Value>
  View(std::optional<Value> view) {
    if (view) *this = View(*std::move(view));
  }

  /// Several views, known by their position.
  View(std::vector<View> views);

  /// Fills the room it is offered.
  View(Color color);

  explicit View(std::shared_ptr<const views::Element> element) : element_(std::move(element)) {}

  bool isNothing() const { return !element_; }
  const std::shared_ptr<const views::Element>& element() const { return element_; }

 private:
  explicit View(std::shared_ptr<const views::AnyScreen> screen);

  std::shared_ptr<const views::Element> element_;
};

/// A function from a view to a view, applied with `|` in reading order:
///
///     text(title) | foreground(palette.ink) | padding(12)
///
/// Modifiers join into one with `|` as well, and any lambda that takes and returns a view is one.
class Modifier {
 public:
  template <class Function>
    requires(!std::same_as<std::remove_cvref_t<Function>, Modifier>
             && std::is_invocable_r_v<View, const std::remove_cvref_t<Function>&, View>)
  Modifier(Function function) : apply_(std::move(function)) {}

  View operator()(View view) const { return apply_(std::move(view)); }

 private:
  std::function<View(View)> apply_;
};

inline View operator|(View view, const Modifier& modifier) {
  return modifier(std::move(view));
}
Modifier operator|(Modifier first, Modifier second);

/// What tells a view from its neighbours when their order changes.
class ViewId {
 public:
  ViewId(std::string text) : text_(std::move(text)) {}
  ViewId(const char* text) : text_(text) {}
  ViewId(const Uuid& id) : text_(id.text()) {}
  ViewId(const Path& path) : text_(path.bytes()) {}
  template <class Number>
    requires(std::integral<Number> || std::is_enum_v<Number>)
  ViewId(Number number) : text_(std::to_string(static_cast<long long>(number))) {}

  const std::string& text() const { return text_; }
  bool operator==(const ViewId&) const = default;

 private:
  std::string text_;
};

/// Gives the view an identity of its own: with another id it starts afresh, with new state.
Modifier id(ViewId id);

namespace views {
/// The child of a view, with one clear error for what can't be one.
template <class Child>
View viewOf(Child&& child) {
  constexpr bool isView = std::constructible_from<View, Child>;
  static_assert(isView,
                "This is no view. Words stand in text(...), and a screen's body(ViewContext&) is const.");
  if constexpr (isView)
    return View(std::forward<Child>(child));
  else
    return {};
}
}  // namespace views

/// Several views one after the other.
template <class... Views>
View group(Views&&... children) {
  return View(std::vector<View>{views::viewOf(std::forward<Views>(children))...});
}

/// Shows `make()` while `condition` holds.
template <std::invocable Make>
View when(bool condition, Make&& make) {
  return condition ? views::viewOf(make()) : View();
}

/// Shows `make(*value)` when there is a value.
template <class Value, class Make>
  requires std::is_invocable_v<Make, const Value&>
View when(const std::optional<Value>& value, Make&& make) {
  return value ? views::viewOf(make(*value)) : View();
}

/// One view for each item. `idOf` names an item (a member or a function), so that its view keeps
/// its state when the order changes.
template <class Items, class IdOf, class Make>
View forEach(const Items& items, IdOf idOf, Make&& make) {
  std::vector<View> made;
  made.reserve(std::size(items));
  for (const auto& item : items)
    made.push_back(views::viewOf(make(item)) | id(ViewId(std::invoke(idOf, item))));
  return View(std::move(made));
}

/// One view for each item, known by its position.
template <class Items, class Make>
View forEach(const Items& items, Make&& make) {
  std::vector<View> made;
  made.reserve(std::size(items));
  for (const auto& item : items) made.push_back(views::viewOf(make(item)));
  return View(std::move(made));
}

/// For items that are worked out one by one. Both functions are asked for any index below `count` until the
/// page is built anew, so never let them read a model's own list, which may have become shorter.
View forEachInView(size_t count, std::function<ViewId(size_t)> idAt, std::function<View(size_t)> viewAt);

/// For long lists in a `lazyVstack`: `make` runs only for items that come into view. The functions are
/// kept, so capture by value, and models by pointer; never `[&]`.
template <class Item, class IdOf, class Make>
View forEachInView(std::shared_ptr<const std::vector<Item>> items, IdOf idOf, Make make) {
  return forEachInView(
      items->size(), [items, idOf](size_t index) { return ViewId(std::invoke(idOf, (*items)[index])); },
      [items, make](size_t index) { return views::viewOf(make((*items)[index])); });
}

/// The same with a copy of the items.
template <class Item, class IdOf, class Make>
View forEachInView(std::vector<Item> items, IdOf idOf, Make make) {
  return forEachInView(std::make_shared<const std::vector<Item>>(std::move(items)), idOf, make);
}

namespace views {

template <class Value>
class ScreenValue final : public AnyScreen {
 public:
  explicit ScreenValue(Value value) : value_(std::move(value)) {}

  View body(ViewContext& context) const override { return value_.body(context); }
  const std::type_info& type() const override { return typeid(Value); }
  bool showsSameAs(const AnyScreen& other) const override {
    if constexpr (requires { value_.showsSameAs(value_); }) {
      return value_.showsSameAs(static_cast<const ScreenValue&>(other).value_);
    } else {
      return false;
    }
  }

 private:
  Value value_;
};

}  // namespace views

template <Screen Value>
View::View(Value value)
    : View(std::shared_ptr<const views::AnyScreen>(
          std::make_shared<views::ScreenValue<Value>>(std::move(value)))) {}
