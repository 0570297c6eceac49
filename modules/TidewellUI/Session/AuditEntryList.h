#pragma once

#include "CleanerCore/Trash/ManualTrashWorkRecorder.h"

// The newest entries of the history, as the models of the screens keep them.

/// The entries without repeats, the newest first; of two with one id the first counts. At most `limit`.
std::vector<CleanupAuditEntry> mergedAuditEntries(const std::vector<CleanupAuditEntry>& entries,
                                                  std::int64_t limit = CleanupAuditStore::defaultLimit);

/// `shown` after an entry was written: the history as it's on the disk now, and what came in since. What is
/// older and no longer in the history goes.
std::vector<CleanupAuditEntry> auditEntriesAdding(const std::vector<CleanupAuditEntry>& persisted,
                                                  const std::vector<CleanupAuditEntry>& shown,
                                                  const CleanupAuditEntry& written);

/// Whether this or that model did something last: a larger number each time, for all of them together. On the
/// main thread.
std::uint64_t nextManualRecordNoticeOrder();
