/*
 * Derives cleanup records from plain numbers, so that a benchmark can make a history of whatever
 * length it needs. An entry gets its items from a loop, and an item's name, identifiers, size and
 * dates all follow from its number. The id of the entry is random, so two runs don't give equal
 * entries.
 */
#pragma once

#include "CleanerCore/History/CleanupAuditEntry.h"

// Records of cleanups that have all that a real one has.

inline CleanedItem cleanedItem(int number) {
  const std::string name = "com.example.editor-" + std::to_string(number);
  const Path trashed("/home/ann/.local/share/Trash/files/" + name);
  // One identity serves both the candidate and the source to restore from. Its modification date
  // is also the candidate's, so the two agree.
  const FileResourceIdentity identity = {.fileResourceIdentifier = "1f6e8a2c-" + std::to_string(number),
                                         .volumeIdentifier = "1f6e8a2c",
                                         .volumeName = "Home",
                                         .isDirectory = true,
                                         .systemFileNumber = 7'340'032 + number,
                                         .systemNumber = 2'264'924'161,
                                         .creationDate = Date{700'000'000.123456 + number},
                                         .modificationDate = Date{750'000'000.654321 + number}};
  // The size is a product of two ints, so the number has to stay below 524,288.
  return {.candidate = CleanupCandidate::make({.url = Path("/home/ann/Library/Caches/" + name),
                                               .sizeBytes = 4096 * number,
                                               .lastModified = identity.modificationDate,
                                               .resourceIdentity = identity}),
          .destinationURL = trashed,
          .restoreSourceRootURL = trashed.parent(),
          .restoreSourceIdentity = identity};
}

/// Of so many items, with a second between one and the next.
inline CleanupAuditEntry cleanup(int number, int itemCount) {
  CleanupAuditEntry entry = {.id = Uuid::random(),
                             .occurredAt = {800'000'000.25 + number},
                             .mode = CleaningMode::moveToTrash,
                             .requestedItemCount = itemCount,
                             .succeededItemCount = itemCount};
  // Cleanup 3 with 20 items gets the numbers 300 to 319. Beyond 100 items, neighbouring cleanups
  // would share some.
  for (int item = 0; item < itemCount; ++item) entry.cleanedItems.push_back(cleanedItem(100 * number + item));
  return entry;
}
