#pragma once

#include <map>

#include "CleanerCore/Insights/FileInsight.h"

/// Adds up what deleting files frees. One that has several names frees its bytes with the last of them.
class FreedBytes {
 public:
  void add(const FileInsight& file);
  std::int64_t total() const { return total_; }

  static std::int64_t of(const std::vector<const FileInsight*>& files) {
    FreedBytes freed;
    for (const FileInsight* file : files) freed.add(*file);
    return freed.total();
  }

 private:
  std::int64_t total_ = 0;
  /// How many names of a file were added, by its volume and number.
  std::map<std::pair<std::uint64_t, std::uint64_t>, std::int64_t> names_;
};
