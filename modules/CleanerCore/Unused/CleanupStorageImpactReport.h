#pragma once

#include "CleanerCore/History/CleanupAuditEntry.h"

/// What one cleanup did to storage, measured by what was expected of it.
struct CleanupStorageImpactReport {
  CleanupAuditSource source = {};
  std::optional<CleaningMode> mode = {};
  Date occurredAt = {};
  std::int64_t requestedItemCount = 0;
  std::int64_t succeededItemCount = 0;
  std::int64_t failedItemCount = 0;
  std::int64_t expectedBytes = 0;
  std::int64_t affectedBytes = 0;
  bool wasCancelled = false;

  /// With counts and bytes of 0 or more.
  static CleanupStorageImpactReport make(CleanupStorageImpactReport fields);
  /// Nothing for a restore.
  static std::optional<CleanupStorageImpactReport> of(const CleanupAuditEntry& entry);

  std::int64_t movedToTrashBytes() const { return mode == CleaningMode::moveToTrash ? affectedBytes : 0; }
  std::int64_t permanentlyDeletedBytes() const {
    return mode == CleaningMode::deletePermanently ? affectedBytes : 0;
  }
  /// What was expected and not reached.
  std::int64_t unaffectedBytes() const;
  /// From 0 to 1; nothing when nothing was expected.
  std::optional<double> affectedFraction() const;

  bool operator==(const CleanupStorageImpactReport&) const = default;
};
