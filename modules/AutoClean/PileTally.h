#pragma once

#include <cstdint>
#include <optional>

#include "AgentSpaceNotice/Probes/BuiltNames.h"
#include "CleanerCore/Safety/CleanupScope.h"
#include "foundation/Date.h"
#include "foundation/Path.h"

/// What a look at everything in one folder added up to.
struct PileTally {
  /// The look ends after as many as a scan walks in one candidate.
  static constexpr std::int64_t maximumItemCount = CleanupScope::defaultItemLimit;

  std::int64_t bytes = 0;  ///< What its files take on the disk. One with two names counts once.
  std::optional<Date> newestModification = {};  ///< Of its files.
  /// When anything in it came there or was last changed, by dates that nobody can set.
  std::optional<Date> latestArrival = {};
  std::optional<Date> latestReading = {};  ///< Of its files.
  std::int64_t readItemCount = 0;
  /// Nothing was missed, and all of it can be deleted: nothing is unreadable, too much, mounted inside or in
  /// a folder of the administrator's, as containers leave them.
  bool isComplete = true;
  BuiltNames names = BuiltNames();

  /// Follows no links.
  static PileTally measure(const Path& folder);
};
