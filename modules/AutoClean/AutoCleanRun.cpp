#include "AutoClean/AutoCleanRun.h"

#include <algorithm>
#include <fmt/format.h>
#include <iterator>
#include <limits>

#include "AutoClean/AutoCleanSchedule.h"
#include "AutoClean/DerivedDataFinder.h"
#include "AutoClean/TrashLedger.h"
#include "CleanerCore/Clean/CleaningService.h"
#include "CleanerCore/Safety/Repositories.h"
#include "foundation/Clock.h"
#include "foundation/Log.h"
#include "foundation/Numbers.h"
#include "foundation/Volume.h"

namespace {

constexpr Log runLog("AutoClean");
constexpr std::string_view stoppedFurtherWork = "stopped further cleanup and purging";

/// Puts `tally` in the place of the stored one, but never of one that another run left.
template <class Tally>
bool replaceTally(std::optional<Tally>& stored, const Tally& tally, bool isEmpty) {
  if (stored && stored->recordID != tally.recordID) return false;
  stored = isEmpty ? std::nullopt : std::optional(tally);
  return true;
}

bool isEmpty(const AutoCleanPendingPurgeAudit& tally) {
  return tally.purgedItemCount == 0 && tally.failedItemCount == 0;
}

/// What automatic cleanup moved, and will empty later if it may. An item that can't be told from others is
/// left to the user.
std::vector<TrashLedgerEntry> ledgerEntries(const std::vector<CleanedItem>& items,
                                            const AutoCleanTarget& target) {
  const Date now = Date::now();
  std::vector<TrashLedgerEntry> entries;
  for (const CleanedItem& item : items)
    if (item.isRestoreAuthorized())
      entries.push_back({.id = Uuid::random(),
                         .kind = target.kind,
                         .originalPath = item.candidate.url.bytes(),
                         .trashPath = item.destinationURL->bytes(),
                         .identity = *item.restoreSourceIdentity,
                         .sizeBytes = item.candidate.sizeBytes,
                         .trashedAt = now,
                         .isOnlyOutput = true});
  return entries;
}

/// Reasons are short and name no place; a text that looks otherwise stays out of the log.
std::string loggable(const std::string& reason) {
  return reason.contains('/') || reason.size() > 160 ? "reason withheld (unexpected format)" : reason;
}

}  // namespace

AutoCleanRun::AutoCleanRun(const AutoCleanRunner& runner, const AutoCleanConfig& config, Date startedAt,
                           std::optional<Date> lastStart, const std::function<bool()>& shouldStop)
    : runner_(runner),
      store_(runner.store),
      config_(config),
      startedAt_(startedAt),
      lastStart_(lastStart),
      countedDate_(AutoCleanSchedule::countedDate(lastStart, startedAt)),
      shouldStop_(shouldStop),
      mode_(config.disposal == AutoCleanDisposal::deleteImmediately ? CleaningMode::deletePermanently
                                                                    : CleaningMode::moveToTrash),
      history_(runner.store, runner.auditStore) {}

AutoCleanRunSummary AutoCleanRun::perform() {
  if (!history_.settleTallies()) {
    runLog.error(fmt::format("auto-clean leftover tally could not be recorded; {}", stoppedFurtherWork));
    isStopped_ = true;
  }
  update("refresh working folders", stoppedFurtherWork, [&](AutoCleanState& state) {
    state.workingFolders = runner_.mergedWorkingFolders(state.workingFolders);
    return true;
  });
  if (!isStopped_ && !isCutOff()) {
    if (const auto followed = runner_.followUserInTrash(); !followed)
      stopAfter("prune ledger", stoppedFurtherWork, followed.error());
    if (const auto state = store_.loadState())
      cleanTargets(runner_.search(config_, *state, config_.staleBefore(countedDate_), shouldStop_));
  }
  cleaned_.wasCancelled = cleaned_.wasCancelled || wasCutOff_;
  if (!cleaned_.cleanedItems.empty() || !cleaned_.failedItems.empty()) history_.record(cleanEntry());
  purgeTrash();

  const AutoCleanRunSummary result = summary();
  update("write summary", "summary not saved", [&](AutoCleanState& state) {
    state.lastSummary = result;
    if (wasCutOff_) state.lastRunStartedAt = lastStart_;
    return true;
  });
  return result;
}

bool AutoCleanRun::update(std::string_view step, std::string_view consequence,
                          const std::function<bool(AutoCleanState&)>& change) {
  const auto updated = store_.updateState(change);
  if (!updated) stopAfter(step, consequence, updated.error());
  return updated.has_value();
}

void AutoCleanRun::stopAfter(std::string_view step, std::string_view consequence,
                             const AutoCleanStoreError& error) {
  logStateWriteFailure(step, consequence, error);
  isStopped_ = true;
}

void AutoCleanRun::cleanTargets(const AutoCleanSearch& found) {
  using enum AutoCleanSkipReason;
  // The others simply stay, day by day.
  skippedCount_ = countOf(found.skipped, {gitDidNotAnswer, couldNotMeasure});
  readLatelyCount_ = countOf(found.skipped, {readLately});
  std::int64_t room = roomInLedger();  // Nobody else adds to it.
  for (const AutoCleanTarget& target : found.targets) {
    if (isCutOff()) return;
    if (room <= 0) {
      ++postponedCount_;
    } else if (!isStopped_ && stillQualifies(target) && clean(target)) {
      --room;
    } else if (!isInUse(target.candidate.url)) {
      skippedCount_ = saturatingSum(skippedCount_, 1);
    }
  }
}

bool AutoCleanRun::clean(const AutoCleanTarget& target) {
  requested_.push_back(target.candidate);
  AutoCleanPendingCleanAudit attempt = cleanTally();
  attempt.wasCancelled = true;
  const bool isNoted =
      update("record clean attempt start", "target not cleaned; stopped further cleanup and purging",
             [&](AutoCleanState& state) { return replaceTally(state.pendingCleanAudit, attempt, false); });
  if (!isNoted) {
    requested_.pop_back();
    return false;
  }

  CleanResult result = CleaningService().clean({target.candidate}, CleanupScope({target.location}), mode_);
  // Before anything is written down that a power cut could undo.
  for (const CleanedItem& item : result.cleanedItems) settleChanges(item.lastPlace().parent());
  std::vector<TrashLedgerEntry> moved = ledgerEntries(result.cleanedItems, target);
  std::ranges::move(result.cleanedItems, std::back_inserter(cleaned_.cleanedItems));
  std::ranges::move(result.failedItems, std::back_inserter(cleaned_.failedItems));
  cleaned_.wasCancelled = cleaned_.wasCancelled || result.wasCancelled;
  const bool isNothingDone = cleaned_.cleanedItems.empty() && cleaned_.failedItems.empty();
  update("record clean progress",
         "moved items not ledgered and tally not saved; stopped further cleanup and purging",
         [&](AutoCleanState& state) {
           if (!replaceTally(state.pendingCleanAudit, cleanTally(), isNothingDone)) return false;
           // Whoever turned cleanup off meanwhile wants nothing emptied.
           if (!currentConfig()) moved = TrashLedger::handedToUser(std::move(moved));
           std::ranges::move(moved, std::back_inserter(state.ledger));
           return true;
         });
  return true;
}

bool AutoCleanRun::stillQualifies(const AutoCleanTarget& target) {
  const auto config = configAllowing(target);
  if (!config) return false;
  const ExcludedFolders excluded(config->excludedWorkingFolders);
  const bool isFoundAgain = target.kind == AutoCleanTargetKind::xcodeDerivedData
                                ? DerivedDataFinder::stillQualifies(target, excluded, staleBefore(*config))
                                : runner_.workspaceFinder.revalidate(target, excluded, staleBefore(*config));
  // Looking at a large folder takes a while, in which the settings may have changed.
  return isFoundAgain && !isInUse(target.candidate.url) && configAllowing(target);
}

bool AutoCleanRun::isInUse(const Path& folder) {
  // A look at all processes takes as long as several calls of git. Nobody has used the folder for days.
  constexpr std::uint64_t goodFor = 5'000'000'000;
  const std::uint64_t now = Clock::uptime();
  if (!sawPlacesInUseAt_ || now - *sawPlacesInUseAt_ > goodFor) {
    inUse_ = PlacesInUse::now();
    sawPlacesInUseAt_ = now;
  }
  // Nobody may have asked a server for days, or the disk keeps no date of that. Others, such as editors, are
  // in a project all day and need nothing that was built there.
  const auto project = Repositories::around(folder);
  const auto isIn = [](const Path& around) { return [&](const Path& place) { return around.holds(place); }; };
  return std::ranges::any_of(inUse_.places, isIn(folder))
         || (project && std::ranges::any_of(inUse_.foldersOfServers, isIn(*project)));
}

std::optional<AutoCleanConfig> AutoCleanRun::currentConfig() const {
  auto config = store_.loadConfig();
  return config && config->isEnabled ? std::move(config) : std::nullopt;
}

std::optional<AutoCleanConfig> AutoCleanRun::configAllowing(const AutoCleanTarget& target) const {
  auto config = currentConfig();
  const bool isAllowed = config && config->disposal == config_.disposal
                         && config->enabledKinds.contains(target.kind)
                         && !ExcludedFolders(config->excludedWorkingFolders).touch(target.candidate.url)
                         && target.candidate.lastModified.value_or(startedAt_) < staleBefore(*config);
  return isAllowed ? std::move(config) : std::nullopt;
}

Date AutoCleanRun::staleBefore(const AutoCleanConfig& current) const {
  return std::min(config_.staleBefore(countedDate_), current.staleBefore(countedDate_));
}

std::int64_t AutoCleanRun::roomInLedger() const {
  if (mode_ == CleaningMode::deletePermanently) return std::numeric_limits<std::int64_t>::max();
  const auto state = store_.loadState();
  return state ? TrashLedger::roomIn(state->ledger) : 0;
}

CleanupAuditEntry AutoCleanRun::cleanEntry() const {
  return CleanupAuditEntry::ofAutoClean(cleaned_, cleanID_, requested_, mode_, startedAt_);
}

AutoCleanPendingCleanAudit AutoCleanRun::cleanTally() const {
  const CleanupAuditEntry entry = cleanEntry();
  return {.recordID = cleanID_,
          .mode = mode_,
          .requestedItemCount = entry.requestedItemCount,
          .requestedBytes = entry.requestedBytes,
          .succeededItemCount = entry.succeededItemCount,
          .failedItemCount = entry.failedItemCount,
          .affectedBytes = entry.affectedBytes,
          .wasCancelled = entry.wasCancelled,
          .isAffectedBytesLowerBound = entry.isAffectedBytesLowerBound};
}

void AutoCleanRun::purgeTrash() {
  const auto state = mayPurge() ? store_.loadState() : std::nullopt;
  const auto due =
      state ? TrashLedger::dueEntries(state->ledger, countedDate_) : std::vector<TrashLedgerEntry>();
  if (due.empty()) return;
  if (const auto access = TrashedItemPurger::rootAccess(); !access) {
    couldNotOpenTrash_ = true;
    runLog.error(fmt::format("auto-clean trash purge skipped: {}; {} due item(s) left for the next check",
                             loggable(access.error()), due.size()));
    return;
  }
  for (const TrashLedgerEntry& entry : due) {
    if (!mayPurge()) break;
    if (!isStillToBePurged(entry) || isInUse(Path(entry.trashPath))) continue;
    if (TrashLedger::wasUsedSince(entry)) {
      usedSince_.insert(entry.id);
      leftToUser_.insert(entry.id);
    } else {
      purge(entry);
    }
  }
  // Each attempt has noted what came of those before it.
  savePurgeTally(purged_, "record purge tally", "tally of the last attempt kept");
  if (!isEmpty(purged_)) history_.record(CleanupAuditEntry::ofAutoCleanPurge(purged_, {}));
  for (const auto& [reason, count] : purgeFailures_)
    runLog.error(fmt::format("auto-clean trash purge: {} item(s) not emptied ({}); handed to the user", count,
                             loggable(reason)));
  if (goneForGood_.empty() && letGo_.empty() && leftToUser_.empty()) return;
  update("settle ledger", "settled entries stay until the next run", [&](AutoCleanState& stored) {
    std::erase_if(stored.ledger, [&](const auto& entry) { return goneForGood_.contains(entry.id); });
    TrashLedger::letGo(stored, [&](const auto& entry) { return letGo_.contains(entry.id); });
    for (TrashLedgerEntry& entry : stored.ledger) {
      if (leftToUser_.contains(entry.id)) entry.isLeftToUser = true;
      if (usedSince_.contains(entry.id)) entry.isOnlyOutput = false;
    }
    return true;
  });
}

void AutoCleanRun::purge(const TrashLedgerEntry& entry) {
  const std::int64_t bytes = std::max<std::int64_t>(entry.sizeBytes, 0);
  AutoCleanPendingPurgeAudit attempt = purged_;
  attempt.failedItemCount = saturatingSum(attempt.failedItemCount, 1);
  attempt.failedBytes = saturatingSum(attempt.failedBytes, bytes);
  if (!savePurgeTally(attempt, "record purge attempt start",
                      "item not purged; stopped further cleanup and purging"))
    return;

  using enum TrashedItemPurger::Outcome;
  const auto report = purger_.purge(entry.trashItem());
  if (report.outcome == purged) {
    // Before it's written down. Until then the attempt counts as failed, whatever a power cut leaves of it.
    settleChanges(Path(entry.trashPath).parent());
    purged_.purgedItemCount = saturatingSum(purged_.purgedItemCount, 1);
    purged_.purgedBytes = saturatingSum(purged_.purgedBytes, bytes);
    // Nobody can put it back, but they may have copied it before.
    (TrashLedger::mayBeBack(entry) ? letGo_ : goneForGood_).insert(entry.id);
  } else if (report.cause != ItemCause::diskMissing) {  // A disk may come back another day.
    if (report.outcome == failed) {
      purged_ = attempt;
      ++purgeFailures_[report.reason];
    }
    // A purge that was cut off leaves the item changed. It must not be forgotten while it takes up space.
    const bool isChangedItem =
        report.outcome == identityChanged && TrashLedger::stateOf(entry) == TrashedState::changed;
    (report.outcome == failed || isChangedItem ? leftToUser_ : letGo_).insert(entry.id);
  }
}

bool AutoCleanRun::isStillToBePurged(const TrashLedgerEntry& entry) const {
  const auto state = store_.loadState();
  if (!state) return false;
  const auto stored = std::ranges::find(state->ledger, entry.id, &TrashLedgerEntry::id);
  // The volume may come back another day. What was taken back during this run is noted in the next one.
  const TrashedState found = TrashLedger::stateOf(entry);
  return stored != state->ledger.end() && !stored->isLeftToUser && isInTrash(found);
}

bool AutoCleanRun::savePurgeTally(const AutoCleanPendingPurgeAudit& tally, std::string_view step,
                                  std::string_view consequence) {
  return update(step, consequence, [&](AutoCleanState& state) {
    return replaceTally(state.pendingPurgeAudit, tally, isEmpty(tally));
  });
}

AutoCleanRunSummary AutoCleanRun::summary() const {
  AutoCleanRunSummary summary = {
      .finishedAt = Date::now(),
      .purgedCount = purged_.purgedItemCount,
      .purgedBytes = purged_.purgedBytes,
      .skippedCount = skippedCount_,
      .readLatelyCount = readLatelyCount_,
      .postponedCount = postponedCount_,
      .failedCount = purged_.failedItemCount + std::ssize(cleaned_.failedItems),
      .couldNotPurgeTrash = purged_.failedItemCount > 0,
      .couldNotOpenTrash = couldNotOpenTrash_,
  };
  const bool isTrashed = mode_ == CleaningMode::moveToTrash;
  (isTrashed ? summary.trashedCount : summary.deletedCount) = std::ssize(cleaned_.cleanedItems);
  (isTrashed ? summary.trashedBytes : summary.deletedBytes) = cleaned_.cleanedBytes();
  return summary;
}
