#include "foundation/FolderReading.h"

#include <algorithm>
#include <system_error>

#include "foundation/Packages.h"

namespace folderReading {
namespace {

constexpr size_t maximumPart = 1000;
constexpr size_t maximumCost = 50'000;
/// Most folders are small, and read before another thread has even started.
constexpr size_t costBeforeHelper = 500;

/// Some 150 bytes each. That small folders cost more also limits how deep they are nested here, and
/// with it how much stack it takes to throw them away.
size_t costOf(const Listing& listing) {
  return 25 + listing.items.size();
}

std::expected<Handle, FileError> openIn(const Descriptor& parent, const Folder& folder) {
  auto opened = Descriptor::openFolder(folder.name.c_str(), parent.get());
  if (!opened) return std::unexpected(opened.error());
  // Another folder or a mount may have taken the place of the one that was handed out.
  const auto status = FileStatus::ofDescriptor(opened->get());
  if (!status) return std::unexpected(status.error());
  if (!status->isSameItemAs(folder.status) || !status->isOnSameVolumeAs(folder.status))
    return std::unexpected(FileError{ESTALE});
  return std::make_shared<const Descriptor>(*std::move(opened));
}

}  // namespace

Path Folder::path() const {
  std::vector<const Folder*> way;
  for (const Folder* folder = this; folder; folder = folder->parent.get()) way.push_back(folder);
  std::string path = way.back()->name;
  for (auto folder = way.rbegin() + 1; folder != way.rend(); ++folder) {
    if (!path.ends_with('/')) path += '/';
    path += (*folder)->name;
  }
  return Path(std::move(path));
}

std::vector<Path> Folder::mountPointsIn(std::string_view folder) const {
  std::vector<Path> inside;
  if (mountPoints.empty()) return inside;
  const Path place((std::string(folder)));
  for (const Path& point : mountPoints)
    if (const auto rest = place.relativeName(point)) inside.emplace_back(std::string(*rest));
  return inside;
}

Item::Item(const char* name, const Folder& folder, const Handle& handle)
    : status(std::ranges::find(folder.mountPoints, name, &Path::bytes) == folder.mountPoints.end()
                 ? FileStatus::ofEntry(name, handle->get())
                 : FileStatus::ofMountPoint()) {}

std::expected<Handle, FileError> OpenFolders::open(Folder& folder) {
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

void OpenFolders::keep(Handle handle, Folder& folder) {
  const std::lock_guard lock(mutex_);
  folder.handle = handle;
  latest_[next_++ % latest_.size()].swap(handle);  // The one pushed out is closed after the lock.
}

Handle Listing::readNames(OpenFolders& folders) {
  auto handle = folders.open(*folder);
  if (handle && !allNames) {
    if (auto found = FolderNames::in((*handle)->get())) {
      allNames = std::make_shared<const FolderNames>(*std::move(found));
      names = {allNames->begin(), allNames->end()};
    } else {
      handle = std::unexpected(found.error());
    }
  }
  if (handle) return *std::move(handle);
  error = handle.error().code;
  names = {};
  return {};
}

bool Rules::enters(const Folder& folder, const char* name, const FileStatus& status) const {
  return status.isFolder() && !options_.isShallow && (options_.entersOtherVolumes || !isOnOtherVolume(status))
         && !(options_.skipsPackageContents && isPackageName(name))
         && (!options_.enters || options_.enters(folder.path() / name, folder.level + 1));
}

ReadAhead::~ReadAhead() {
  {
    const std::lock_guard lock(mutex_);
    isStopping_ = true;
  }
  workToDo_.notify_all();
  for (std::thread& helper : helpers_) helper.join();
}

std::shared_ptr<Listing> ReadAhead::add(std::shared_ptr<Folder> walked) {
  const std::lock_guard lock(mutex_);
  unread_.push_back(std::make_shared<Listing>(std::move(walked)));
  unread_.back()->place = unread_.begin();
  return unread_.back();
}

void ReadAhead::finish(const std::shared_ptr<Listing>& listing) {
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
  if (helpers_.size() < maximumHelpers_ && unread_.size() > helpers_.size()
      && costOfFinished_ > costBeforeHelper * (helpers_.size() + 1))
    addHelper();
  wakeHelper();
}

void ReadAhead::drop(std::shared_ptr<Listing> listing) {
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

void ReadAhead::addHelper() {
  try {
    helpers_.emplace_back([this] { help(); });
  } catch (const std::system_error&) {
    maximumHelpers_ = helpers_.size();  // The machine has no more threads to give.
  }
}

/// Whoever goes to work wakes the next one. Once enough is ready they sleep until half of it is used up, else
/// the walk would wake one for every folder that it leaves.
void ReadAhead::wakeHelper() {
  if (costOfReady_ < maximumCost / 2 && firstWaiting()) workToDo_.notify_one();
}

void ReadAhead::help() {
  std::unique_lock lock(mutex_);
  for (;;) {
    std::shared_ptr<Listing> listing;
    workToDo_.wait(lock, [&] { return isStopping_ || (listing = firstWaiting()); });
    if (isStopping_) return;
    read(listing, lock);
  }
}

std::shared_ptr<Listing> ReadAhead::firstWaiting() const {
  if (costOfReady_ >= maximumCost) return nullptr;
  // Only those that other threads are reading stand before it.
  const auto first = std::ranges::find(unread_, Listing::State::waiting, &Listing::state);
  return first == unread_.end() ? nullptr : *first;
}

void ReadAhead::read(const std::shared_ptr<Listing>& listing, std::unique_lock<std::mutex>& lock) {
  listing->state = Listing::State::beingRead;
  wakeHelper();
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
  listingIsReady_.notify_one();
}

void ReadAhead::readItems(Listing& listing) {
  const Handle folder = listing.readNames(folders_);
  if (listing.names.size() > maximumPart) split(listing);
  listing.items.reserve(listing.names.size());
  for (const char* name : listing.names) {
    if (isStopping_) return;
    if (rules_.leavesOut(name)) {
      listing.items.emplace_back();
      continue;
    }
    Item& item = listing.items.emplace_back(name, *listing.folder, folder);
    if (item.status && rules_.enters(*listing.folder, name, *item.status))
      item.below = std::make_shared<Listing>(std::make_shared<Folder>(listing.folder, name, *item.status));
  }
}

/// Leaves the rest of a large folder to other threads. Nobody has to wait for all of it, either.
void ReadAhead::split(Listing& listing) {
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

}  // namespace folderReading
