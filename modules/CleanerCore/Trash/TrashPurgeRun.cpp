#include "CleanerCore/Trash/TrashPurgeRun.h"

TrashPurgeResult TrashPurgeRun::run(const std::vector<TrashItem>& items) {
  using Outcome = TrashedItemPurger::Outcome;
  TrashPurgeResult result = {.requested = items};
  const TrashTreeRemover remover(shouldStop, noteFiles);
  std::int64_t done = 0;
  for (const TrashItem& item : items) {
    result.wasStopped = shouldStop();
    if (result.wasStopped) break;
    auto report = purger.purge(item, remover);
    if (report.outcome == Outcome::purged) {
      result.purged.push_back(item);
    } else if (report.outcome == Outcome::failed) {
      result.failed.push_back({item, std::move(report.reason), std::move(report.remainingIdentity),
                               report.isPartlyDeleted, report.interruption, report.cause});
    } else {
      result.leftAlone.push_back(item);
    }
    progress(++done, std::ssize(items));
    result.wasStopped = report.interruption == TrashRemovalInterruption::stopped;
    if (result.wasStopped) break;
  }
  return result;
}
