#include "TidewellUI/Dashboard/MacCheckHistory.h"

namespace {

constexpr std::string_view dateKey = "tidewell.lastCheckDate";
constexpr std::string_view usedBytesKey = "tidewell.lastCheckUsedBytes";
constexpr std::string_view volumeKey = "tidewell.lastCheckVolume";

}  // namespace

MacCheckHistory MacCheckHistory::load(const Settings& settings) {
  return {.usedBytes = settings.integer(usedBytesKey),
          .volumeIdentifier = settings.text(volumeKey),
          .date = settings.number(dateKey).transform(Date::fromUnixSeconds)};
}

void MacCheckHistory::save(Settings& settings) const {
  if (date) settings.set(dateKey, date->unixSeconds());
  if (volumeIdentifier) settings.set(volumeKey, *volumeIdentifier);
  if (usedBytes) {
    settings.set(usedBytesKey, *usedBytes);
  } else {
    settings.remove(usedBytesKey);
  }
}
