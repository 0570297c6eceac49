#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "AgentSpaceNotice/Notice/AgentKind.h"
#include "AgentSpaceNotice/Notice/SpaceLevel.h"
#include "AgentSpaceNotice/Probes/MemoryPressureLevel.h"
#include "foundation/Record.h"

/// One entry in the history of what agents were told.
struct NoticeRecord {
  enum class Kind {
    notified,        ///< A notice about disk space was given.
    readFailed,      ///< The free space could not be read.
    memoryNotified,  ///< A notice about memory was given.
  };
  friend constexpr auto enumNames(Kind) { return caseNames("notified", "readFailed", "memoryNotified"); }

  Uuid id;
  Date date;
  Kind kind = {};
  AgentKind agent = {};
  std::string sessionID;
  /// The path of the folder it was about.
  std::optional<std::string> workingFolder = {};

  std::optional<SpaceLevel> level = {};
  std::optional<std::int64_t> freeBytes = {};
  /// What the leftovers that it named take together; absent when it named none.
  std::optional<std::int64_t> candidateBytes = {};
  bool candidateBytesIsLowerBound = false;

  std::optional<MemoryPressureLevel> memoryLevel = {};
  std::optional<std::int64_t> sessionProcessBytes = {};
  std::optional<bool> sessionProcessBytesIsLowerBound = {};
  std::optional<std::int64_t> swapUsedBytes = {};

  static constexpr auto fields() {
    using T = NoticeRecord;
    return recordFields(field("id", &T::id), field("date", &T::date), field("kind", &T::kind),
                        field("agent", &T::agent), field("sessionID", &T::sessionID),
                        field("workingFolder", &T::workingFolder), field("level", &T::level),
                        field("freeBytes", &T::freeBytes), field("candidateBytes", &T::candidateBytes),
                        field("candidateBytesIsLowerBound", &T::candidateBytesIsLowerBound),
                        field("memoryLevel", &T::memoryLevel),
                        field("sessionProcessBytes", &T::sessionProcessBytes),
                        field("sessionProcessBytesIsLowerBound", &T::sessionProcessBytesIsLowerBound),
                        field("swapUsedBytes", &T::swapUsedBytes));
  }
  bool operator==(const NoticeRecord&) const = default;
};
