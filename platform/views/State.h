#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <source_location>
#include <utility>

#include "views/Binding.h"

namespace views {
template <class Value>
struct StateCell {
  Value value;
  std::function<void()> changed;  ///< Empty once the view has gone.
  std::source_location askedAt;
};

/// Throws when two places of one function ask for a state of the same type: they would share it.
void checkStatePlace(const std::source_location& first, const std::source_location& now);
}  // namespace views

/// State that belongs to a view's place on the screen. Copies share it, so actions and tasks may
/// keep one; after the view has gone, setting it changes nothing that is shown.
///
///     struct Fold {
///       struct Local { bool isOpen = false; };
///       View body(ViewContext& context) const {
///         auto local = context.state<Local>();
///         return vstack({}, button(title, [=] { local.set(&Local::isOpen, !local->isOpen); }),
///                       when(local->isOpen, [&] { return content; }));
///       }
///     };
template <class Value>
class State {
 public:
  explicit State(std::shared_ptr<views::StateCell<Value>> cell) : cell_(std::move(cell)) {}

  const Value& operator*() const { return cell_->value; }
  const Value* operator->() const { return &cell_->value; }

  void set(Value value) const { store(cell_->value, std::move(value)); }

  template <class Owner, class Member>
  void set(Member Owner::* member, std::type_identity_t<Member> value) const {
    store(cell_->value.*member, std::move(value));
  }

  Binding<Value> binding() const {
    return {[state = *this] { return *state; },
            [state = *this](Value value) { state.set(std::move(value)); }};
  }

  template <class Owner, class Member>
  Binding<Member> binding(Member Owner::* member) const {
    return {[state = *this, member] { return (*state).*member; },
            [state = *this, member](Member value) { state.set(member, std::move(value)); }};
  }

 private:
  template <class Part>
  void store(Part& part, Part value) const {
    if constexpr (std::equality_comparable<Part>) {
      if (part == value) return;
    }
    part = std::move(value);
    if (cell_->changed) cell_->changed();
  }

  std::shared_ptr<views::StateCell<Value>> cell_;
};
