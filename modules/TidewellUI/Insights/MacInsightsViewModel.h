#pragma once

#include "TidewellUI/Insights/InsightScan.h"
#include "TidewellUI/Insights/SystemMetrics.h"
#include "TidewellUI/Session/ManualCleanupModel.h"

/// What an insight scan found out about the home folder, for all pages that show a piece of it: what of it is
/// chosen, and what went to the Trash from there and can still come back.
///
/// One thing goes on at a time. A new scan takes the place of an earlier one; while files are moved or put
/// back, none begins. Others read the published members and change them through the functions alone.
class MacInsightsViewModel : public ManualCleanupModel {
 public:
  /// `settings` keep the history of the machine's load.
  MacInsightsViewModel(TidewellRuntimeDependencies runtime, Shared shared, MacAutoCleanRunGuard runGuard,
                       Settings& settings = Settings::standard(),
                       const InsightScan::Limits& limits = InsightScan::Limits::wholeHome());

  /// Never null. Whoever keeps it for a while keeps the pointer, which costs nothing.
  Published<std::shared_ptr<const InsightReview>> review{this};
  Published<std::shared_ptr<const MacStorageInsightReport>> report{this};  ///< That of `review`.
  Published<std::set<std::string>> selectedIDs{this};  ///< Always of files that may be chosen.
  Published<std::optional<Path>> scannedPlace{this};   ///< What a running scan looks at.
  /// What a running move reads, to be sure that a copy of it stays.
  Published<std::optional<Path>> comparedFile{this};

  /// Looks through the home folder, or the one that `homeAccess` stands for.
  void startScan(std::optional<ResolvedHomeAccessBookmark> homeAccess);
  void cancel() override;
  /// Others change the disk, too: leaves out what has gone.
  void lookAgain();

  /// Chooses all of them that may be chosen, or none when all are.
  void toggleSelection(const std::vector<std::string>& ids);

  /// Moves what is chosen on one page. Of duplicates, a copy always stays.
  void moveSelectedToTrash(MacInsightFileSection section);
  /// Puts back what the last moves took away.
  void restore(MacTrashBatch::Items items);

  const std::shared_ptr<SystemMetrics> systemMetrics;

 private:
  void forgetFindings() override;
  GuardedCleanup guardedCleanup() const;
  void install(std::shared_ptr<const InsightReview> installed);
  InsightReview::Files selectedFiles(MacInsightFileSection section) const;
  struct Done;
  void apply(Done done, Phase ended);

  const InsightScan::Limits limits_;
  std::shared_ptr<const InsightScan> scan_ = std::make_shared<const InsightScan>();  ///< The last one.
  LatestWork scanning_, lookingAgain_{TaskPriority::utility};
};
