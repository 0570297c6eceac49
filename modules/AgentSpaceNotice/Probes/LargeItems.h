#pragma once

#include <algorithm>
#include <string>
#include <tuple>
#include <vector>

#include "AgentSpaceNotice/Probes/FolderMeasurement.h"

/// Collects what is worth naming to an agent among the things that a finder measures.
///
/// `Item` is one of the finders' records; `path` is its member for the path.
template <class Item, std::string Item::* path>
class LargeItems {
 public:
  explicit LargeItems(std::int64_t minimumBytes) : minimumBytes_(minimumBytes) {}

  void add(std::string name, const FolderMeasurement& measured) {
    if (measured.crossesVolume) return;
    if (measured.bytes < std::max<std::int64_t>(minimumBytes_, 1)) {
      // The rest of it might have made it large enough.
      if (!measured.isComplete) mayMissSome_ = true;
      return;
    }
    Item& item = items_.emplace_back();
    item.*path = std::move(name);
    item.bytes = measured.bytes;
    item.isLowerBound = !measured.isComplete;
    if (measured.isComplete) item.lastWritten = measured.newestModification;
  }

  /// The time is over, and not everything was measured.
  void stopEarly() { mayMissSome_ = true; }
  bool isComplete() const { return !mayMissSome_; }

  /// The largest ones, in order.
  std::vector<Item> largest(std::int64_t limit) && {
    std::ranges::sort(items_, [](const Item& left, const Item& right) {
      return std::tie(right.bytes, left.*path) < std::tie(left.bytes, right.*path);
    });
    if (items_.size() > static_cast<size_t>(limit)) items_.resize(static_cast<size_t>(limit));
    return std::move(items_);
  }

 private:
  std::int64_t minimumBytes_;
  std::vector<Item> items_;
  bool mayMissSome_ = false;
};
