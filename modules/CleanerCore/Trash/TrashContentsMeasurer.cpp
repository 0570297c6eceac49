#include "CleanerCore/Trash/TrashContentsMeasurer.h"

#include <algorithm>
#include <string_view>

#include "foundation/FolderNames.h"
#include "foundation/FolderWalk.h"
#include "foundation/HeldItem.h"
#include "foundation/Trash.h"

namespace {

/// One measurement.
class Measurement {
 public:
  Measurement(std::int64_t visitLimit, const std::function<bool()>& isCancelled)
      : visitLimit_(visitLimit), isCancelled_(isCancelled) {}

  /// Adds what lies in `trash`. Whether it could be read; false also when it was cancelled.
  bool add(const Trash& trash) {
    const auto place = trash.hold();
    if (!place) return place.error().code == ENOENT && !isCancelled_();  // Nobody has used it yet.
    const auto folder = Descriptor::openFolder(".", place->folder());
    if (!folder) return false;
    const auto root = FileStatus::ofDescriptor(folder->get());
    const auto inFolder = FolderNames::in(folder->get());
    if (!root || !inFolder) return false;
    contents_.rootIdentity = FolderIdentity::of(*root);

    std::vector<std::string_view> names(inFolder->begin(), inFolder->end());
    std::ranges::sort(names);
    for (const std::string_view name : names) {
      if (isCancelled_()) return false;
      addItem(place->beside(name), *root);
    }
    return !isCancelled_();
  }

  TrashContents contents() { return std::move(contents_); }

 private:
  void addItem(const HeldPlace& place, const FileStatus& root) {
    const auto item = HeldItem::at(place);
    const auto status = item ? item->status() : std::unexpected(item.error());
    const auto identity =
        status ? FileResourceIdentity::ofDescriptor(item->descriptor().get()) : std::nullopt;
    if (!identity) {
      ++contents_.unidentifiedItemCount;
      return;
    }
    measured_ = {.url = place.path(), .identity = *identity};
    const bool isWithinLimit = visit();
    if (!status->isFolder()) {
      addFile(*status);
    } else if (isWithinLimit && status->isOnVolumeOf(root)) {
      addFolder(*item);
    } else {
      measured_.isSizeLowerBound = true;
    }
    contents_.items.push_back(std::move(measured_));
  }

  /// Whether the limit allows one more entry.
  bool visit() {
    if (++visitedCount_ > visitLimit_) contents_.hitVisitLimit = true;
    return !contents_.hitVisitLimit;
  }

  void addFolder(const HeldItem& folder) {
    const auto noteError = [&](const FileError&) {
      measured_.isSizeLowerBound = true;
      return AfterError::goOn;
    };
    auto walk = FolderWalk::of(folder, {.threads = FolderWalk::mostThreads, .onError = noteError});
    if (!walk) {
      measured_.isSizeLowerBound = true;
      return;
    }
    for (const FolderWalk::Entry& entry : *walk) {
      if (isCancelled_()) return;
      if (!visit()) {
        measured_.isSizeLowerBound = true;
        return;
      }
      if (!entry.status().isFolder()) addFile(entry.status());
    }
  }

  void addFile(const FileStatus& file) {
    if (file.linkCount > 1 && file.inode != 0) {
      const auto [counted, isNew] =
          itemsOfSharedFiles_.try_emplace({file.device, file.inode}, contents_.items.size());
      if (counted->second != contents_.items.size()) measured_.excludesBytesCountedElsewhere = true;
      if (!isNew) return;
    }
    measured_.sizeBytes = saturatingSum(measured_.sizeBytes, file.allocatedSize);
  }

  const std::int64_t visitLimit_;
  const std::function<bool()>& isCancelled_;
  TrashContents contents_;
  TrashItem measured_;  ///< The item that is being measured.
  std::int64_t visitedCount_ = 0;
  /// Files with several names, by device and number, and the index of the item that counted each.
  std::map<std::pair<std::uint64_t, std::uint64_t>, size_t> itemsOfSharedFiles_;
};

}  // namespace

bool TrashContents::isTotalLowerBound() const {
  return hitVisitLimit || unidentifiedItemCount > 0
         || std::ranges::any_of(items, &TrashItem::isSizeLowerBound);
}

TrashContentsReading TrashContentsMeasurer::measure() const {
  Measurement measurement(maximumVisitedEntries_, isCancelled_);
  if (!measurement.add(Trash::ofHome())) return std::nullopt;
  return measurement.contents();
}
