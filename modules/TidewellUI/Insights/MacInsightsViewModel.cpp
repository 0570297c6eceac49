#include "TidewellUI/Insights/MacInsightsViewModel.h"

#include <algorithm>

#include "TidewellUI/Insights/KeptCopies.h"
#include "TidewellUI/Session/Choosing.h"
#include "TidewellUI/Session/RestorableMoves.h"
#include "foundation/FileStatus.h"

namespace {

std::optional<CleanResult> stillInTrash(std::optional<CleanResult> moved) {
  if (!moved) return moved;
  std::erase_if(moved->cleanedItems, [](const CleanedItem& item) {
    return !item.destinationURL || !FileStatus::of(*item.destinationURL);
  });
  return moved->cleanedItems.empty() ? std::nullopt : moved;
}

}  // namespace

MacInsightsViewModel::MacInsightsViewModel(TidewellRuntimeDependencies runtime,
                                           std::shared_ptr<CleanupHistory> history,
                                           MacAutoCleanRunGuard guard, Settings& settings,
                                           const InsightScan::Limits& limits)
    : ManualCleanupModel(std::move(runtime), std::move(history), std::move(guard)),
      systemMetrics(std::make_shared<SystemMetrics>(settings)),
      limits_(limits) {
  install(scan_->review());
}

// Finding things

void MacInsightsViewModel::startScan(std::optional<ResolvedHomeAccessBookmark> homeAccess) {
  if (isMoving()) return;
  begin(Phase::scanning);
  lastScanWasCancelled = false;
  latestMoveResult = std::nullopt;
  struct Found {
    std::shared_ptr<const InsightScan> scan;
    std::shared_ptr<const InsightReview> review;
  };
  scannedPlace = std::nullopt;
  scanning_.start<Path>(
      [homeAccess = std::move(homeAccess), limits = limits_](const auto& report) {
        const auto scan = std::make_shared<const InsightScan>(InsightScan::run(homeAccess, limits, report));
        return Found{scan, scan->review()};
      },
      [this](Path place) { scannedPlace = std::move(place); },
      [this](Found found) {
        scan_ = std::move(found.scan);
        install(std::move(found.review));
        systemMetrics->take(scan_->report.systemSnapshot);
        errorMessage = scan_->accessProblem.transform([](const std::string& reason) {
          return Message([reason](const TidewellCopy& copy) { return copy.skipReasonText(reason); });
        });
        phase = Phase::ready;
      });
}

void MacInsightsViewModel::cancel() {
  if (*phase != Phase::scanning) return stopRun();
  scanning_.cancel();
  lastScanWasCancelled = true;
  phase = (*report)->heatmapItems.empty() ? Phase::idle : Phase::ready;
}

void MacInsightsViewModel::lookAgain() {
  if (isBusy()) return;
  struct Look {
    std::shared_ptr<const InsightReview> review;
    std::optional<CleanResult> inTrash;
  };
  lookingAgain_.start(
      [scan = scan_, before = *review, moved = *latestMoveResult] {
        auto now = scan->review();
        return Look{now->report() == before->report() ? before : std::move(now), stillInTrash(moved)};
      },
      [this, before = *review](Look look) {
        if (*review != before || isBusy()) return;
        if (look.review != before) install(std::move(look.review));
        if (look.inTrash != *latestMoveResult) latestMoveResult = std::move(look.inTrash);
      });
}

void MacInsightsViewModel::install(std::shared_ptr<const InsightReview> installed) {
  report = std::shared_ptr<const MacStorageInsightReport>(installed, &installed->report());
  review = std::move(installed);
  std::erase_if(selectedIDs.edit(), [this](const std::string& id) { return !(*review)->canSelect(id); });
}

// Choosing

void MacInsightsViewModel::toggleSelection(const std::vector<std::string>& ids) {
  std::vector<std::string> selectable;
  std::ranges::copy_if(ids, std::back_inserter(selectable),
                       [this](const std::string& id) { return (*review)->canSelect(id); });
  toggleAll(selectedIDs.edit(), selectable);
}

InsightReview::Files MacInsightsViewModel::selectedFiles(MacInsightFileSection section) const {
  InsightReview::Files selected;
  std::ranges::copy_if((*review)->files(section), std::back_inserter(selected),
                       [this](const FileInsight* file) { return selectedIDs->contains(file->id); });
  return selected;
}

// Moving and putting back

GuardedCleanup MacInsightsViewModel::guardedCleanup() const {
  GuardedCleanup cleanup = ManualCleanupModel::guardedCleanup(CleanupAuditSource::macInsights);
  cleanup.homeAccess = scan_->homeAccess;
  return cleanup;
}

void MacInsightsViewModel::moveSelectedToTrash(MacInsightFileSection section) {
  if (isBusy()) return;
  const InsightReview::Files files = selectedFiles(section);
  if (files.empty()) return;

  std::vector<Path> paths;
  std::vector<CleanupCandidate> candidates;
  for (const FileInsight* file : files) {
    paths.push_back(file->url);
    candidates.push_back(file->cleanupCandidate(CleanupCategory::customFolder));
  }
  if (scan_->scope.policy().eligiblePathKeys(paths).empty()) {
    for (const FileInsight* file : files) selectedIDs.edit().erase(file->id);
    outcome = MoveOutcome::refused(OutcomeRefusal::notEligible);
    return;
  }

  begin(Phase::cleaning);
  GuardedCleanup cleanup = guardedCleanup();
  if (section == MacInsightFileSection::duplicates)
    cleanup.runtime.cleanup = keepingOneCopy(std::move(cleanup.runtime.cleanup), *report);
  run(
      [cleanup = std::move(cleanup), candidates = std::move(candidates), scan = scan_] {
        return Reviewed<GuardedCleanup::Cleaned>{
            cleanup.clean(candidates, scan->scope, CleaningMode::moveToTrash), scan->review()};
      },
      [this](const Reviewed<GuardedCleanup::Cleaned>& moved) { apply(moved); });
}

void MacInsightsViewModel::apply(const Reviewed<GuardedCleanup::Cleaned>& moved) {
  const CleanResult& result = moved.result;
  noteMoved(moved, scan_->scope);
  latestMoveResult = result;
  install(moved.review);
  std::unordered_set<Path> toStay;
  for (const FailedCleanItem& item : result.failedItems)
    if (item.cause == ItemCause::keptCopyMissing || item.cause == ItemCause::outsideScope)
      toStay.insert(item.candidate.url);
  std::erase_if(selectedIDs.edit(),
                [&](const std::string& id) { return toStay.contains((*review)->file(id)->url); });
  outcome = moved.outcome;
  phase = result.wasCancelled ? Phase::ready : Phase::finished;
}

void MacInsightsViewModel::restore(const std::set<std::string>& ids) {
  if (isBusy()) return;
  auto items = restorableItems(ids);
  if (items.empty()) return;
  const Phase phaseBefore = *phase;
  begin(Phase::restoring);
  run(
      [cleanup = guardedCleanup(), items = std::move(items), scope = restoreScope_.value_or(scan_->scope),
       scan = scan_] {
        return Reviewed<GuardedCleanup::Restored>{cleanup.restore(items, scope), scan->review()};
      },
      [this, phaseBefore](const Reviewed<GuardedCleanup::Restored>& restored) {
        apply(restored, phaseBefore);
      });
}

void MacInsightsViewModel::apply(const Reviewed<GuardedCleanup::Restored>& restored, Phase phaseBefore) {
  noteRestored(restored.result);
  if (*latestMoveResult) latestMoveResult = removingRestored(**latestMoveResult, restored.result);
  lastRestoreResult = restored.result;
  install(restored.review);
  outcome = restored.outcome;
  phase = phaseBefore;
}

void MacInsightsViewModel::forgetFindings() {
  scanning_.cancel();
  scan_ = std::make_shared<const InsightScan>();
  install(scan_->review());
  latestMoveResult = std::nullopt;
}
