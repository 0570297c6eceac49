#pragma once

#include <set>

#include "AutoClean/AutoCleanHistory.h"
#include "AutoClean/AutoCleanRunner.h"
#include "AutoClean/AutoCleanTarget.h"
#include "CleanerCore/Model/CleanResult.h"
#include "CleanerCore/Trash/TrashedItemPurger.h"
#include "foundation/RunningProcess.h"

/// One run of automatic cleanup, whose start is noted already.
///
/// It looks at every item and at the settings anew before it touches anything, so what the user changes
/// meanwhile counts from the next item on. A single item that can't be handled stops nothing; a state that
/// can't be written ends all moving and deleting.
class AutoCleanRun {
 public:
  /// `lastStart` is that of the run before.
  AutoCleanRun(const AutoCleanRunner& runner, const AutoCleanConfig& config, Date startedAt,
               std::optional<Date> lastStart, const std::function<bool()>& shouldStop);

  AutoCleanRunSummary perform();

 private:
  /// Changes the state. After a failure the run touches nothing more.
  bool update(std::string_view step, std::string_view consequence,
              const std::function<bool(AutoCleanState&)>& change);
  void stopAfter(std::string_view step, std::string_view consequence, const AutoCleanStoreError& error);

  /// Asked only while there is more to do: then the run ends without having come to everything.
  bool isCutOff() { return wasCutOff_ = wasCutOff_ || shouldStop_(); }

  void cleanTargets(const AutoCleanSearch& found);
  /// False when the target was left alone.
  bool clean(const AutoCleanTarget& target);
  bool stillQualifies(const AutoCleanTarget& target);
  /// Whether a program runs from the folder, works in it or has something in it open, or whether a server
  /// runs in the project around it.
  bool isInUse(const Path& folder);
  /// The settings as they are now, if cleanup is on.
  std::optional<AutoCleanConfig> currentConfig() const;
  /// The same, if they let this run clean up the target.
  std::optional<AutoCleanConfig> configAllowing(const AutoCleanTarget& target) const;
  /// What had to be unchanged since then: a longer age counts at once, a shorter one from the next run on.
  Date staleBefore(const AutoCleanConfig& current) const;
  /// How many more things may be moved and emptied later.
  std::int64_t roomInLedger() const;
  CleanupAuditEntry cleanEntry() const;
  AutoCleanPendingCleanAudit cleanTally() const;

  void purgeTrash();
  void purge(const TrashLedgerEntry& entry);
  bool mayPurge() { return !isStopped_ && !isCutOff() && currentConfig(); }
  bool isStillToBePurged(const TrashLedgerEntry& entry) const;
  /// Stores the tally, or removes it while there is nothing to tell.
  bool savePurgeTally(const AutoCleanPendingPurgeAudit& tally, std::string_view step,
                      std::string_view consequence);

  AutoCleanRunSummary summary() const;

  const AutoCleanRunner& runner_;
  const AutoCleanStore& store_;
  const AutoCleanConfig config_;
  const Date startedAt_;
  const std::optional<Date> lastStart_;
  const Date countedDate_;
  const std::function<bool()>& shouldStop_;
  const CleaningMode mode_;
  AutoCleanHistory history_;
  bool isStopped_ = false;
  bool wasCutOff_ = false;

  const Uuid cleanID_ = Uuid::random();
  std::vector<CleanupCandidate> requested_;
  CleanResult cleaned_;
  std::int64_t skippedCount_ = 0, readLatelyCount_ = 0, postponedCount_ = 0;

  PlacesInUse inUse_;
  std::optional<std::uint64_t> sawPlacesInUseAt_;

  AutoCleanPendingPurgeAudit purged_ = {.recordID = Uuid::random()};
  std::map<std::string, std::int64_t> purgeFailures_;  ///< How many there were of each reason.
  /// Ledger entries: what nobody can have any more, what people may have put back, what they are to empty,
  /// and what of this has got files in the Trash.
  std::set<Uuid> goneForGood_, letGo_, leftToUser_, usedSince_;
  bool couldNotOpenTrash_ = false;
  TrashedItemPurger purger_{TrashedItemPurger::SymbolicLinkHandling::refuse};
};
