#pragma once

#include <memory>

#include "CleanerCore/Insights/KeptCopies.h"
#include "CleanerCore/Safety/CleanupScope.h"
#include "TidewellUI/Insights/InsightReview.h"
#include "TidewellUI/Session/HomeAccessBookmark.h"
#include "TidewellUI/Session/RestorableMoves.h"

/// What a finished scan found, with all that it takes to look again at what has become of it. Both wait for
/// the disk.
struct InsightScan {
  using Limits = MacStorageInsightScanner::Configuration;

  std::shared_ptr<const MacStorageInsightReport> report = std::make_shared<const MacStorageInsightReport>();
  CleanupScope scope = {};
  Limits limits = {};
  std::optional<ResolvedHomeAccessBookmark> homeAccess = {};
  std::optional<std::string> accessProblem = {};
  std::shared_ptr<CopyReadings> readings = std::make_shared<CopyReadings>();  ///< Of its duplicates.

  /// Looks through the home folder, or the one that `homeAccess` stands for.
  static InsightScan run(const std::optional<ResolvedHomeAccessBookmark>& homeAccess, const Limits& limits,
                         const SearchWatch::PlaceHandler& onPlace = {});

  /// The files that are on the disk now as they were found: one that was changed since, or came anew under
  /// the name, is as recent as those that a scan doesn't list. So nothing is offered as a duplicate whose
  /// other copies have gone, and what was put back is offered again. Of a disk that doesn't answer only
  /// `moves` tells what isn't there any more.
  std::shared_ptr<const InsightReview> review(const RestorableMoves& moves = {}) const;
};
