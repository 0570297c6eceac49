#include "AutoClean/AutoCleanConfig.h"

#include <algorithm>

AutoCleanConfig AutoCleanConfig::normalized() const {
  const AutoCleanConfig defaults;
  AutoCleanConfig config = *this;
  config.staleAfterDays = std::clamp(staleAfterDays, leastStaleAfterDays, mostStaleAfterDays);
  if (checkHour < 0 || checkHour > 23) config.checkHour = defaults.checkHour;
  if (checkMinute < 0 || checkMinute > 59) config.checkMinute = defaults.checkMinute;
  return config;
}

Date AutoCleanConfig::staleBefore(Date start) const {
  return start - static_cast<double>(staleAfterDays) * 24 * 60 * 60;
}

std::expected<AutoCleanConfig, JsonError> AutoCleanConfig::fromJson(const Json& json) {
  const JsonObject* object = json.object();
  if (!object) return record::expected("an object");
  AutoCleanConfig config;
  bool isBroken = schemaVersionIsNewer(json);
  const auto read = [&]<class Value>(const Field<AutoCleanConfig, Value>& field) {
    const Json* stored = object->find(field.name);
    if (!stored) return;
    if (auto value = ::fromJson<Value>(*stored)) {
      config.*field.member = *std::move(value);
    } else {
      isBroken = true;
    }
  };
  std::apply([&](const auto&... each) { (read(each), ...); }, fields());
  config = config.normalized();
  if (isBroken) config.isEnabled = false;
  config.wasPartlyUnreadable = isBroken;
  return config;
}

bool AutoCleanConfig::operator==(const AutoCleanConfig& other) const {
  return std::apply([&](const auto&... each) { return ((this->*each.member == other.*each.member) && ...); },
                    fields());
}

bool schemaVersionIsNewer(const Json& document) {
  const Json* version = document.member("schemaVersion");
  return version && version->integer<std::int64_t>().value_or(2) > 1;
}
