#pragma once

#include <memory>
#include <vector>

#include "views/Environment.h"

namespace views {

/// The values handed down to a view. Shared by all views that see the same ones.
class Values {
 public:
  const void* find(const void* key) const {
    for (const Entry& entry : entries_) {
      if (entry.key == key) return entry.value.get();
    }
    return nullptr;
  }

  template <class Value>
  const Value& get(const EnvironmentKey<Value>& key) const {
    const void* value = find(&key);
    return value ? *static_cast<const Value*>(value) : key.fallback();
  }

  /// These values with one set; `values` itself when it is so already.
  static std::shared_ptr<const Values> with(const std::shared_ptr<const Values>& values, const void* key,
                                            const AnyValue& value);

  bool operator==(const Values&) const = default;

 private:
  struct Entry {
    const void* key;
    AnyValue value;
    bool operator==(const Entry&) const = default;
  };
  std::vector<Entry> entries_;
};

}  // namespace views
