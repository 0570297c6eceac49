#pragma once

#include "CleanerCore/History/CleanupAuditEntry.h"
#include "CleanerCore/Model/TrashPurgeResult.h"

/// Something that the user moved to the Trash from here.
struct ManualTrashLedgerEntry {
  Uuid id = {};
  CleanupAuditSource source = {};
  std::string categoryRawValue = {};  ///< As text, so that one which a later version knows can be read.
  std::string originalPath = {};
  std::string trashPath = {};
  FileResourceIdentity identity = {};  ///< As it lies in the Trash.
  std::int64_t sizeBytes = 0;
  bool isSizeLowerBound = false;
  Date movedAt = {};
  bool isPartlyDeleted = false;  ///< It's what a purge left that was stopped or failed.

  /// The entry after a part of the item was deleted.
  ManualTrashLedgerEntry withRemainingIdentity(const FileResourceIdentity& remaining) const;
  TrashItem trashItem() const;

  static constexpr auto fields() {
    using T = ManualTrashLedgerEntry;
    return recordFields(field("id", &T::id), field("source", &T::source),
                        field("categoryRawValue", &T::categoryRawValue),
                        field("originalPath", &T::originalPath), field("trashPath", &T::trashPath),
                        field("identity", &T::identity), field("sizeBytes", &T::sizeBytes),
                        field("isSizeLowerBound", &T::isSizeLowerBound), field("movedAt", &T::movedAt),
                        fieldOrDefault("isPartlyDeleted", &T::isPartlyDeleted));
  }
  /// Leaves out the last flag unless it's set.
  Json toJson() const;
  bool operator==(const ManualTrashLedgerEntry&) const = default;
};

/// Rules for the list of what the user moved to the Trash: the oldest entry first, and one for each place.
///
/// A name in the Trash that became free may have been taken again meanwhile. So entries are found by the very
/// item that they were made for, never by its place alone.
struct ManualTrashLedger {
  using Entries = std::vector<ManualTrashLedgerEntry>;

  /// When there are more, the oldest are dropped.
  static constexpr size_t maximumEntryCount = 5000;

  /// Of what a cleanup moved to the Trash of any volume; not of what it deleted.
  static Entries entries(const std::vector<CleanedItem>& items, CleanupAuditSource source, Date movedAt);

  /// A new entry takes the place of an old one for the same place in the Trash.
  static Entries appending(Entries added, Entries ledger);
  /// Without the entries of these items.
  static Entries removing(const std::vector<TrashItem>& gone, Entries ledger);
  /// With what is left of the items that couldn't be deleted, or not all of them.
  static Entries replacingRemains(const std::vector<TrashPurgeFailure>& failures, Entries ledger);
};
