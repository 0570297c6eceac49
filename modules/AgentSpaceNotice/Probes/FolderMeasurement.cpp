#include "AgentSpaceNotice/Probes/FolderMeasurement.h"

#include "foundation/Numbers.h"

FolderMeasurement FolderMeasurement::measure(const Path& folder, Date deadline, const ProbeClock& now,
                                             const std::function<void(const FolderWalk::Entry&)>& look) {
  FolderMeasurement result;
  const auto goOnWithGap = [&](const FileError&) {
    result.isComplete = false;
    return AfterError::goOn;
  };
  // An agent waits, and a disk that wasn't read lately answers several threads in half the time. The folders
  // beside this one are measured meanwhile, so it takes no more of them.
  auto walk = FolderWalk::of(folder, {.threads = 4, .onError = goOnWithGap});
  if (!walk) result.isComplete = false;
  while (const FolderWalk::Entry* entry = walk ? walk->next() : nullptr) {
    if (now() >= deadline) {
      result.isComplete = false;
      break;
    }
    if (entry->isOnOtherVolume()) {
      result.crossesVolume = true;
      break;
    }
    result.add(entry->status());
    look(*entry);
  }
  return result;
}

void FolderMeasurement::add(const FileStatus& item) {
  if (!item.isFile()) return;
  bytes = saturatingSum(bytes, item.allocatedSize);
  if (!newestModification || item.modified > *newestModification) newestModification = item.modified;
}
