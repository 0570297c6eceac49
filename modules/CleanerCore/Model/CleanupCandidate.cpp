#include "CleanerCore/Model/CleanupCandidate.h"

#include <algorithm>
#include <tuple>

#include "foundation/Utf8.h"

CleanupCandidate CleanupCandidate::make(CleanupCandidate fields) {
  fields.url = fields.url.standardized();
  // With its raw bytes: two names that are no valid text can look the same to people.
  fields.id = std::string(rawValue(fields.category)) + ":" + fields.url.bytes();
  if (fields.displayName.empty()) fields.displayName = validUtf8(fields.url.name());
  fields.sizeBytes = std::max<std::int64_t>(fields.sizeBytes, 0);
  return fields;
}

CleanupCandidate CleanupCandidate::replacingAppCacheContext(std::optional<AppCacheContext> context) const {
  CleanupCandidate fields = *this;
  fields.appCacheContext = std::move(context);
  return make(std::move(fields));
}

void sortCleanupCandidates(std::vector<CleanupCandidate>& candidates) {
  std::ranges::stable_sort(candidates, [](const CleanupCandidate& left, const CleanupCandidate& right) {
    return std::tie(left.safety, right.sizeBytes) < std::tie(right.safety, left.sizeBytes);
  });
}
