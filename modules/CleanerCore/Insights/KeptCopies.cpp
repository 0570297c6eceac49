#include "CleanerCore/Insights/KeptCopies.h"

#include "CleanerCore/Insights/DuplicateSearch.h"
#include "CleanerCore/Model/CleaningError.h"
#include "foundation/Descriptor.h"
#include "foundation/FileStatus.h"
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

KeptCopies::KeptCopies(const MacStorageInsightReport& report, CopyReadings& readings) : readings_(readings) {
  for (const DuplicateFileGroup& group : report.duplicateGroups)
    for (const FileInsight& extra : group.extraFiles()) extras_.emplace(extra.url, std::pair(&extra, &group));
}

std::optional<ItemReason> KeptCopies::reasonToStay(const Path& duplicate) {
  const auto found = extras_.find(duplicate);
  if (found == extras_.end()) return ItemReason(keptCopyMissing);
  const auto& [extra, group] = found->second;
  const FileInsight& keeper = *group->keeper();
  const bool isSame = holdsSame(*extra, *group);
  if (isSame && !holdsSame(keeper, *group)) return ItemReason(keptCopyMissing);
  const auto going = FileStatus::of(duplicate), staying = FileStatus::of(keeper.url);
  // Reading the other one can take minutes.
  if (!isSame || !going || going->changed != readings_.of(*extra).changed)
    return CleaningError{CleaningError::cleanupCandidateChanged, duplicate}.reason();
  // People put a link in the place of a folder that they have twice.
  if (!staying || staying->isSameItemAs(*going)) return ItemReason(keptCopyMissing);
  return std::nullopt;
}

bool KeptCopies::holdsSame(const FileInsight& copy, const DuplicateFileGroup& group) {
  const auto item = Descriptor::holding(copy.url);
  const auto status = item ? FileStatus::ofDescriptor(item->get()) : std::unexpected(item.error());
  const auto volume =
      status ? Volume::holdingDescriptor(item->get(), *status) : std::unexpected(status.error());
  if (!volume || FileResourceIdentity::of(*status, *volume) != copy.resourceIdentity) return false;

  const CopyReadings::Reading known = readings_.of(copy);
  // A disk that keeps no such date shows that of the content in its place.
  const bool showsChanges = volume->keepsChangeDates || status->changed != status->modified;
  if (showsChanges && known.changed == status->changed) return known.holdsSame;
  const auto digest = contentDigest(copy.url, *status);
  if (!digest) return false;
  readings_.note(copy, {status->changed, group.isOfContent(*digest)});
  return group.isOfContent(*digest);
}
