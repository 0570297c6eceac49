#include "foundation/FolderWalk.h"

#include <array>
#include <atomic>
#include <condition_variable>
#include <fcntl.h>
#include <list>
#include <mutex>
#include <span>
#include <system_error>
#include <thread>
#include <vector>

#include "foundation/Descriptor.h"
#include "foundation/FolderNames.h"
#include "foundation/HeldItem.h"
#include "foundation/Packages.h"

namespace {

using Handle = std::shared_ptr<const Descriptor>;

/// Where a folder is: its name in the folder above it, up to the walked one.
struct Folder {
  Folder(std::shared_ptr<Folder> above, std::string name_, const FileStatus& status_)
      : parent(std::move(above)),
        name(std::move(name_)),
        status(status_),
        level(parent ? parent->level + 1 : 0) {}

  Path path() const {
    std::vector<const Folder*> way;
    for (const Folder* folder = this; folder; folder = folder->parent.get()) way.push_back(folder);
    std::string path = way.back()->name;
    for (auto folder = way.rbegin() + 1; folder != way.rend(); ++folder) {
      if (!path.ends_with('/')) path += '/';
      path += (*folder)->name;
    }
    return Path(std::move(path));
  }

  const std::shared_ptr<Folder> parent;  ///< None above the walked folder.
  const std::string name;                ///< The whole path of the walked folder.
  const FileStatus status;
  const int level;
  std::weak_ptr<const Descriptor> handle;  ///< Belongs to `OpenFolders`; the walked folder's stays open.
};

/// Opens folders, each from the one above it, and keeps the latest ones open. One that is needed
/// again later is opened again, so that no depth of nesting takes more descriptors.
class OpenFolders {
 public:
  std::expected<Handle, FileError> open(Folder& folder) {
    std::vector<Folder*> closed;
    Handle handle;
    {
      const std::lock_guard lock(mutex_);
      for (Folder* each = &folder; !(handle = each->handle.lock()); each = each->parent.get())
        closed.push_back(each);
    }
    for (; !closed.empty(); closed.pop_back()) {
      auto opened = openIn(*handle, *closed.back());
      if (!opened) return opened;
      handle = *std::move(opened);
      keep(handle, *closed.back());
    }
    return handle;
  }

 private:
  static std::expected<Handle, FileError> openIn(const Descriptor& parent, const Folder& folder) {
    auto opened = Descriptor::openFolder(folder.name.c_str(), parent.get());
    if (!opened) return std::unexpected(opened.error());
    // Another folder or a mount may have taken the place of the one that was handed out.
    const auto status = FileStatus::ofDescriptor(opened->get());
    if (!status) return std::unexpected(status.error());
    if (!status->isSameItemAs(folder.status) || !status->isOnSameVolumeAs(folder.status))
      return std::unexpected(FileError{ESTALE});
    return std::make_shared<const Descriptor>(*std::move(opened));
  }

  void keep(Handle handle, Folder& folder) {
    const std::lock_guard lock(mutex_);
    folder.handle = handle;
    latest_[next_++ % latest_.size()].swap(handle);  // The one pushed out is closed after the lock.
  }

  std::mutex mutex_;
  std::array<Handle, 64> latest_;
  size_t next_ = 0;
};

struct Listing;

/// What the system said about one name.
struct Item {
  Item() = default;
  Item(const char* name, const Handle& folder) : status(FileStatus::ofEntry(name, folder->get())) {}

  std::expected<FileStatus, FileError> status = {};
  std::shared_ptr<Listing> below = {};  ///< When it's a folder that is being read ahead.
};

/// What lies in one folder, or in a part of it.
struct Listing {
  explicit Listing(std::shared_ptr<Folder> folder_) : folder(std::move(folder_)) {}

  std::shared_ptr<Folder> folder;
  std::shared_ptr<const FolderNames> allNames;
  std::span<const char* const> names;
  int error = 0;                  ///< Why there are no names.
  std::vector<Item> items;        ///< One for each name when read ahead, else just the latest.
  size_t next = 0;                ///< The first name that was not handed out yet.
  std::shared_ptr<Listing> rest;  ///< The names after these.

  // Belongs to `ReadAhead`.
  enum class State { waiting, beingRead, ready, dropped } state = State::waiting;
  std::list<std::shared_ptr<Listing>>::iterator place = {};
};

/// The rules of a walk, as each of its threads needs them.
class Rules {
 public:
  Rules(const FolderWalkOptions& options, const FileStatus& walked) : options_(options), walked_(walked) {}

  bool leavesOut(const char* name) const { return options_.skipsHidden && name[0] == '.'; }
  bool isOnOtherVolume(const FileStatus& status) const { return !status.isOnSameVolumeAs(walked_); }
  /// Whether the walk goes below the item called `name` in `folder`.
  bool enters(const Folder& folder, const char* name, const FileStatus& status) const {
    return status.isFolder() && !options_.isShallow &&
           (options_.entersOtherVolumes || !isOnOtherVolume(status)) &&
           !(options_.skipsPackageContents && isPackageName(name)) &&
           (!options_.enters || options_.enters(folder.path() / name, folder.level + 1));
  }

 private:
  const FolderWalkOptions& options_;
  const FileStatus walked_;
};

/// Opens the folder and reads its names unless they are known; gives nothing when that failed.
Handle readNames(Listing& listing, OpenFolders& folders) {
  auto handle = folders.open(*listing.folder);
  if (handle && !listing.allNames) {
    if (auto names = FolderNames::in((*handle)->get())) {
      listing.allNames = std::make_shared<const FolderNames>(*std::move(names));
      listing.names = {listing.allNames->begin(), listing.allNames->end()};
    } else {
      handle = std::unexpected(names.error());
    }
  }
  if (handle) return *std::move(handle);
  listing.error = handle.error().code;
  listing.names = {};
  return {};
}

/// Reads folders before the walk comes to them: always those first that it comes to first, and never so
/// many that much memory is taken.
class ReadAhead {
 public:
  ReadAhead(int threads, const Rules& rules, OpenFolders& folders)
      : maximumHelpers_(threads - 1), rules_(rules), folders_(folders) {}

  ~ReadAhead() {
    {
      const std::lock_guard lock(mutex_);
      isStopping_ = true;
    }
    workToDo_.notify_all();
    for (std::thread& helper : helpers_) helper.join();
  }

  /// The listing of the walked folder, with which everything starts.
  std::shared_ptr<Listing> add(std::shared_ptr<Folder> walked) {
    const std::lock_guard lock(mutex_);
    unread_.push_back(std::make_shared<Listing>(std::move(walked)));
    unread_.back()->place = unread_.begin();
    return unread_.back();
  }

  /// Returns when `listing` has been read. The walk needs it now, and nothing before it any more.
  void finish(const std::shared_ptr<Listing>& listing) {
    std::unique_lock lock(mutex_);
    while (listing->state != Listing::State::ready) {
      const auto next = listing->state == Listing::State::waiting ? listing : firstWaiting();
      if (next) {
        read(next, lock);
      } else {
        listingIsReady_.wait(lock);
      }
    }
    costOfReady_ -= costOf(*listing);
    costOfFinished_ += costOf(*listing);
    if (helpers_.size() < maximumHelpers_ && unread_.size() > helpers_.size() &&
        costOfFinished_ > costBeforeHelper * (helpers_.size() + 1))
      addHelper();
    workToDo_.notify_one();
  }

  /// The walk doesn't enter `listing` after all.
  void drop(std::shared_ptr<Listing> listing) {
    std::vector<std::shared_ptr<Listing>> dropped = {std::move(listing)};
    const std::lock_guard lock(mutex_);
    while (!dropped.empty()) {
      const auto each = std::move(dropped.back());
      dropped.pop_back();
      if (each->state == Listing::State::waiting) unread_.erase(each->place);
      if (each->state == Listing::State::ready) {
        costOfReady_ -= costOf(*each);
        for (Item& item : each->items)
          if (item.below) dropped.push_back(std::move(item.below));
      }
      if (each->rest) dropped.push_back(std::move(each->rest));
      each->state = Listing::State::dropped;
    }
  }

 private:
  static constexpr size_t maximumPart = 1000;
  static constexpr size_t maximumCost = 50'000;
  /// Most folders are small, and read before another thread has even started.
  static constexpr size_t costBeforeHelper = 500;
  /// Some 150 bytes each. That small folders cost more also limits how deep they are nested here, and
  /// with it how much stack it takes to throw them away.
  static size_t costOf(const Listing& listing) { return 25 + listing.items.size(); }

  void addHelper() {
    try {
      helpers_.emplace_back([this] { help(); });
    } catch (const std::system_error&) {
      maximumHelpers_ = helpers_.size();  // The machine has no more threads to give.
    }
  }

  void help() {
    std::unique_lock lock(mutex_);
    for (;;) {
      std::shared_ptr<Listing> listing;
      workToDo_.wait(lock, [&] { return isStopping_ || (listing = firstWaiting()); });
      if (isStopping_) return;
      read(listing, lock);
    }
  }

  std::shared_ptr<Listing> firstWaiting() const {
    if (costOfReady_ >= maximumCost) return nullptr;
    // Only those that other threads are reading stand before it.
    const auto first = std::ranges::find(unread_, Listing::State::waiting, &Listing::state);
    return first == unread_.end() ? nullptr : *first;
  }

  void read(const std::shared_ptr<Listing>& listing, std::unique_lock<std::mutex>& lock) {
    listing->state = Listing::State::beingRead;
    lock.unlock();
    readItems(*listing);
    lock.lock();
    if (listing->state != Listing::State::dropped) {
      for (const Item& item : listing->items)
        if (item.below) item.below->place = unread_.insert(listing->place, item.below);
      listing->state = Listing::State::ready;
      costOfReady_ += costOf(*listing);
    }
    unread_.erase(listing->place);
    workToDo_.notify_all();
    listingIsReady_.notify_one();
  }

  void readItems(Listing& listing) {
    const Handle folder = readNames(listing, folders_);
    if (listing.names.size() > maximumPart) split(listing);
    listing.items.reserve(listing.names.size());
    for (const char* name : listing.names) {
      if (isStopping_) return;
      if (rules_.leavesOut(name)) {
        listing.items.emplace_back();
        continue;
      }
      Item& item = listing.items.emplace_back(name, folder);
      if (item.status && rules_.enters(*listing.folder, name, *item.status))
        item.below = std::make_shared<Listing>(std::make_shared<Folder>(listing.folder, name, *item.status));
    }
  }

  /// Leaves the rest of a large folder to other threads. Nobody has to wait for all of it, either.
  void split(Listing& listing) {
    auto rest = std::make_shared<Listing>(listing.folder);
    rest->allNames = listing.allNames;
    rest->names = listing.names.subspan(maximumPart);
    listing.names = listing.names.first(maximumPart);
    const std::lock_guard lock(mutex_);
    if (listing.state == Listing::State::dropped) return;
    rest->place = unread_.insert(std::next(listing.place), rest);
    listing.rest = std::move(rest);
    workToDo_.notify_one();
  }

  size_t maximumHelpers_;
  const Rules& rules_;
  OpenFolders& folders_;

  std::mutex mutex_;
  std::condition_variable workToDo_;
  std::condition_variable listingIsReady_;
  std::atomic<bool> isStopping_ = false;
  std::list<std::shared_ptr<Listing>> unread_;  ///< In the order in which the walk comes to them.
  size_t costOfReady_ = 0;
  size_t costOfFinished_ = 0;
  std::vector<std::thread> helpers_;
};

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
      here.handle = readNames(*listing, folders);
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
    return listing.items.emplace_back(listing.names[index], here.handle);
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

std::expected<FolderWalk, FileError> FolderWalk::of(const Path& folder, FolderWalkOptions options) {
  std::string path = folder.bytes();
  while (path.size() > 1 && path.ends_with('/')) path.pop_back();  // With it the system follows a link.
  auto opened = Descriptor::open(Path(path), O_RDONLY | O_DIRECTORY | O_NOFOLLOW);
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

  auto state = std::make_unique<State>(std::move(options),
                                       std::make_shared<const Descriptor>(std::move(folder)), *status);
  auto walked = std::make_shared<Folder>(nullptr, path.bytes(), *status);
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
