#include "CleanerCore/Insights/KeptCopies.h"

#include "CleanerCore/Insights/DuplicateSearch.h"
#include "CleanerCore/Model/CleaningError.h"
#include "foundation/Files.h"
#include "foundation/Volume.h"

namespace {

constexpr FixedReason keptCopyMissing = {
    ItemCause::keptCopyMissing,
    "Skipped because the kept copy of this duplicate set is missing, changed, or unreadable since the scan."};

}  // namespace

CopyReadings::Reading CopyReadings::of(const FileInsight& copy) const {
  const std::lock_guard lock(mutex_);
  const auto found = readings_.find(copy.url);
  return found == readings_.end() ? Reading{copy.changed} : found->second;
}

void CopyReadings::note(const FileInsight& copy, Reading reading) {
  const std::lock_guard lock(mutex_);
  readings_.insert_or_assign(copy.url, reading);
}

KeptCopies::KeptCopies(const MacStorageInsightReport& report, CopyReadings& readings,
                       SearchWatch::PlaceHandler onRead)
    : readings_(readings), search_(0, std::move(onRead)) {
  for (const DuplicateFileGroup& group : report.duplicateGroups)
    for (const FileInsight& extra : group.extraFiles()) extras_.emplace(extra.url, std::pair(&extra, &group));
}

std::optional<ItemReason> KeptCopies::reasonToStay(const Path& file) {
  const auto found = extras_.find(file);
  if (found == extras_.end()) return std::nullopt;
  const auto& [extra, group] = found->second;
  const ItemReason changed = CleaningError{CleaningError::cleanupCandidateChanged, file}.reason();
  const auto going = statusOfSame(*extra, *group);
  if (!going) return changed;
  const auto staying = statusOfSame(*group->keeper(), *group);
  // People put a link in the place of a folder that they have twice.
  if (!staying || staying->isSameItemAs(*going)) return ItemReason(keptCopyMissing);
  // Reading the other one can take minutes.
  const auto now = FileStatus::of(file);
  return now && now->changed == going->changed ? std::nullopt : std::optional(changed);
}

std::optional<FileStatus> KeptCopies::statusOfSame(const FileInsight& copy, const DuplicateFileGroup& group) {
  const auto seen = FileStatus::of(copy.url);
  if (!seen) return std::nullopt;
  // What a server said before may be old. It's asked anew when a file is opened.
  const auto file = files::openUnchanged(copy.url, *seen);
  const auto status = file ? FileStatus::ofDescriptor(file->get()) : std::unexpected(file.error());
  if (!status) return std::nullopt;
  const auto volume = Volume::holdingDescriptor(file->get(), *status);
  if (!volume || FileResourceIdentity::of(*status, *volume) != copy.resourceIdentity) return std::nullopt;

  if (!changes_.isCalm()) {
    changes_ = {};
    watched_.clear();
  }
  CopyReadings::Reading known = readings_.of(copy);
  // A disk that keeps no such date shows that of the content in its place, which programs can put back.
  const bool showsChanges =
      volume->keepsChangeDates || status->changed != status->modified || watched_.contains(copy.url);
  if (!showsChanges || known.changed != status->changed) {
    // What others do to a file on their machine isn't noticed.
    const bool isWatched = volume->isLocal && &copy == group.keeper() && changes_.add(*file);
    const auto digest = contentDigest(copy.url, *status, search_);
    if (!digest) return std::nullopt;
    if (isWatched) watched_.insert(copy.url);
    known = {status->changed, group.isOfContent(*digest)};
    readings_.note(copy, known);
  }
  return known.holdsSame ? std::optional(*status) : std::nullopt;
}
