#pragma once

#include <cstdint>
#include <optional>

#include "AgentSpaceNotice/Notice/SpaceLevel.h"
#include "foundation/Record.h"

struct FreeSpaceReading;

/// Below which free space a disk counts as tight.
///
/// Whatever they are made from, the low bound is a gigabyte at least and the caution bound is not under
/// the low one.
struct NoticeThresholds {
  std::int64_t cautionBytes = 20'000'000'000;
  std::int64_t lowBytes = 10'000'000'000;

  NoticeThresholds() = default;
  NoticeThresholds(std::int64_t caution, std::int64_t low);

  static constexpr auto fields() {
    return recordFields(field("cautionBytes", &NoticeThresholds::cautionBytes),
                        field("lowBytes", &NoticeThresholds::lowBytes));
  }
  static std::expected<NoticeThresholds, JsonError> fromJson(const Json& json);
  bool operator==(const NoticeThresholds&) const = default;
};

/// What the user wants agents to be told.
struct NoticeConfig {
  bool isEnabled = true;  ///< Notices about disk space.
  NoticeThresholds thresholds = {};
  bool isMemoryNoticeEnabled = true;

  static constexpr auto fields() {
    return recordFields(field("isEnabled", &NoticeConfig::isEnabled),
                        field("thresholds", &NoticeConfig::thresholds),
                        field("memoryNoticeEnabled", &NoticeConfig::isMemoryNoticeEnabled));
  }
  /// Reads any object: a missing or broken value takes its default and costs no other.
  static std::expected<NoticeConfig, JsonError> fromJson(const Json& json);
  bool operator==(const NoticeConfig&) const = default;
};

/// How tight the disk is. Nothing when the reading has no figure.
///
/// Where both figures are known, the free-right-now one is held against half the thresholds.
std::optional<SpaceLevel> spaceLevel(const FreeSpaceReading& reading, const NoticeThresholds& thresholds);
