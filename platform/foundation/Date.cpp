#include "foundation/Date.h"

Date Date::now() {
  timespec time;
  clock_gettime(CLOCK_REALTIME, &time);
  return fromTimespec(time);
}

Date Date::fromTimespec(const timespec& time) {
  // The whole seconds are shifted first, as integers: the sum is then rounded only once.
  return {static_cast<double>(time.tv_sec + static_cast<time_t>(unixEpoch)) +
          static_cast<double>(time.tv_nsec) / 1e9};
}
