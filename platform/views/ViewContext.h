#pragma once

#include <memory>
#include <source_location>
#include <type_traits>
#include <typeinfo>

#include "views/Environment.h"
#include "views/State.h"

class Observable;

namespace views {
class Node;
}

/// What a `body` is given: the values handed down to it, its own state, and the models it follows.
class ViewContext {
 public:
  explicit ViewContext(views::Node& node);

  template <class Value>
  const Value& operator[](const EnvironmentKey<Value>& key) const {
    const void* value = environmentValue(&key);
    return value ? *static_cast<const Value*>(value) : key.fallback();
  }

  /// This view's own state, `initial` when it first appears. One state for each type, so make a struct
  /// of all that the view remembers.
  template <class Value>
  State<Value> state(Value initial = {}, std::source_location place = std::source_location::current()) {
    return lazyState<Value>([&] { return std::move(initial); }, place);
  }

  /// As `state`, for a value that is costly or must be made once: `make` runs only at first.
  template <class Value, class Make>
  State<Value> lazyState(Make&& make, std::source_location place = std::source_location::current()) {
    std::shared_ptr<void>& slot = stateSlot(typeid(Value));
    if (!slot) slot = std::make_shared<views::StateCell<Value>>(make(), redraw(), place);
    auto cell = std::static_pointer_cast<views::StateCell<Value>>(slot);
    views::checkStatePlace(cell->askedAt, place);
    return State<Value>(std::move(cell));
  }

  /// Builds this view anew whenever `model` publishes a change.
  void observe(const Observable& model);

  /// Builds this view anew after so many seconds, for what moves or shows the time. Ask again in
  /// each body for as long as it goes on.
  void redrawAfter(double seconds);

 private:
  const void* environmentValue(const void* key) const;
  std::shared_ptr<void>& stateSlot(const std::type_info& type);
  std::function<void()> redraw() const;

  views::Node& node_;
};
