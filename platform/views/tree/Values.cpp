#include "views/tree/Values.h"

#include <algorithm>

namespace views {

std::shared_ptr<const Values> Values::with(const std::shared_ptr<const Values>& values, const void* key,
                                           const AnyValue& value) {
  const auto standing = std::ranges::find(values->entries_, key, &Entry::key);
  if (standing != values->entries_.end() && standing->value == value) return values;
  auto changed = std::make_shared<Values>(*values);
  if (standing == values->entries_.end()) {
    changed->entries_.push_back({key, value});
  } else {
    changed->entries_[static_cast<size_t>(standing - values->entries_.begin())].value = value;
  }
  return changed;
}

}  // namespace views
