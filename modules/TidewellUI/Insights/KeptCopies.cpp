#include "TidewellUI/Insights/KeptCopies.h"

namespace {

class KeptCopies {
 public:
  explicit KeptCopies(const MacStorageInsightReport& report) {
    for (const DuplicateFileGroup& group : report.duplicateGroups)
      for (const FileInsight& extra : group.extraFiles()) keptCopyOf_.emplace(extra.url, group.keeper());
  }

  /// Whether another copy of the file stays.
  bool haveOneOf(const Path& file) {
    const auto kept = keptCopyOf_.find(file);
    if (kept == keptCopyOf_.end()) return false;
    const auto [verdict, isNew] = isUnchanged_.emplace(kept->second, false);
    if (isNew) verdict->second = kept->second->isUnchanged();
    return verdict->second;
  }

 private:
  std::unordered_map<Path, const FileInsight*> keptCopyOf_;
  std::unordered_map<const FileInsight*, bool> isUnchanged_;  ///< Each is looked at once.
};

}  // namespace

CleanupFunction keepingOneCopy(CleanupFunction cleanup,
                               std::shared_ptr<const MacStorageInsightReport> report) {
  return [cleanup = std::move(cleanup), report = std::move(report)](
             const std::vector<CleanupCandidate>& duplicates, const CleanupScope& scope, CleaningMode mode) {
    KeptCopies kept(*report);
    std::vector<CleanupCandidate> extras;
    std::vector<FailedCleanItem> failures;
    for (const CleanupCandidate& duplicate : duplicates) {
      if (kept.haveOneOf(duplicate.url)) {
        extras.push_back(duplicate);
      } else {
        failures.push_back({duplicate, std::string(keptCopyFailureReason), keptCopyFailureReason.cause});
      }
    }
    CleanResult result = cleanup(extras, scope, mode);
    result.failedItems.insert(result.failedItems.begin(), std::make_move_iterator(failures.begin()),
                              std::make_move_iterator(failures.end()));
    return result;
  };
}
