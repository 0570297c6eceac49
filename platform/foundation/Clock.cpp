#include "foundation/Clock.h"

#include <algorithm>
#include <cerrno>
#include <cmath>
#include <map>
#include <mutex>
#include <optional>
#include <pthread.h>
#include <sys/timerfd.h>
#include <system_error>
#include <thread>
#include <unistd.h>

namespace {

constexpr std::uint64_t second = 1'000'000'000;

timespec read(clockid_t clock) {
  timespec time = {};
  clock_gettime(clock, &time);
  return time;
}

std::uint64_t systemUptime() {
  const timespec time = read(CLOCK_BOOTTIME);
  return static_cast<std::uint64_t>(time.tv_sec) * second + static_cast<std::uint64_t>(time.tv_nsec);
}

std::uint64_t nanoseconds(double seconds) {
  constexpr double centuries = 1e10;
  if (!(seconds > 0)) return 0;
  return static_cast<std::uint64_t>(std::ceil(std::min(seconds, centuries) * second));
}

struct Held {
  std::uint64_t uptime;
  Date date;
};

struct Alarms {
  std::mutex mutex;
  std::map<Clock::Alarm, std::move_only_function<void()>> waiting;
  std::uint64_t lastNumber = 0;
  std::optional<Held> held;
  int timer = -1;
  pid_t owner = 0;

  std::uint64_t uptime() const { return held ? held->uptime : systemUptime(); }

  /// Sets the timer to the next alarm, or off. Starts the thread that reads it at first need.
  void setTimer() {
    // After a fork both processes would share the timer, and only the old one has the thread.
    if (owner != getpid()) {
      timer = timerfd_create(CLOCK_BOOTTIME, TFD_CLOEXEC);
      if (timer < 0) throw std::system_error(errno, std::generic_category(), "timerfd_create");
      owner = getpid();
      std::thread([this] { ring(); }).detach();
    }
    itimerspec next = {};
    if (!held && !waiting.empty()) {
      const std::uint64_t due = waiting.begin()->first.uptime;
      next.it_value = {static_cast<time_t>(due / second), static_cast<long>(due % second)};
    }
    timerfd_settime(timer, TFD_TIMER_ABSTIME, &next, nullptr);
  }

  [[noreturn]] void ring() {
    while (true) {
      std::uint64_t expirations = 0;
      [[maybe_unused]] const auto size = ::read(timer, &expirations, sizeof expirations);
      std::unique_lock lock(mutex);
      while (!held && callNext(lock, systemUptime())) {
      }
      setTimer();
    }
  }

  bool callNext(std::unique_lock<std::mutex>& lock, std::uint64_t limit) {
    if (waiting.empty() || waiting.begin()->first.uptime > limit) return false;
    auto next = waiting.extract(waiting.begin());
    if (held) {
      const std::uint64_t passed = next.key().uptime - std::min(next.key().uptime, held->uptime);
      held->uptime += passed;
      held->date.seconds += static_cast<double>(passed) / second;
    }
    lock.unlock();
    next.mapped()();
    lock.lock();
    return true;
  }
};

/// Never destroyed: its thread and detached work go on while the process ends.
Alarms& alarms() {
  static Alarms& instance = *new Alarms;
  // In a process that is split off, nobody would give back the lock if the thread held it just then.
  static constexpr auto unlock = [] { instance.mutex.unlock(); };
  [[maybe_unused]] static const int heard = pthread_atfork([] { instance.mutex.lock(); }, unlock, unlock);
  return instance;
}

}  // namespace

Date Date::now() {
  const std::lock_guard lock(alarms().mutex);
  return alarms().held ? alarms().held->date : fromTimespec(read(CLOCK_REALTIME));
}

std::uint64_t Clock::uptime() {
  const std::lock_guard lock(alarms().mutex);
  return alarms().uptime();
}

Clock::Alarm Clock::callAfter(double seconds, std::move_only_function<void()> block) {
  const std::lock_guard lock(alarms().mutex);
  const Alarm alarm = {alarms().uptime() + nanoseconds(seconds), ++alarms().lastNumber};
  alarms().waiting.emplace(alarm, std::move(block));
  if (alarms().waiting.begin()->first == alarm) alarms().setTimer();
  return alarm;
}

void Clock::cancel(const Alarm& alarm) {
  std::unique_lock lock(alarms().mutex);
  const auto cancelled = alarms().waiting.extract(alarm);
  lock.unlock();  // What the block holds may use the clock as it goes.
}

void Clock::hold(std::uint64_t uptime, Date date) {
  const std::lock_guard lock(alarms().mutex);
  alarms().held = Held(uptime, date);
}

void Clock::release() {
  const std::lock_guard lock(alarms().mutex);
  alarms().held.reset();
  if (!alarms().waiting.empty()) alarms().setTimer();
}

bool Clock::callNext(std::uint64_t uptime) {
  std::unique_lock lock(alarms().mutex);
  return alarms().callNext(lock, uptime);
}
