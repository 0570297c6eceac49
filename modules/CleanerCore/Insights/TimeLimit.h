#pragma once

#include <chrono>

/// Tells when the time for something is over. Cheap enough to be asked for each of a million files.
class TimeLimit {
 public:
  /// From now on; 0 seconds stand for no limit.
  explicit TimeLimit(double seconds) {
    if (seconds > 0)
      end_ =
          Clock::now() + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(seconds));
  }

  bool isOver() const { return end_ != Clock::time_point::max() && Clock::now() >= end_; }

 private:
  using Clock = std::chrono::steady_clock;
  Clock::time_point end_ = Clock::time_point::max();
};
