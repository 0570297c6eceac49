#include "TidewellUI/Dashboard/MacCheckHistory.h"

namespace {

constexpr std::string_view dateKey = "tidewell.lastCheckDate";
constexpr std::string_view usedBytesKey = "tidewell.lastCheckUsedBytes";

}  // namespace

MacCheckHistory MacCheckHistory::load(const Settings& settings) {
  return {.usedBytes = settings.integer(usedBytesKey),
          .date = settings.number(dateKey).transform(Date::fromUnixSeconds)};
}

void MacCheckHistory::save(Settings& settings) const {
  if (date) settings.set(dateKey, date->unixSeconds());
  if (usedBytes) {
    settings.set(usedBytesKey, *usedBytes);
  } else {
    settings.remove(usedBytesKey);
  }
}
