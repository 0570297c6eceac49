/*
 * Runs the scan of the home folder, the choice of files, and their moves to the Trash and back as
 * background work that hands its results to a second function. A finished scan stays in `scan_`;
 * later looks, moves and restores ask it for a fresh review. `install` publishes a review together
 * with its report and drops chosen IDs that it no longer allows. Moves and restores both end in
 * `apply`, which needs the new review in place before it goes through the selection. The work
 * holds copies and shared pointers, so a newer scan can't take its data away.
 */
#include "TidewellUI/Insights/MacInsightsViewModel.h"

#include <algorithm>

#include "TidewellUI/Session/Choosing.h"
#include "foundation/SilentFolders.h"

MacInsightsViewModel::MacInsightsViewModel(TidewellRuntimeDependencies runtime, Shared shared,
                                           MacAutoCleanRunGuard guard, Settings& settings,
                                           const InsightScan::Limits& limits)
    : ManualCleanupModel(std::move(runtime), std::move(shared), std::move(guard)),
      systemMetrics(std::make_shared<SystemMetrics>(settings)),
      limits_(limits) {
  // The scan made by the initializer of `scan_` supplies the first review, so neither `review` nor
  // `report` is null once the model exists.
  install(scan_->review());
}

// Finding things

void MacInsightsViewModel::startScan(std::optional<ResolvedHomeAccessBookmark> homeAccess) {
  if (isMoving()) return;
  begin(Phase::scanning);
  lastScanWasCancelled = false;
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
        // Has to come first: the steps below read the snapshot and the access problem of the new
        // scan through `scan_`.
        scan_ = std::move(found.scan);
        install(std::move(found.review));
        systemMetrics->take(scan_->report->systemSnapshot);
        // Without an access problem this is empty and so clears an earlier message. The reason is
        // put into words only once a `TidewellCopy` is given.
        errorMessage = scan_->accessProblem.transform([](const std::string& reason) {
          return Message([reason](const TidewellCopy& copy) { return copy.skipReasonText(reason); });
        });
        enter(Phase::ready);
      });
}

void MacInsightsViewModel::cancel() {
  // Outside a scan the findings and the choice stay as they are, and `stopRun` does the rest.
  if (*phase != Phase::scanning) return stopRun();
  // Beside the new result of a check, an earlier one's files would look like news.
  forgetFindings();
  lastScanWasCancelled = true;
  enter(Phase::idle);
}

void MacInsightsViewModel::lookAgain() {
  if (isBusy()) return;
  lookingAgain_.start(
      [scan = scan_, moves = *moves, before = *review] {
        auto now = scan->review(*moves);
        // For an equal report this gives back the old pointer itself, so comparing pointers below
        // is enough to see that nothing changed.
        return now->report() == before->report() ? before : std::move(now);
      },
      [this, before = *review](std::shared_ptr<const InsightReview> now) {
        // A scan or a move may have begun or ended while this review was made. Then it describes
        // an outdated state and is dropped.
        if (now != before && *review == before && !isBusy()) install(std::move(now));
      });
}

void MacInsightsViewModel::install(std::shared_ptr<const InsightReview> installed) {
  // The report lies inside the review. This pointer shares ownership of the whole review, so
  // whoever keeps the report keeps it valid. It must be made before `installed` is moved from.
  report = std::shared_ptr<const MacStorageInsightReport>(installed, &installed->report());
  review = std::move(installed);
  std::erase_if(selectedIDs.edit(), [this](const std::string& id) { return !(*review)->canSelect(id); });
}

// Choosing

void MacInsightsViewModel::toggleSelection(const std::vector<std::string>& ids) {
  // Leaves out what can't be chosen first. Otherwise such an ID would get into `selectedIDs`, or
  // keep the rest from ever counting as all chosen.
  std::vector<std::string> selectable;
  std::ranges::copy_if(ids, std::back_inserter(selectable),
                       [this](const std::string& id) { return (*review)->canSelect(id); });
  toggleAll(selectedIDs.edit(), selectable);
}

// The pointers belong to the current review. Whoever uses them later has to hold that review, as
// `moveSelectedToTrash` does.
InsightReview::Files MacInsightsViewModel::selectedFiles(MacInsightFileSection section) const {
  InsightReview::Files selected;
  std::ranges::copy_if((*review)->files(section), std::back_inserter(selected),
                       [this](const FileInsight* file) { return selectedIDs->contains(file->id); });
  return selected;
}

// Moving and putting back

GuardedCleanup MacInsightsViewModel::guardedCleanup() const {
  GuardedCleanup cleanup = ManualCleanupModel::guardedCleanup(CleanupAuditSource::macInsights);
  // Files are moved with the access they were found with, not with that of some later request.
  cleanup.homeAccess = scan_->homeAccess;
  return cleanup;
}

/// What a run did, with what there is to go through after it.
struct MacInsightsViewModel::Done : GuardedCleanup::Done {
  std::shared_ptr<const InsightReview> review;
  std::unordered_set<Path> toStay = {};  ///< What may not go, and so isn't chosen any more.

  /// None of the candidates may go.
  static Done nothing(const GuardedCleanup& cleanup, std::shared_ptr<const InsightReview> review,
                      const std::vector<CleanupCandidate>& candidates) {
    // Counts as cancelled so that the model goes back to ready instead of finished. The earlier
    // moves are handed on, since `apply` overwrites `moves` with what it gets here.
    Done done = {{.outcome = MoveOutcome::refused(OutcomeRefusal::notEligible),
                  .wasCancelled = true,
                  .moves = cleanup.moves},
                 std::move(review)};
    for (const CleanupCandidate& candidate : candidates) done.toStay.insert(candidate.url);
    return done;
  }
};

namespace {

/// Of what lies on a disk that doesn't answer nobody knows: the cleanup leaves it alone and says why.
bool mayAnyGo(const std::vector<CleanupCandidate>& candidates, const CleanupScope& scope) {
  return std::ranges::any_of(candidates, [&](const CleanupCandidate& candidate) {
    return scope.policy().isEligible(candidate.url) || !doesAnswer(candidate.url);
  });
}

}  // namespace

void MacInsightsViewModel::moveSelectedToTrash(MacInsightFileSection section) {
  if (shared_.ongoingWork->obstacle(FileWork::move)) return refuse(OutcomeRefusal::busy);
  InsightReview::Files files = selectedFiles(section);
  if (files.empty()) return refuse(OutcomeRefusal::nothingLeft);

  begin(Phase::cleaning);
  comparedFile = std::nullopt;
  // Called from within the work, so it posts the change to the main queue. The weak pointer lets
  // the model go away meanwhile.
  const auto showFile = [model = weak_from_this()](const Path& file) {
    MainQueue::post([model, file] {
      if (const auto self = std::static_pointer_cast<MacInsightsViewModel>(model.lock()))
        self->comparedFile = file;
    });
  };
  run(
      // The files lie in the review, which may be replaced meanwhile.
      [cleanup = guardedCleanup(), holder = *review, files = std::move(files), scan = scan_, showFile] {
        std::vector<CleanupCandidate> candidates;
        for (const FileInsight* file : files)
          candidates.push_back(file->cleanupCandidate(CleanupCategory::customFolder));
        if (!mayAnyGo(candidates, scan->scope))
          return Done::nothing(cleanup, scan->review(*cleanup.moves), candidates);
        KeptCopies kept(holder->report(), *scan->readings, showFile);
        auto cleaned = cleanup.clean(candidates, scan->scope, CleaningMode::moveToTrash,
                                     [&](const Path& file) { return kept.reasonToStay(file); });
        // Files that failed for one of these two causes lose their selection. Those that failed
        // for another cause stay chosen, if the new review still allows it, and can be tried
        // again.
        std::unordered_set<Path> toStay;
        for (const FailedCleanItem& item : cleaned.result.failedItems)
          if (item.cause == ItemCause::keptCopyMissing || item.cause == ItemCause::outsideScope)
            toStay.insert(item.candidate.url);
        // Made before `cleaned` is moved from in the next step, and with the moves as they are
        // after the run.
        auto review = scan->review(*cleaned.moves);
        return Done{std::move(cleaned), std::move(review), std::move(toStay)};
      },
      [this](Done done) {
        const Phase ended = done.wasCancelled ? Phase::ready : Phase::finished;
        apply(std::move(done), ended);
      });
}

void MacInsightsViewModel::restore(MacTrashBatch::Items items) {
  if (!canRestore(items)) return;
  // Putting files back is a detour: a restore begun in the finished phase ends in the finished
  // phase.
  const Phase phaseBefore = *phase;
  begin(Phase::restoring);
  run(
      [cleanup = guardedCleanup(), items = std::move(items), scan = scan_] {
        auto restored = cleanup.restore(items);
        auto review = scan->review(*restored.moves);
        return Done{std::move(restored), std::move(review)};
      },
      [this, phaseBefore](Done done) { apply(std::move(done), phaseBefore); });
}

void MacInsightsViewModel::apply(Done done, Phase ended) {
  // Comes first, because it removes IDs that the new review doesn't let anyone choose. The lookup
  // below uses the result of `file(id)` without a check and relies on that.
  install(std::move(done.review));
  std::erase_if(selectedIDs.edit(),
                [&](const std::string& id) { return done.toStay.contains((*review)->file(id)->url); });
  moves = std::move(done.moves);
  enter(ended);
}

void MacInsightsViewModel::forgetFindings() {
  // Stops the scan before the findings are replaced, so that its result can't be installed over
  // the empty ones.
  scanning_.cancel();
  scan_ = std::make_shared<const InsightScan>();
  install(scan_->review());
}
