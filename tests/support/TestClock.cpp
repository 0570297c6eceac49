#include "testsupport/TestClock.h"

#include "foundation/MainQueue.h"

TestClock::TestClock(Date date) {
  Clock::hold(Clock::uptime(), date);
}

TestClock::~TestClock() {
  Clock::release();
}

void TestClock::pass(double seconds) {
  MainQueue::run();
  const std::uint64_t end = Clock::uptime() + static_cast<std::uint64_t>(seconds * 1e9);
  const Date date = Date::now() + seconds;
  while (Clock::callNext(end)) MainQueue::run();
  Clock::hold(end, date);
}

void TestClock::setDate(Date date) {
  Clock::hold(Clock::uptime(), date);
}
