#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <utility>

#include "views/AnyValue.h"
#include "views/View.h"

class Observable;
class Task;

// Handlers run after the change that calls them has been painted, in the order of the modifiers.
// They come once for each time the view comes on the screen or leaves it, never for a redraw.

Modifier onAppear(std::function<void()> action);
Modifier onDisappear(std::function<void()> action);

namespace views {
Modifier onChangeOf(AnyValue value, std::function<void(const AnyValue& before, const AnyValue& now)> action);
Modifier taskFor(AnyValue key, std::function<Task()> start);
}  // namespace views

/// Calls `action` with the value as last painted and as painted now, when they differ. The value
/// that the view appears with is no change.
///
///     onChange(size, [=](double before, double now) { … })
template <std::equality_comparable Value, std::invocable<const Value&, const Value&> Action>
Modifier onChange(Value value, Action action) {
  return views::onChangeOf(
      views::AnyValue::of(std::move(value)),
      [action = std::move(action)](const views::AnyValue& before, const views::AnyValue& now) {
        action(before.as<Value>(), now.as<Value>());
      });
}

/// Calls `action` after each change of `source` while the view is on the screen, such as each time the
/// user comes back to the program. `source` must outlive the view.
Modifier onEvent(const Observable& source, std::function<void()> action);

/// Starts a task each time the view comes on the screen and cancels it when the view leaves.
Modifier task(std::function<Task()> start);
/// As `task`; another `key` cancels the task and starts it anew.
template <std::equality_comparable Key>
Modifier task(Key key, std::function<Task()> start) {
  return views::taskFor(views::AnyValue::of(std::move(key)), std::move(start));
}

/// Tells when the pointer enters and leaves the view, its empty parts included.
Modifier onHover(std::function<void(bool isInside)> action);

/// A short plain text that shows while the pointer rests on the view; none if it's empty.
Modifier tooltip(std::string text);

/// Keeps clicks from what lies behind the view.
Modifier blocksClicks();
/// Lets clicks through to what lies behind the view.
Modifier ignoresClicks();
