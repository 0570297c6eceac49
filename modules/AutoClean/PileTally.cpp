#include "AutoClean/PileTally.h"

#include <algorithm>
#include <array>
#include <set>

#include "AgentSpaceNotice/Probes/RepositoryPlaces.h"
#include "CleanerCore/Safety/CleanupValidation.h"
#include "CleanerCore/Safety/Repositories.h"
#include "foundation/Files.h"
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

/// Whether the file holds a repository, as `git bundle` writes it. Some tools call their output like that,
/// too.
bool isGitBundle(const FolderWalk::Entry& entry) {
  if (!entry.status().isFile() || !entry.name().ends_with(".bundle")) return false;
  std::array<char, 16> start = {};
  const auto file = files::openUnchanged(entry.path(), entry.status());
  return file && files::readAt(*file, 0, start)
         && std::string_view(start.data(), start.size()).ends_with(" git bundle\n");
}

/// Whether `entry` is of a repository to which people send their work with Subversion.
bool isOfSubversionServer(const FolderWalk::Entry& entry) {
  return entry.name() == "fs-type" && entry.path().parent().name() == "db";
}

/// Whether `entry` belongs to a repository that git can't be asked about. The programs of others may not be
/// installed.
bool isOfForeignRepository(const FolderWalk::Entry& entry, std::string_view name) {
  return Repositories::areOthersMarkedBy(name) || isOfSubversionServer(entry) || isGitBundle(entry);
}

/// Finds git's repositories, and tells those with a working tree from others.
class RepositorySearch {
 public:
  explicit RepositorySearch(const Path& searched) : searched_(searched) {}

  void look(const FolderWalk::Entry& entry) {
    if (entry.name() == "HEAD") return lookAtHead(entry.path().parent());
    if (entry.name() != ".git") return;
    if (!entry.status().isFolder() && !lookBehind(entry.path())) return;
    workingTrees_.push_back(entry.path().parent());
  }
  /// The top folders of the working trees whose repositories lie here, too.
  const std::vector<Path>& workingTrees() const { return workingTrees_; }
  /// Whether there is a working tree whose repository lies elsewhere, or a repository without one, such as
  /// one that people push to.
  bool hasFoundHalf() const { return leadsElsewhere_ || !std::ranges::includes(withTree_, bare_); }

 private:
  void lookAtHead(const Path& folder) {
    if (folder.name() != ".git" && folderExists(folder / "objects") && folderExists(folder / "refs"))
      bare_.insert(folder);
  }
  /// False when a submodule's repository isn't here.
  bool lookBehind(const Path& file) {
    const auto repository = repositoryBehind(file);
    const bool isHere = repository && searched_.strictlyHolds(*repository);
    if (isHere) withTree_.insert(*repository);
    leadsElsewhere_ |= !isHere;
    return isHere;
  }

  const Path& searched_;
  std::vector<Path> workingTrees_;
  std::set<Path> bare_, withTree_;
  bool leadsElsewhere_ = false;
};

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

/// Finds out when a file was last read. Whoever asks git what is new makes it read a working tree, but its
/// own files, too: that doesn't count. Whether a folder is a working tree may show only after its files.
class ReadingSearch {
 public:
  void look(const FolderWalk::Entry& entry) {
    leaveTo(entry.level());
    way_.resize(static_cast<size_t>(entry.level()));
    Folder& around = way_.back();
    around.isAtGit = entry.name() == ".git";
    // Programs for backups read this one in every folder, to find out whether to leave it out.
    if (entry.status().isFile() && entry.name() != "CACHEDIR.TAG") around.add(entry.status().accessed);
  }
  std::optional<Date> latest() {
    leaveTo(1);
    return way_.empty() ? std::nullopt : way_[0].latestButForGit();
  }

 private:
  struct Folder {
    std::optional<Date> latest = {};
    std::optional<Date> latestOfGit = {};  ///< When a file of git's own was last read.
    bool isAtGit = false;                  ///< The last entry was ".git".

    void add(std::optional<Date> reading) {
      auto& known = isAtGit ? latestOfGit : latest;
      known = std::max(known, reading);
    }
    std::optional<Date> latestButForGit() const {
      // Most disks note only one reading a day.
      constexpr double day = 24 * 60 * 60;
      return latestOfGit && latest <= *latestOfGit + day ? std::nullopt : latest;
    }
  };

  void leaveTo(int level) {
    while (std::ssize(way_) > level) {
      const Folder left = way_.back();
      way_.pop_back();
      way_.back().add(left.latestButForGit());
    }
  }

  std::vector<Folder> way_;  ///< From the walked folder to that of the last entry.
};

}  // namespace

PileTally PileTally::measure(const Path& folder) {
  PileTally tally;
  ReleaseSearch releases;
  ReadingSearch readings;
  RepositorySearch repositories(folder);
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
                             || isOfForeignRepository(entry, name);
    releases.look(entry, name);
    readings.look(entry);
    repositories.look(entry);
    tally.ownFiles.look(entry);
    tally.holdsPipe |= status.kind == FileStatus::Kind::other;
    tally.latestArrival = std::max(tally.latestArrival, std::optional(status.changed));
    if (entry.isOnOtherVolume() || (status.isFolder() && isLocked(entry))) tally.isComplete = false;
    if (!status.isFile()) continue;
    tally.newestModification = std::max(tally.newestModification, std::optional(status.modified));
    if (status.linkCount > 1 && !linkedFiles.emplace(status.device, status.inode).second) continue;
    if (!exactSum(tally.bytes, status.allocatedSize)) tally.isComplete = false;
    tally.bytes = saturatingSum(tally.bytes, status.allocatedSize);
    tally.contentBytes = saturatingSum(tally.contentBytes, status.size);
  }
  tally.holdsDeliverable = tally.holdsDeliverable || releases.hasFound() || repositories.hasFoundHalf();
  tally.repositories = repositories.workingTrees();
  tally.latestReading = readings.latest();
  return tally;
}
