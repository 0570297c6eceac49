#pragma once

#include <chrono>
#include <functional>

#include "foundation/Path.h"

/// Watches over a search: knows when its time is over, and tells whoever waits for it where it is.
class SearchWatch {
 public:
  /// Called on any thread.
  using PlaceHandler = std::function<void(const Path&)>;

  /// From now on; 0 seconds stand for no limit.
  SearchWatch(double seconds, PlaceHandler onPlace) : onPlace_(std::move(onPlace)) {
    if (seconds > 0)
      end_ =
          Clock::now() + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(seconds));
  }

  /// Cheap enough to be asked for each of a million files.
  bool isTimeOver() const { return end_ != Clock::time_point::max() && Clock::now() >= end_; }
  void isAt(const Path& place) const {
    if (onPlace_) onPlace_(place);
  }

 private:
  using Clock = std::chrono::steady_clock;
  Clock::time_point end_ = Clock::time_point::max();
  PlaceHandler onPlace_;
};
