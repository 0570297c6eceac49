#pragma once

#include <compare>
#include <cstdint>
#include <functional>

#include "foundation/Date.h"

/// The passing of time. It counts while the computer sleeps and cares for nobody who sets the date;
/// what the calendar says is `Date::now()`.
///
/// Tests take both into their own hands with `testsupport/TestClock.h`.
class Clock {
 public:
  /// Nanoseconds since the system started. Never goes back.
  static std::uint64_t uptime();

  /// A call that waits for its time.
  struct Alarm {
    std::uint64_t uptime = 0;
    std::uint64_t number = 0;
    auto operator<=>(const Alarm&) const = default;
  };

  /// Calls `block` once, `seconds` from now, on a thread that others wait for, too: it should do no
  /// more than post or set something. To wait in a task, use `Task::sleep`.
  static Alarm callAfter(double seconds, std::move_only_function<void()> block);
  /// The block isn't called any more, unless it is running just now.
  static void cancel(const Alarm& alarm);

 private:
  friend class TestClock;
  /// Stops both clocks at these readings, until `release`.
  static void hold(std::uint64_t uptime, Date date);
  static void release();
  /// Calls the next block that falls due by `uptime`, at its time. False when there is none.
  static bool callNext(std::uint64_t uptime);
};
