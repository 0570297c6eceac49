#pragma once

#include "foundation/Clock.h"

/// Stops time while it lives, for `Clock`, `Date::now` and every sleep:
///
///     TestClock clock;
///     model.startPolling();
///     clock.pass(180);  // Three ticks of a loop that sleeps 60 seconds.
///
/// Threads know nothing of it: wait for detached work with `MainQueue::runUntil`.
class TestClock {
 public:
  explicit TestClock(Date date = {800'000'000});
  ~TestClock();
  TestClock(const TestClock&) = delete;
  TestClock& operator=(const TestClock&) = delete;

  /// Lets time go by. Whoever's sleep ends on the way wakes at its time, and the main queue runs
  /// until nothing is left before time goes on.
  void pass(double seconds);

  /// Somebody sets the date; `Clock::uptime` and sleeps don't care.
  void setDate(Date date);
};
