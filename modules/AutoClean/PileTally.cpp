#include "AutoClean/PileTally.h"

#include <algorithm>
#include <array>
#include <set>

#include "foundation/FolderWalk.h"
#include "foundation/Numbers.h"
#include "text/Texts.h"

namespace {

constexpr std::array<std::string_view, 16> deliverableExtensions = {
    "xcarchive", "dmg", "pkg", "ipa",  "app",     "apk", "aab",   "msi",
    "appimage",  "deb", "rpm", "snap", "flatpak", "whl", "crate", "gem"};

constexpr std::array<std::string_view, 10> proofExtensions = {
    "asc", "sig", "minisig", "md5", "sha1", "sha256", "sha512", "md5sum", "sha256sum", "sha512sum"};

/// What git has no part in. Their own programs may not be installed, so nobody can be asked what is new.
constexpr std::array<std::string_view, 3> otherRepositoryNames = {".hg", ".jj", ".svn"};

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

/// Whether `head` is that of a repository without a working tree, such as one that people push to.
bool isOfBareRepository(const Path& head) {
  const Path folder = head.parent();
  return folder.name() != ".git" && folderExists(folder / "objects") && folderExists(folder / "refs");
}

bool isRepositoryOfItsOwnKind(const FolderWalk::Entry& entry) {
  const std::string_view name = entry.name();
  if (entry.status().isFolder()) return isOneOf(otherRepositoryNames, name);
  // A file of this name leads to a repository that lies elsewhere.
  return name == ".git" || (name == "HEAD" && isOfBareRepository(entry.path()));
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

/// Finds out when a file was last read that lies in no working tree. Whether a folder is one may show only
/// after its files.
class ReadingSearch {
 public:
  void look(const FolderWalk::Entry& entry) {
    leaveTo(entry.level());
    way_.resize(static_cast<size_t>(entry.level()));
    Folder& around = way_.back();
    around.isWorkingTree |= entry.name() == ".git";
    // Programs for backups read this one in every folder, to find out whether to leave it out.
    if (entry.status().isFile() && entry.name() != "CACHEDIR.TAG")
      around.latest = std::max(around.latest, std::optional(entry.status().accessed));
  }
  std::optional<Date> latest() {
    leaveTo(1);
    return way_.empty() || way_[0].isWorkingTree ? std::nullopt : way_[0].latest;
  }

 private:
  struct Folder {
    std::optional<Date> latest = {};
    bool isWorkingTree = false;
  };

  void leaveTo(int level) {
    while (std::ssize(way_) > level) {
      const Folder left = way_.back();
      way_.pop_back();
      if (!left.isWorkingTree) way_.back().latest = std::max(way_.back().latest, left.latest);
    }
  }

  std::vector<Folder> way_;  ///< From the walked folder to that of the last entry.
};

}  // namespace

PileTally PileTally::measure(const Path& folder) {
  PileTally tally;
  ReleaseSearch releases;
  ReadingSearch readings;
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
    if (entry.name() == ".git" && status.isFolder()) tally.repositories.push_back(entry.path().parent());
    tally.holdsDeliverable = tally.holdsDeliverable || isOneOf(deliverableExtensions, extensionOf(name))
                             || isRepositoryOfItsOwnKind(entry);
    releases.look(entry, name);
    readings.look(entry);
    tally.latestArrival = std::max(tally.latestArrival, std::optional(status.changed));
    if (entry.isOnOtherVolume()) tally.isComplete = false;
    if (!status.isFile()) continue;
    tally.newestModification = std::max(tally.newestModification, std::optional(status.modified));
    if (status.linkCount > 1 && !linkedFiles.emplace(status.device, status.inode).second) continue;
    if (!exactSum(tally.bytes, status.allocatedSize)) tally.isComplete = false;
    tally.bytes = saturatingSum(tally.bytes, status.allocatedSize);
  }
  tally.holdsDeliverable = tally.holdsDeliverable || releases.hasFound();
  tally.latestReading = readings.latest();
  return tally;
}
