#pragma once

#include "TidewellUI/Insights/InsightReview.h"
#include "TidewellUI/Wording/TidewellCopy.h"

// The words of the pages that list large files, downloads, installers and duplicates.

std::optional<std::string> insightSectionSummary(MacInsightFileSection section, const TidewellCopy& copy);
/// What a scan had no time for; nothing when it went through everything.
std::optional<std::string> leftOutText(const MacStorageInsightReport& report, const TidewellCopy& copy);
/// That the scan found more than the page lists, and how to see that; nothing when it lists everything.
std::optional<std::string> moreFilesText(MacInsightFileSection section, const MacStorageInsightReport& report,
                                         const TidewellCopy& copy);
/// Why a page lists nothing.
std::string insightSectionEmptyText(MacInsightFileSection section, const TidewellCopy& copy);

/// Why a file is listed, and how old it was then. `recommendation` is that of its group when the file is the
/// copy to keep.
std::string insightRowDetailText(const FileInsight& file,
                                 const std::optional<DuplicateKeeperRecommendation>& recommendation,
                                 Date scannedAt, const TidewellCopy& copy);

/// Why a file can't be chosen.
std::string reviewOnlyText(const ReviewOnly& file, const TidewellCopy& copy);

/// The question before a move.
struct InsightMoveConfirmation {
  std::string title = {}, message = {}, moveTitle = {};

  static InsightMoveConfirmation of(MacInsightFileSection section, const InsightChoice& choice,
                                    const TidewellCopy& copy);
};
std::string insightMoveTitle(MacInsightFileSection section, const TidewellCopy& copy);
std::string insightMoveSummary(MacInsightFileSection section, const InsightChoice& choice,
                               const TidewellCopy& copy);
