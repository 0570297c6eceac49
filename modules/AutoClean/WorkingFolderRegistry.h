#pragma once

#include <optional>
#include <vector>

#include "AutoClean/AutoCleanState.h"
#include "foundation/Path.h"

struct NoticeRecord;
struct SessionTrace;

/// Learns from what the notice tool remembers in which folders coding agents worked.
struct WorkingFolderRegistry {
  static constexpr size_t maximumFolderCount = 200;

  /// The known folders together with those that the sessions and notices name, which count as seen `now`.
  /// Only folders that exist and that no link leads to; the latest ones first.
  static std::vector<KnownWorkingFolder> merge(const std::vector<KnownWorkingFolder>& known,
                                               const std::vector<SessionTrace>& sessions,
                                               const std::vector<NoticeRecord>& notices, Date now);

  /// The standardized path, if it's absolute and no step of it is a link.
  static std::optional<Path> symlinkFreePath(const Path& folder);
};
