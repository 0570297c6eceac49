#include "foundation/FileWatch.h"

#include <cerrno>
#include <cstdint>
#include <string>
#include <sys/inotify.h>
#include <unistd.h>

bool FileWatch::add(const Descriptor& file) {
  if (!events_) events_ = Descriptor(inotify_init1(IN_NONBLOCK | IN_CLOEXEC));
  const std::string place = "/proc/self/fd/" + std::to_string(file.get());
  // That a disk is taken away is told in any case.
  constexpr std::uint32_t changes = IN_MODIFY | IN_CLOSE_WRITE | IN_ATTRIB | IN_MOVE_SELF | IN_DELETE_SELF;
  return events_ && inotify_add_watch(events_.get(), place.c_str(), changes) >= 0;
}

bool FileWatch::isCalm() {
  alignas(inotify_event) char event[4096];
  if (isCalm_ && events_) isCalm_ = read(events_.get(), event, sizeof event) < 0 && errno == EAGAIN;
  return isCalm_;
}
