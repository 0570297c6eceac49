#pragma once

#include <cstdint>
#include <optional>

#include "AgentSpaceNotice/Probes/ProbeClock.h"
#include "foundation/FolderWalk.h"

/// What files take on the disk, as far as there was time to look.
struct FolderMeasurement {
  std::int64_t bytes = 0;
  /// The latest change to the content of any of the files.
  std::optional<Date> newestModification = {};
  bool isComplete = true;
  /// Another volume is mounted somewhere in it. The measurement ended there: whoever deleted this folder
  /// would empty that volume.
  bool crossesVolume = false;

  /// Measures everything below `folder` until the deadline. Follows no links; a file with two names in the
  /// folder counts twice. `look` is shown all that is counted.
  static FolderMeasurement measure(
      const Path& folder, Date deadline, const ProbeClock& now,
      const std::function<void(const FolderWalk::Entry&)>& look = [](const FolderWalk::Entry&) {});

  /// Counts `item` when it's a file, and nothing else.
  void add(const FileStatus& item);

  bool operator==(const FolderMeasurement&) const = default;
};
