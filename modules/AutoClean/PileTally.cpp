#include "AutoClean/PileTally.h"

#include <algorithm>
#include <array>
#include <set>

#include "CleanerCore/Safety/CleanupValidation.h"
#include "CleanerCore/Safety/Repositories.h"
#include "foundation/FolderWalk.h"
#include "foundation/Numbers.h"
#include "text/Texts.h"

namespace {

constexpr std::array<std::string_view, 17> deliverableExtensions = {
    "xcarchive", "dmg", "iso", "pkg",  "ipa",     "app", "apk",   "aab", "msi",
    "appimage",  "deb", "rpm", "snap", "flatpak", "whl", "crate", "gem"};

constexpr std::array<std::string_view, 10> proofExtensions = {
    "asc", "sig", "minisig", "md5", "sha1", "sha256", "sha512", "md5sum", "sha256sum", "sha512sum"};

bool isOneOf(const auto& names, std::string_view name) {
  return std::ranges::find(names, name) != names.end();
}

// Names come in lower case.

std::string_view extensionOf(std::string_view name) {
  const size_t dot = name.rfind('.');
  return dot == name.npos || dot == 0 ? "" : name.substr(dot + 1);
}

/// Whether a name is that of a signature or of checksums, which people make for what they give to others.
bool isProof(std::string_view name) {
  return isOneOf(proofExtensions, extensionOf(name)) || name.contains("checksums")
         || name.contains("sha256sums") || name.contains("sha512sums");
}

/// Finds archives that lie beside their checksums or signatures: they were made for others.
class ReleaseSearch {
 public:
  void look(const FolderWalk::Entry& entry, std::string_view name) {
    if (!entry.status().isFile()) return;
    if (isProof(name)) {
      withProofs_.insert(entry.path().parent());
    } else if (name.contains(".tar.")) {
      withArchives_.insert(entry.path().parent());
    }
  }
  bool hasFound() const {
    return std::ranges::any_of(withArchives_,
                               [&](const Path& folder) { return withProofs_.contains(folder); });
  }

 private:
  std::set<Path> withArchives_, withProofs_;
};

}  // namespace

PileTally PileTally::measure(const Path& folder) {
  PileTally tally = {.names = BuiltNames(folder)};
  ReleaseSearch releases;
  std::set<std::pair<std::uint64_t, std::uint64_t>> linkedFiles;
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
    const std::string name = lowercased(entry.name());
    tally.holdsDeliverable = tally.holdsDeliverable || isOneOf(deliverableExtensions, extensionOf(name))
                             || Repositories::areOthersMarkedBy(name);
    releases.look(entry, name);
    tally.names.look(entry);
    tally.latestArrival = std::max(tally.latestArrival, std::optional(status.changed));
    if (entry.isOnOtherVolume() || (status.isFolder() && isLocked(entry))) tally.isComplete = false;
    if (!status.isFile()) continue;
    tally.newestModification = std::max(tally.newestModification, std::optional(status.modified));
    // Programs for backups read this one in every folder, to find out whether to leave it out.
    if (name != "cachedir.tag")
      tally.latestReading = std::max(tally.latestReading, std::optional(status.accessed));
    if (status.linkCount > 1 && !linkedFiles.emplace(status.device, status.inode).second) continue;
    if (!exactSum(tally.bytes, status.allocatedSize)) tally.isComplete = false;
    tally.bytes = saturatingSum(tally.bytes, status.allocatedSize);
    tally.contentBytes = saturatingSum(tally.contentBytes, status.size);
  }
  tally.holdsDeliverable = tally.holdsDeliverable || releases.hasFound();
  return tally;
}
