#pragma once

#include "CleanerCore/Insights/MacStorageInsightReport.h"
#include "CleanerCore/Model/ScanReport.h"
#include "TidewellUI/Session/CustomScanFolder.h"
#include "TidewellUI/Wording/SkippedItemSafetySummary.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// What a check saw and doesn't offer, as far as people would miss it in the result. The records name all.
struct MacCheckLeftOut {
  /// What takes up much room and changed too lately, the largest first.
  std::vector<SkippedItem> recent = {};
  /// Folders and disks that couldn't be looked through, or from which nothing can be moved: those with one
  /// reason together.
  std::vector<std::vector<SkippedItem>> places = {};
  /// What else was left alone in the folders that the user has added.
  SkippedItemSafetySummary inAddedFolders = {};

  /// From both halves of a check.
  static MacCheckLeftOut of(const ScanReport& report, const MacStorageInsightReport& insights,
                            const std::vector<CustomScanFolder>& addedFolders);

  /// In the order in which they can help: each thing, each place and each reason stands there once.
  std::vector<std::string> lines(const TidewellCopy& copy) const;

  bool operator==(const MacCheckLeftOut&) const = default;
};
