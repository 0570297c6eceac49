#pragma once

#include <functional>

#include "CleanerCore/Trash/TrashContents.h"
#include "foundation/Task.h"

/// Measures what lies in the home folder's Trash. It changes nothing and follows no links.
///
///     const auto reading = TrashContentsMeasurer().measure();
///     if (reading) show(reading->items.size(), reading->totalBytes());
///
/// All of it waits for the disk, so it belongs off the main thread.
class TrashContentsMeasurer {
 public:
  static constexpr std::int64_t defaultVisitLimit = 200'000;

  /// After `maximumVisitedEntries` files and folders it looks into no further folder.
  explicit TrashContentsMeasurer(std::int64_t maximumVisitedEntries = defaultVisitLimit,
                                 std::function<bool()> isCancelled = Task::isCancelled)
      : maximumVisitedEntries_(maximumVisitedEntries), isCancelled_(std::move(isCancelled)) {}

  /// Nothing when the Trash can't be read, and when it was cancelled. One that doesn't exist yet is empty.
  ///
  /// Files with several names count once, for the first item that holds them.
  TrashContentsReading measure() const;

 private:
  std::int64_t maximumVisitedEntries_;
  std::function<bool()> isCancelled_;
};
