#pragma once

#include <concepts>
#include <memory>
#include <utility>

namespace views {

/// A value without its type that can still be compared with others of the same type.
class AnyValue {
 public:
  template <std::equality_comparable Value>
  static AnyValue of(Value value) {
    return {std::make_shared<const Value>(std::move(value)), [](const void* left, const void* right) {
              return *static_cast<const Value*>(left) == *static_cast<const Value*>(right);
            }};
  }

  const void* get() const { return value_.get(); }
  template <class Value>
  const Value& as() const {
    return *static_cast<const Value*>(value_.get());
  }

  bool operator==(const AnyValue& other) const {
    return value_ == other.value_ || (areEqual_ == other.areEqual_ && areEqual_(get(), other.get()));
  }

 private:
  AnyValue(std::shared_ptr<const void> value, bool (*areEqual)(const void*, const void*))
      : value_(std::move(value)), areEqual_(areEqual) {}

  std::shared_ptr<const void> value_;
  bool (*areEqual_)(const void*, const void*);
};

}  // namespace views
