#pragma once

#include "CleanerCore/History/CleanupAuditEntry.h"
#include "TidewellUI/Wording/TidewellCopy.h"

// The words about one record of the history, and about several.

/// What was done: "Moved to Trash automatically". Says so when nothing of it succeeded.
std::string recordActionText(const CleanupAuditEntry& entry, const TidewellCopy& copy);
/// The same as a heading, with its date.
std::string recordHeading(const CleanupAuditEntry& entry, std::string_view date, const TidewellCopy& copy);

std::string recordCountText(std::int64_t count, const TidewellCopy& copy);
/// Of how many things the run did nothing with: somebody else had emptied or changed them.
std::int64_t leftAloneCount(const CleanupAuditEntry& entry);
std::string leftAloneText(std::int64_t count, const TidewellCopy& copy);
/// Why things stayed where they were, each reason once. Some records don't know it.
std::vector<std::string> failureReasonTexts(const CleanupAuditEntry& entry, const TidewellCopy& copy);
/// Why less space may have come free than was deleted.
std::optional<std::string> sharedStorageNote(const CleanupAuditEntry& entry, const TidewellCopy& copy);
