#pragma once

#include "CleanerCore/Unused/Comparison/DeltaBlameSnapshotDraft.h"
#include "CleanerCore/Unused/Comparison/DeltaBlameValidationError.h"

/// A snapshot that keeps all rules, and the limits that it was made with.
///
/// Its lists stand in an order of their own, and its evidence is cut to what the limits allow: the items
/// that are recognised most surely, then the largest ones. So the same scan always gives the same envelope.
class DeltaBlameSnapshotDraftEnvelope {
 public:
  static std::expected<DeltaBlameSnapshotDraftEnvelope, DeltaBlameValidationError> make(
      DeltaBlameSnapshotDraft draft, const DeltaBlameLimits& limits = {});

  const DeltaBlameSnapshotDraft& draft() const { return draft_; }
  const DeltaBlameLimits& limits() const { return limits_; }

  static constexpr auto fields() {
    return recordFields(field("draft", &DeltaBlameSnapshotDraftEnvelope::draft_),
                        field("limits", &DeltaBlameSnapshotDraftEnvelope::limits_));
  }
  bool operator==(const DeltaBlameSnapshotDraftEnvelope&) const = default;

 private:
  DeltaBlameSnapshotDraftEnvelope(DeltaBlameSnapshotDraft draft, const DeltaBlameLimits& limits)
      : draft_(std::move(draft)), limits_(limits) {}

  DeltaBlameSnapshotDraft draft_;
  DeltaBlameLimits limits_;
};
