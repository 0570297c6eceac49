/*
 * Turns stored JSON into settings whose bounds hold, and grades a free space reading against those
 * bounds. Thresholds pass through the clamping constructor when they are read, so `spaceLevel` can
 * rely on low not being above caution.
 */
#include "AgentSpaceNotice/Notice/NoticeConfig.h"

#include <algorithm>

#include "AgentSpaceNotice/Probes/FreeSpaceReading.h"

namespace {

template <class Value>
Value readOr(const Json& config, std::string_view key, Value fallback) {
  const Json* json = config.member(key);
  return json ? fromJson<Value>(*json).value_or(fallback) : fallback;
}

SpaceLevel levelOf(std::int64_t bytes, std::int64_t cautionBytes, std::int64_t lowBytes) {
  if (bytes < lowBytes) return SpaceLevel::low;
  return bytes < cautionBytes ? SpaceLevel::caution : SpaceLevel::roomy;
}

}  // namespace

NoticeThresholds::NoticeThresholds(std::int64_t caution, std::int64_t low)
    : lowBytes(std::max<std::int64_t>(low, 1'000'000'000)) {
  // Set in the body because `cautionBytes` is declared before `lowBytes`: an initializer would
  // read the low bound before it has a value. A caution of 5 GB with a low of 8 GB gives 8 GB for
  // both.
  cautionBytes = std::max(caution, lowBytes);
}

std::expected<NoticeThresholds, JsonError> NoticeThresholds::fromJson(const Json& json) {
  auto thresholds = recordFromJson<NoticeThresholds>(json);
  if (thresholds) *thresholds = NoticeThresholds(thresholds->cautionBytes, thresholds->lowBytes);
  return thresholds;
}

std::expected<NoticeConfig, JsonError> NoticeConfig::fromJson(const Json& json) {
  if (!json.object()) return std::unexpected(JsonError{"expected an object"});
  const NoticeConfig defaults;
  return NoticeConfig{
      .isEnabled = readOr(json, "isEnabled", defaults.isEnabled),
      .thresholds = readOr(json, "thresholds", defaults.thresholds),
      .isMemoryNoticeEnabled = readOr(json, "memoryNoticeEnabled", defaults.isMemoryNoticeEnabled)};
}

std::optional<SpaceLevel> spaceLevel(const FreeSpaceReading& reading, const NoticeThresholds& thresholds) {
  const auto& [caution, low] = thresholds;
  const auto free = reading.freeBytes();
  if (!free) return std::nullopt;
  const SpaceLevel level = levelOf(*free, caution, low);
  if (!reading.importantBytes || !reading.immediateBytes) return level;
  // The enum grows with tightness, so the maximum is the worse level. With the default bounds, 25
  // GB from `freeBytes` is roomy, but 4 GB immediate is under half of 10 GB, so the answer is low.
  return std::max(level, levelOf(*reading.immediateBytes, caution / 2, low / 2));
}
