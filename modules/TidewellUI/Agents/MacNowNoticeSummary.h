#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "AgentSpaceNotice/Notice/NoticeRecord.h"

/// How often an agent was told something today, and what it was told last.
struct MacNowNoticeSummary {
  struct Last {
    NoticeRecord::Kind kind = {};
    Date date = {};
    std::optional<SpaceLevel> level = {};                 ///< Of a notice about disk space.
    std::optional<MemoryPressureLevel> memoryLevel = {};  ///< Of one about memory.
    bool operator==(const Last&) const = default;
  };

  std::int64_t todayCount = 0;
  std::optional<Last> last = {};

  /// Of the notices to one agent.
  static MacNowNoticeSummary of(std::vector<NoticeRecord> records, Date now);

  bool operator==(const MacNowNoticeSummary&) const = default;
};
