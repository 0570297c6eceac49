#pragma once

#include "CleanerCore/Unused/Comparison/DeltaBlameObservation.h"
#include "CleanerCore/Unused/Comparison/DeltaBlameScanProvenance.h"

/// How much of what was counted single items account for.
enum class DeltaBlameCoverageKind {
  full,
  scoped,           ///< All, but not in all roots. Only comparisons have it.
  boundedEvidence,  ///< Some items or bytes are known by their sum alone.
};
constexpr auto enumNames(DeltaBlameCoverageKind) {
  return caseNames("full", "scoped", "boundedEvidence");
}

struct DeltaBlameEvidenceCoverage {
  DeltaBlameCoverageKind kind = {};
  std::int64_t sourceObservationCount = 0;    ///< Items that the scan found.
  std::int64_t evidenceObservationCount = 0;  ///< Items that the snapshot lists.
  std::int64_t totalBytes = 0;
  std::int64_t evidenceBytes = 0;
  std::int64_t residualBytes = 0;

  static constexpr auto fields() {
    using Coverage = DeltaBlameEvidenceCoverage;
    return recordFields(
        field("kind", &Coverage::kind), field("sourceObservationCount", &Coverage::sourceObservationCount),
        field("evidenceObservationCount", &Coverage::evidenceObservationCount),
        field("totalBytes", &Coverage::totalBytes), field("evidenceBytes", &Coverage::evidenceBytes),
        field("residualBytes", &Coverage::residualBytes));
  }
  bool operator==(const DeltaBlameEvidenceCoverage&) const = default;
};

/// The roots that take part in comparisons, and those that don't.
struct DeltaBlameComparableScope {
  std::vector<DeltaBlameRootDescriptorID> includedRootDescriptorIDs = {};
  std::vector<DeltaBlameRootDescriptorID> excludedRootDescriptorIDs = {};

  /// With both lists in order.
  static DeltaBlameComparableScope make(DeltaBlameComparableScope fields);

  static constexpr auto fields() {
    return recordFields(
        field("includedRootDescriptorIDs", &DeltaBlameComparableScope::includedRootDescriptorIDs),
        field("excludedRootDescriptorIDs", &DeltaBlameComparableScope::excludedRootDescriptorIDs));
  }
  bool operator==(const DeltaBlameComparableScope&) const = default;
};

/// Whether a snapshot may be compared. Only eligible ones are.
enum class DeltaBlameSnapshotTrust {
  eligible,
  cancelled,
  superseded,
  hardIncomplete,
  policyUnknown,
  schemaUnsupported,
};
constexpr auto enumNames(DeltaBlameSnapshotTrust) {
  return caseNames("eligible", "cancelled", "superseded", "hardIncomplete", "policyUnknown",
                   "schemaUnsupported");
}

/// In which roots a snapshot can be compared, or why in none.
struct DeltaBlameComparability {
  enum class Kind { comparable, scopedComparable, rootMismatch, policyMismatch, incomplete, unavailable };
  using enum Kind;

  Kind kind = comparable;
  std::vector<DeltaBlameRootDescriptorID> rootDescriptorIDs = {};  ///< Of `scopedComparable` alone.

  static constexpr auto fields() {
    return recordFields(field("kind", &DeltaBlameComparability::kind),
                        field("rootDescriptorIDs", &DeltaBlameComparability::rootDescriptorIDs));
  }
  /// The kind is the one key of an object: {"scopedComparable": {"rootDescriptorIDs": ["a"]}}.
  Json toJson() const;
  static std::expected<DeltaBlameComparability, JsonError> fromJson(const Json& json);
  bool operator==(const DeltaBlameComparability&) const = default;
};
constexpr auto enumNames(DeltaBlameComparability::Kind) {
  return caseNames("comparable", "scopedComparable", "rootMismatch", "policyMismatch", "incomplete",
                   "unavailable");
}

/// What one scan found, to be compared with others: sums for each root and category, and some of the
/// items. It names nothing by its path.
struct DeltaBlameSnapshotDraft {
  Uuid snapshotID = {};
  DeltaBlameDate capturedAt = {};
  std::int64_t schemaVersion = DeltaBlameContract::schemaVersion;
  DeltaBlameScanProvenance provenance = {};
  std::vector<DeltaBlameAggregate> aggregates = {};
  std::vector<DeltaBlameObservation> evidence = {};
  std::vector<DeltaBlameResidual> residuals = {};  ///< One for each aggregate.
  DeltaBlameEvidenceCoverage evidenceCoverage = {};
  DeltaBlameComparableScope comparableScope = {};
  DeltaBlameSnapshotTrust trust = {};
  DeltaBlameComparability comparability = {};
  std::vector<DeltaBlameRejectionReason> rejectionReasons = {};

  static constexpr auto fields() {
    return recordFields(field("snapshotID", &DeltaBlameSnapshotDraft::snapshotID),
                        field("capturedAt", &DeltaBlameSnapshotDraft::capturedAt),
                        field("schemaVersion", &DeltaBlameSnapshotDraft::schemaVersion),
                        field("provenance", &DeltaBlameSnapshotDraft::provenance),
                        field("aggregates", &DeltaBlameSnapshotDraft::aggregates),
                        field("evidence", &DeltaBlameSnapshotDraft::evidence),
                        field("residuals", &DeltaBlameSnapshotDraft::residuals),
                        field("evidenceCoverage", &DeltaBlameSnapshotDraft::evidenceCoverage),
                        field("comparableScope", &DeltaBlameSnapshotDraft::comparableScope),
                        field("trust", &DeltaBlameSnapshotDraft::trust),
                        field("comparability", &DeltaBlameSnapshotDraft::comparability),
                        field("rejectionReasons", &DeltaBlameSnapshotDraft::rejectionReasons));
  }
  bool operator==(const DeltaBlameSnapshotDraft&) const = default;
};
