#include "AutoClean/AutoCleanRunner.h"

#include <algorithm>

#include "AutoClean/AutoCleanHistory.h"
#include "AutoClean/AutoCleanRun.h"
#include "AutoClean/AutoCleanSchedule.h"
#include "AutoClean/DerivedDataFinder.h"
#include "AutoClean/OwnCommands.h"
#include "AutoClean/TrashLedger.h"
#include "AutoClean/WorkingFolderRegistry.h"
#include "CleanerCore/Safety/Repositories.h"
#include "foundation/Log.h"
#include "foundation/Task.h"

namespace {

constexpr Log runnerLog("AutoClean");
constexpr double runLockTimeout = 5;

}  // namespace

std::optional<AutoCleanRunSummary> AutoCleanRunner::runIfDue(const std::function<bool()>& shouldStop) const {
  const Date now = Date::now();
  const auto config = store.loadConfig();
  const auto before = store.loadState();
  if (!config || !before || !AutoCleanSchedule::isDue(*config, *before, now)) return std::nullopt;
  const bool usesSpareRoom = spareRoom().useIfNeeded();
  const auto summary = run(*config, now, shouldStop);
  if (usesSpareRoom) spareRoom().takeBack();
  spareRoom().keep();
  return summary;
}

std::optional<AutoCleanRunSummary> AutoCleanRunner::run(const AutoCleanConfig& config, Date now,
                                                        const std::function<bool()>& shouldStop) const {
  const auto lock = store.takeRunLock(runLockTimeout);
  if (!lock) {
    runnerLog.error("auto-clean run lock unavailable; run not started");
    return std::nullopt;
  }
  std::optional<Date> lastStart;
  const auto stamped = store.updateState([&](AutoCleanState& state) {
    // Another run may have been faster.
    if (!AutoCleanSchedule::isDue(config, state, now)) return false;
    lastStart = state.lastRunStartedAt;
    state.lastRunStartedAt = now;
    return true;
  });
  if (stamped) return AutoCleanRun(*this, config, now, lastStart, shouldStop).perform();
  if (stamped.error().kind != AutoCleanStoreError::refused)
    logStateWriteFailure("stamp run start", "run not started", stamped.error());
  return std::nullopt;
}

AutoCleanPreview AutoCleanRunner::preview(const AutoCleanConfig& config) const {
  auto state = store.loadState();
  if (!state) return {};
  state = TrashLedger::followingUser(*std::move(state));
  state->workingFolders = mergedWorkingFolders(state->workingFolders);
  const AutoCleanSearch found = search(config, *state, config.staleBefore(Date::now()), Task::isCancelled);
  AutoCleanPreview preview = {.skipped = found.skipped,
                              .knownWorkingFolderCount = std::ssize(state->workingFolders)};
  for (const AutoCleanTarget& target : found.targets) {
    ++preview.countByKind[target.kind];
    std::int64_t& bytes = preview.bytesByKind[target.kind];
    bytes = saturatingSum(bytes, target.candidate.sizeBytes);
  }
  return preview;
}

std::expected<void, AutoCleanStoreError> AutoCleanRunner::refreshWorkingFolders() const {
  auto refreshed = store.updateState([&](AutoCleanState& state) {
    state.workingFolders = mergedWorkingFolders(state.workingFolders);
    return true;
  });
  if (!refreshed) logStateWriteFailure("refresh working folders", "list left as it was", refreshed.error());
  return refreshed;
}

void AutoCleanRunner::pruneLedger() const {
  if (const auto pruned = followUserInTrash(); !pruned)
    logStateWriteFailure("prune ledger", "entries stay until the next try", pruned.error());
}

void AutoCleanRunner::settleLeftoverTalliesAtLaunch() const {
  const auto state = store.loadState();
  if (!state || (!state->pendingCleanAudit && !state->pendingPurgeAudit)) return;
  const auto lock = store.takeRunLock(0);
  if (!lock) {
    runnerLog.info(
        "auto-clean leftover tally left for later; a run holds the run lock or the lock could not be opened");
    return;
  }
  if (!AutoCleanHistory(store, auditStore).settleTallies())
    runnerLog.error("auto-clean leftover tally could not be recorded at launch; tally kept for the next run");
}

std::vector<KnownWorkingFolder> AutoCleanRunner::mergedWorkingFolders(
    const std::vector<KnownWorkingFolder>& known) const {
  const auto noticed = noticeStorage ? noticeStorage->loadState().value_or(NoticeState()) : NoticeState();
  return WorkingFolderRegistry::merge(known, noticed.traces, noticed.records, Date::now());
}

AutoCleanSearch AutoCleanRunner::search(const AutoCleanConfig& config, const AutoCleanState& state,
                                        Date staleBefore, const std::function<bool()>& shouldStop) const {
  const ExcludedFolders excluded(config.excludedWorkingFolders);
  AutoCleanSearch found;
  if (config.enabledKinds.contains(AutoCleanTargetKind::workspaceBuildOutput)) {
    std::vector<Path> paths;
    for (const KnownWorkingFolder& folder : state.workingFolders) paths.emplace_back(folder.path);
    found = workspaceFinder.search(paths, excluded, staleBefore, shouldStop);
  }
  if (config.enabledKinds.contains(AutoCleanTargetKind::xcodeDerivedData))
    found.append(DerivedDataFinder::search(staleBefore, excluded));
  const auto projectOf = [](const AutoCleanTarget& target) {
    return Repositories::around(target.candidate.url).value_or(target.candidate.url);
  };
  std::set<Path> projects;
  for (const AutoCleanTarget& target : found.targets) projects.insert(projectOf(target));
  const std::set<Path> named = namedByOwnCommands(projects, system);
  const auto wanted = std::erase_if(found.targets, [&](const AutoCleanTarget& target) {
    return named.contains(projectOf(target)) || TrashLedger::wasTakenBack(target, state);
  });
  found.addSkips(AutoCleanSkipReason::excludedByUser, static_cast<std::int64_t>(wanted));
  return found;
}

std::expected<void, AutoCleanStoreError> AutoCleanRunner::followUserInTrash() const {
  const auto config = store.loadConfig();
  const ExcludedFolders excluded(config ? config->excludedWorkingFolders : std::set<std::string>());
  const auto follow = [&](AutoCleanState state) {
    state = TrashLedger::followingUser(std::move(state));
    for (TrashLedgerEntry& entry : state.ledger)
      if (excluded.touch(Path(entry.originalPath))) entry.isLeftToUser = true;
    return state;
  };
  const auto state = store.loadState();
  if (!state || follow(*state) == *state) return {};
  return store.updateState([&](AutoCleanState& stored) {
    stored = follow(std::move(stored));
    return true;
  });
}
