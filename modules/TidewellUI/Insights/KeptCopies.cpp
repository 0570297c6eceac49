#include "TidewellUI/Insights/KeptCopies.h"

#include <span>

#include "CleanerCore/Insights/DuplicateSearch.h"
#include "CleanerCore/Model/CleaningError.h"
#include "foundation/FileStatus.h"

namespace {

/// Seconds that files are moved for before the copies that stay are looked at again.
constexpr double trustedFor = 0.2;

class KeptCopies {
 public:
  explicit KeptCopies(const MacStorageInsightReport& report) : scannedAt_(report.scannedAt) {
    for (const DuplicateFileGroup& group : report.duplicateGroups)
      for (const FileInsight& extra : group.extraFiles())
        extras_.emplace(extra.url, std::pair(&extra, &group));
  }

  /// Why a file has to stay: it may be the last one that holds the same.
  std::optional<ItemReason> obstacle(const Path& file) const {
    const auto found = extras_.find(file);
    if (found == extras_.end()) return ItemReason(keptCopyFailureReason);
    const auto& [extra, group] = found->second;
    if (!holdsSame(*group->keeper(), *group)) return ItemReason(keptCopyFailureReason);
    if (!holdsSame(*extra, *group))
      return CleaningError{CleaningError::cleanupCandidateChanged, file}.reason();
    return std::nullopt;
  }

 private:
  /// Whether a copy is still what the scan read. Some programs write to a file and put its date back, so one
  /// to which anything has happened since is read again.
  bool holdsSame(const FileInsight& copy, const DuplicateFileGroup& group) const {
    const auto status = FileStatus::of(copy.url);
    if (!status || !copy.isUnchanged()) return false;
    if (status->changed < scannedAt_) return true;
    const auto digest = contentDigest(copy.url, *status);
    return digest && group.id.starts_with(*digest);
  }

  const Date scannedAt_;
  std::unordered_map<Path, std::pair<const FileInsight*, const DuplicateFileGroup*>> extras_;
};

template <class T>
void append(std::vector<T>& all, std::vector<T> more) {
  all.insert(all.end(), std::make_move_iterator(more.begin()), std::make_move_iterator(more.end()));
}

}  // namespace

CleanupFunction keepingOneCopy(CleanupFunction cleanup,
                               std::shared_ptr<const MacStorageInsightReport> report) {
  return [cleanup = std::move(cleanup), report = std::move(report)](
             const std::vector<CleanupCandidate>& duplicates, const CleanupScope& scope, CleaningMode mode) {
    const KeptCopies kept(*report);
    CleanResult result;
    // As many at once as are moved in a moment: on a slow disk the last one's turn comes minutes after the
    // first one's.
    size_t count = 1;
    for (std::span rest(duplicates); !rest.empty() && !result.wasCancelled;) {
      const auto next = rest.first(std::min(count, rest.size()));
      rest = rest.subspan(next.size());
      const Date start = Date::now();
      std::vector<CleanupCandidate> extras;
      for (const CleanupCandidate& duplicate : next) {
        if (auto why = kept.obstacle(duplicate.url)) {
          result.failedItems.push_back({duplicate, std::move(why->text), why->cause});
        } else {
          extras.push_back(duplicate);
        }
      }
      CleanResult moved = cleanup(extras, scope, mode);
      append(result.cleanedItems, std::move(moved.cleanedItems));
      append(result.failedItems, std::move(moved.failedItems));
      append(result.goneItems, std::move(moved.goneItems));
      result.wasCancelled = moved.wasCancelled;
      count = Date::now() - start < trustedFor ? 2 * count : std::max<size_t>(count / 2, 1);
    }
    return result;
  };
}
