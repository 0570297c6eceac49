#include "TidewellUI/Session/AuditEntryList.h"

#include <algorithm>
#include <unordered_set>

std::vector<CleanupAuditEntry> mergedAuditEntries(const std::vector<CleanupAuditEntry>& entries,
                                                  std::int64_t limit) {
  std::unordered_set<Uuid> seen;
  std::vector<CleanupAuditEntry> merged;
  for (const CleanupAuditEntry& entry : entries)
    if (seen.insert(entry.id).second) merged.push_back(entry);
  sortNewestFirst(merged);
  if (std::ssize(merged) > limit) merged.resize(static_cast<size_t>(std::max<std::int64_t>(0, limit)));
  return merged;
}

std::vector<CleanupAuditEntry> auditEntriesAdding(const std::vector<CleanupAuditEntry>& persisted,
                                                  const std::vector<CleanupAuditEntry>& shown,
                                                  const CleanupAuditEntry& written) {
  std::vector<CleanupAuditEntry> entries = persisted;
  std::ranges::copy_if(shown, std::back_inserter(entries),
                       [&](const CleanupAuditEntry& entry) { return isNewer(entry, written); });
  return mergedAuditEntries(entries);
}

std::uint64_t nextManualRecordNoticeOrder() {
  static std::uint64_t last = 0;
  return ++last;
}
