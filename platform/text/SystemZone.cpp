#include "text/SystemZone.h"

#include <cstdlib>
#include <mutex>
#include <string>
#include <sys/stat.h>

namespace {

/// What the zone was read from. Reading the zone itself can take a search through all zone files.
struct Source {
  std::string variable;
  dev_t device = 0;
  ino_t file = 0;
  time_t changed = 0;

  static Source current() {
    Source source;
    if (const char* variable = std::getenv("TZ")) source.variable = std::string("=") + variable;
    struct stat status;
    if (stat("/etc/localtime", &status) == 0) {
      source.device = status.st_dev;
      source.file = status.st_ino;
      source.changed = status.st_mtime;
    }
    return source;
  }
  bool operator==(const Source&) const = default;
};

}  // namespace

std::shared_ptr<const icu::TimeZone> systemZone() {
  static std::mutex mutex;
  static Source readFrom;
  static std::shared_ptr<const icu::TimeZone> zone;

  std::scoped_lock lock(mutex);
  if (const Source now = Source::current(); !zone || now != readFrom) {
    zone.reset(icu::TimeZone::detectHostTimeZone());
    readFrom = now;
  }
  return zone;
}
