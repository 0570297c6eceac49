#pragma once

#include <cstdint>
#include <string>

#include "AgentSpaceNotice/Notice/NoticeConfig.h"
#include "AgentSpaceNotice/Probes/FreeSpaceReading.h"
#include "AgentSpaceNotice/Probes/LeftoverFinder.h"
#include "AgentSpaceNotice/Probes/SessionTempFinder.h"

/// What a notice about disk space is made from.
struct NoticeMessageInput {
  SpaceLevel level = {};
  NoticeThresholds thresholds = {};
  FreeSpaceReading reading = {};
  /// The folder that was searched, if any was, and what was found there.
  std::optional<Path> workingFolder = {};
  LeftoverSearch leftovers = {};
  /// When another session last used that folder.
  std::optional<Date> otherSessionLastSeen = {};
  std::int64_t minimumCandidateBytes = 0;
  SessionTempSearch sessionTemp = {};
  Date now;
};

/// Words what agents and people are told about disk space, in English only.
///
/// An agent reads these texts as context. So they say what the tool doesn't know, allow little, and keep
/// every name read from the disk between marks, as data.
namespace NoticeMessage {

/// The whole notice, without a final line break.
std::string text(const NoticeMessageInput& input);

/// "This volume: 4.2 GB free right now (low is under 10 GB)."
std::string volumeLine(SpaceLevel level, const NoticeThresholds& thresholds, const FreeSpaceReading& reading);

/// "12.3 GB", "less than 0.1 GB", "0 GB".
std::string gigabytes(std::int64_t bytes);

}  // namespace NoticeMessage
