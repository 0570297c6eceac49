#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

/// Keeps the best of many items without holding them all.
///
///     ResultLimitHeap<File, IsLarger> largest(250);
///     for (File& file : files) largest.offer(std::move(file));
///     show(std::move(largest).bestFirst());
///
/// `RanksBefore` is a strict order. An item that ranks equal to the lowest one kept is dropped.
template <class Item, class RanksBefore>
class ResultLimitHeap {
 public:
  explicit ResultLimitHeap(std::int64_t capacity)
      : capacity_(capacity > 0 ? static_cast<size_t>(capacity) : 0) {}

  void offer(Item item) {
    if (items_.size() < capacity_) {
      items_.push_back(std::move(item));
      siftUp(items_.size() - 1);
      return;
    }
    isTrimmed_ = true;
    if (items_.empty() || !ranksBefore_(item, items_.front())) return;
    items_.front() = std::move(item);
    siftDown(0);
  }

  /// Whether more items were offered than there was room for.
  bool isTrimmed() const { return isTrimmed_; }

  std::vector<Item> bestFirst() && {
    std::ranges::stable_sort(items_, ranksBefore_);
    return std::move(items_);
  }

 private:
  // No parent ranks before its children, so the lowest item is the first. Of equal ones the steps below
  // decide which is dropped.

  void siftUp(size_t at) {
    for (size_t parent; at > 0 && ranksBefore_(items_[parent = (at - 1) / 2], items_[at]); at = parent)
      std::swap(items_[at], items_[parent]);
  }

  void siftDown(size_t at) {
    for (;;) {
      size_t lowest = at;
      for (const size_t child : {2 * at + 1, 2 * at + 2})
        if (child < items_.size() && ranksBefore_(items_[lowest], items_[child])) lowest = child;
      if (lowest == at) return;
      std::swap(items_[at], items_[lowest]);
      at = lowest;
    }
  }

  size_t capacity_;
  std::vector<Item> items_;
  bool isTrimmed_ = false;
  [[no_unique_address]] RanksBefore ranksBefore_;
};
