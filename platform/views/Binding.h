#pragma once

#include <functional>
#include <utility>

/// A value that someone else owns: the view shows it and may ask for another one. What it shows
/// next is what `get` says then, so an owner that refuses a change shows its old value again.
template <class Value>
class Binding {
 public:
  Binding(std::function<Value()> get, std::function<void(Value)> set)
      : get_(std::move(get)), set_(std::move(set)) {}

  Value get() const { return get_(); }
  void set(Value value) const { set_(std::move(value)); }

 private:
  std::function<Value()> get_;
  std::function<void(Value)> set_;
};
