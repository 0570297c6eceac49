#include "foundation/FolderWalk.h"

#include <fcntl.h>
#include <sys/resource.h>

#include "foundation/FolderReading.h"
#include "foundation/HeldItem.h"
#include "foundation/Volume.h"

using namespace folderReading;

namespace {

/// Several readers keep all other programs waiting for a disk that turns. That is for work that somebody
/// waits for.
bool mustReadAlone(const Descriptor& folder, const FileStatus& status) {
  const bool isForSomebody = getpriority(PRIO_PROCESS, 0) <= 0;  // That of this thread.
  if (isForSomebody) return false;
  const auto volume = Volume::holdingDescriptor(folder.get(), status);
  return volume && volume->isTurning;
}

}  // namespace

struct FolderWalk::State {
  State(FolderWalkOptions options_, Handle walked_, const FileStatus& status)
      : walked(std::move(walked_)), options(std::move(options_)), rules(options, status) {
    if (options.threads > 1) ahead.emplace(options.threads, rules, folders);
  }
  ~State() { stop(); }

  /// Goes into a folder or its next part; gives the error number when it cannot be read, else 0.
  int enter(std::shared_ptr<Folder> folder, std::shared_ptr<Listing> listing) {
    here = {};
    if (ahead) {
      if (!listing) listing = ahead->add(std::move(folder));
      ahead->finish(listing);
    } else {
      listing = std::make_shared<Listing>(std::move(folder));
      here.handle = listing->readNames(folders);
    }
    const int error = listing->error;
    if (!error) levels.push_back(std::move(listing));
    return error;
  }

  /// Goes below the last entry, or past it. Returns whether the walk goes on.
  bool leaveEntry() {
    Item* last = std::exchange(item, nullptr);
    if (!last) return true;
    auto below = std::move(last->below);
    if (!entry.isToBeEntered_) {
      if (below) ahead->drop(std::move(below));
      return true;
    }
    auto folder =
        below ? below->folder
              : std::make_shared<Folder>(levels.back()->folder, std::string(entry.name_), *last->status);
    const int error = enter(folder, std::move(below));
    return !error || report(error, folder->path());
  }

  /// Goes on with the rest of the innermost folder, else with the one above it. Returns as `leaveEntry`.
  bool leaveListing() {
    const auto rest = std::move(levels.back()->rest);
    levels.pop_back();
    here = {};
    if (!rest) return true;
    const int error = enter(rest->folder, rest);
    return !error || report(error, rest->folder->path());
  }

  /// Leaves the innermost folder before its end.
  void leaveEarly() {
    Listing& listing = *levels.back();
    for (; ahead && listing.next < listing.items.size(); ++listing.next)
      if (auto& below = listing.items[listing.next].below) ahead->drop(std::move(below));
    if (listing.rest) ahead->drop(std::move(listing.rest));
    levels.pop_back();
    here = {};
  }

  Item& read(Listing& listing, size_t index) {
    if (ahead) return listing.items[index];
    listing.items.clear();
    return listing.items.emplace_back(listing.names[index], *listing.folder, here.handle);
  }

  /// Makes the innermost folder's items readable again after the walk was further down; as `enter`.
  int reopen() {
    if (ahead || here.handle) return 0;
    auto handle = folders.open(*levels.back()->folder);
    if (!handle) return handle.error().code;
    here.handle = *std::move(handle);
    return 0;
  }

  /// Lets go of everything from the innermost folder outwards. The other way round each would take the
  /// one above it along, one call inside the other, and deep trees would exhaust the stack.
  void stop() {
    ahead.reset();
    here = {};
    while (!levels.empty()) levels.pop_back();
  }

  /// Whether the walk goes on after `error`.
  bool report(int error, const Path& path) {
    if (error == ENOENT || !options.onError) return true;  // It vanished: there's nothing to read.
    if (options.onError({error, path}) == AfterError::goOn) return true;
    stop();
    return false;
  }

  const Path& folderPath() const {
    if (!here.path) here.path = levels.back()->folder->path();
    return *here.path;
  }

  const Handle walked;  ///< Stays open: all others are found from here.
  const FolderWalkOptions options;
  const Rules rules;
  OpenFolders folders;
  std::optional<ReadAhead> ahead;

  std::vector<std::shared_ptr<Listing>> levels;  ///< The folders that the walk is in.
  /// What is known of the innermost one. For all of them together it could be too much.
  struct Here {
    Handle handle = {};
    std::optional<Path> path = {};
  };
  mutable Here here;

  Entry entry;
  Item* item = nullptr;  ///< What the entry shows.
};

Path FolderWalk::Entry::path() const {
  return walk_->folderPath() / name_;
}

const FolderNames& FolderWalk::Entry::namesAround() const {
  return *walk_->levels.back()->allNames;
}

std::expected<FolderWalk, FileError> FolderWalk::of(const Path& folder, FolderWalkOptions options) {
  std::string path = folder.bytes();
  while (path.size() > 1 && path.ends_with('/')) path.pop_back();  // With it the system follows a link.
  auto opened = Descriptor::openFolder(Path(path));
  if (!opened) return std::unexpected(opened.error());
  return of(*std::move(opened), Path(std::move(path)), std::move(options));
}

std::expected<FolderWalk, FileError> FolderWalk::of(const HeldItem& folder, FolderWalkOptions options) {
  auto opened = Descriptor::openFolder(".", folder.descriptor().get());
  if (!opened) return std::unexpected(FileError{opened.error().code, folder.path()});
  return of(*std::move(opened), folder.path(), std::move(options));
}

std::expected<FolderWalk, FileError> FolderWalk::of(Descriptor folder, const Path& path,
                                                    FolderWalkOptions options) {
  const auto status = FileStatus::ofDescriptor(folder.get());
  if (!status) return std::unexpected(FileError{status.error().code, path});

  if (options.threads > 1 && mustReadAlone(folder, *status)) options.threads = 1;
  auto mountPoints = options.entersOtherVolumes ? std::vector<Path>() : mountPointsBelow(folder.get());
  auto state = std::make_unique<State>(std::move(options),
                                       std::make_shared<const Descriptor>(std::move(folder)), *status);
  auto walked = std::make_shared<Folder>(path.bytes(), *status, std::move(mountPoints));
  walked->handle = state->walked;
  if (const int error = state->enter(std::move(walked), nullptr))
    return std::unexpected(FileError{error, path});
  return FolderWalk(std::move(state));
}

FolderWalk::FolderWalk(std::unique_ptr<State> state) : state_(std::move(state)) {}
FolderWalk::FolderWalk(FolderWalk&&) noexcept = default;
FolderWalk& FolderWalk::operator=(FolderWalk&&) noexcept = default;
FolderWalk::~FolderWalk() = default;

void FolderWalk::returnTo(int level) {
  State& walk = *state_;
  if (std::cmp_greater_equal(walk.levels.size(), level)) {
    walk.entry.skipDescendants();
    walk.leaveEntry();
  }
  while (std::cmp_greater(walk.levels.size(), level)) walk.leaveEarly();
}

FolderWalk::Entry* FolderWalk::nextBelow(int level) {
  State& walk = *state_;
  if (!walk.leaveEntry()) return nullptr;
  while (std::cmp_greater(walk.levels.size(), level)) {
    Listing& listing = *walk.levels.back();
    if (listing.next == listing.names.size()) {
      if (!walk.leaveListing()) return nullptr;
      continue;
    }
    if (const int error = walk.reopen()) {
      listing.next = listing.names.size();
      if (!walk.report(error, walk.folderPath())) return nullptr;
      continue;
    }
    const size_t index = listing.next++;
    const char* name = listing.names[index];
    if (walk.rules.leavesOut(name)) continue;
    Item& item = walk.read(listing, index);
    if (!item.status) {
      if (!walk.report(item.status.error().code, walk.folderPath() / name)) return nullptr;
      continue;
    }

    walk.item = &item;
    Entry& entry = walk.entry;
    entry.walk_ = &walk;
    entry.name_ = name;
    entry.status_ = &*item.status;
    entry.level_ = listing.folder->level + 1;
    const FileStatus& folder = listing.folder->status;
    entry.isOnOtherVolume_ = walk.rules.isOnOtherVolume(folder) || !item.status->isOnVolumeOf(folder);
    entry.isToBeEntered_ =
        walk.ahead ? item.below != nullptr : walk.rules.enters(*listing.folder, name, *item.status);
    return &entry;
  }
  return nullptr;
}
