#pragma once

#include "CleanerCore/History/CleanupAuditEntry.h"
#include "samples/Page/Sample.h"

/// The page of records.
std::vector<Sample> recordsSamples();

/// A history with records of every kind, newest first, all on 9 and 10 May 2026.
std::vector<CleanupAuditEntry> sampleHistory();
