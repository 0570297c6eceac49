#include "AutoClean/PileTally.h"

#include <algorithm>
#include <array>

#include "foundation/FolderWalk.h"
#include "foundation/Numbers.h"
#include "text/Texts.h"

namespace {

constexpr std::array<std::string_view, 11> deliverableExtensions = {
    "xcarchive", "dmg", "pkg", "ipa", "app", "apk", "aab", "msi", "appimage", "deb", "rpm"};

bool isDeliverableName(std::string_view name) {
  const size_t dot = name.rfind('.');
  if (dot == name.npos || dot == 0) return false;
  return std::ranges::find(deliverableExtensions, lowercased(name.substr(dot + 1)))
         != deliverableExtensions.end();
}

}  // namespace

PileTally PileTally::measure(const Path& folder) {
  PileTally tally;
  const auto miss = [&](const FileError&) {
    tally.isComplete = false;
    return AfterError::goOn;
  };
  auto walk = FolderWalk::of(folder, {.threads = FolderWalk::mostThreads, .onError = miss});
  if (!walk) return {.isComplete = false};
  for (const FolderWalk::Entry& entry : *walk) {
    if (tally.readItemCount == maximumItemCount) {
      tally.isComplete = false;
      break;
    }
    ++tally.readItemCount;
    const FileStatus& status = entry.status();
    const bool isRepository = entry.name() == ".git";
    if (isRepository && status.isFolder()) tally.repositories.push_back(entry.path().parent());
    tally.holdsDeliverable =
        tally.holdsDeliverable || isDeliverableName(entry.name()) || (isRepository && !status.isFolder());
    if (entry.isOnOtherVolume()) tally.isComplete = false;
    if (!status.isFile()) continue;
    if (!exactSum(tally.bytes, status.allocatedSize)) tally.isComplete = false;
    tally.bytes = saturatingSum(tally.bytes, status.allocatedSize);
    tally.newestModification = std::max(tally.newestModification, std::optional(status.modified));
  }
  return tally;
}
