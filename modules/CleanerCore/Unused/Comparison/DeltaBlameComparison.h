#pragma once

#include <variant>

#include "CleanerCore/Unused/Comparison/DeltaBlameSnapshotDraft.h"

/// What happened to one item between two snapshots.
enum class DeltaBlameClassification {
  unchanged,
  grown,
  shrunk,
  added,             ///< Only the current snapshot lists it.
  noLongerObserved,  ///< Only the baseline lists it.
  probableMove,      ///< It has another place now, and perhaps another size.
  ambiguous,         ///< Several items have this identity, or the two are different things.
  notComparable,     ///< Never given by the comparator.
};
constexpr auto enumNames(DeltaBlameClassification) {
  return caseNames("unchanged", "grown", "shrunk", "added", "noLongerObserved", "probableMove", "ambiguous",
                   "notComparable");
}

/// One item that at least one of the snapshots lists. What only one of them knows is absent for the other,
/// and so is what several items of one identity don't agree on.
struct DeltaBlameEntry {
  DeltaBlameClassification classification = {};
  DeltaBlameRootDescriptorID rootDescriptorID = {};
  std::optional<DeltaBlameCategoryKey> baselineCategoryKey = {};
  std::optional<DeltaBlameCategoryKey> currentCategoryKey = {};
  std::optional<DeltaBlameResourceToken> resourceToken = {};  ///< Absent when it's known by its place.
  std::optional<DeltaBlamePathToken> baselinePathToken = {};
  std::optional<DeltaBlamePathToken> currentPathToken = {};
  DeltaBlameText evidenceKey = {};  ///< "resource:" or "path:", then the token.
  std::int64_t baselineBytes = 0;
  std::int64_t currentBytes = 0;
  std::int64_t byteDelta = 0;

  static constexpr auto fields() {
    return recordFields(field("classification", &DeltaBlameEntry::classification),
                        field("rootDescriptorID", &DeltaBlameEntry::rootDescriptorID),
                        field("baselineCategoryKey", &DeltaBlameEntry::baselineCategoryKey),
                        field("currentCategoryKey", &DeltaBlameEntry::currentCategoryKey),
                        field("resourceToken", &DeltaBlameEntry::resourceToken),
                        field("baselinePathToken", &DeltaBlameEntry::baselinePathToken),
                        field("currentPathToken", &DeltaBlameEntry::currentPathToken),
                        field("evidenceKey", &DeltaBlameEntry::evidenceKey),
                        field("baselineBytes", &DeltaBlameEntry::baselineBytes),
                        field("currentBytes", &DeltaBlameEntry::currentBytes),
                        field("byteDelta", &DeltaBlameEntry::byteDelta));
  }
  bool operator==(const DeltaBlameEntry&) const = default;
};

/// How one category in one root changed. The listed entries explain `evidenceByteDelta`, and nothing
/// explains the rest.
struct DeltaBlameAggregateDelta {
  DeltaBlameAggregateKey key = {};
  std::int64_t baselineBytes = 0;
  std::int64_t currentBytes = 0;
  std::int64_t byteDelta = 0;
  std::int64_t evidenceByteDelta = 0;
  std::int64_t residualByteDelta = 0;

  static constexpr auto fields() {
    return recordFields(field("key", &DeltaBlameAggregateDelta::key),
                        field("baselineBytes", &DeltaBlameAggregateDelta::baselineBytes),
                        field("currentBytes", &DeltaBlameAggregateDelta::currentBytes),
                        field("byteDelta", &DeltaBlameAggregateDelta::byteDelta),
                        field("evidenceByteDelta", &DeltaBlameAggregateDelta::evidenceByteDelta),
                        field("residualByteDelta", &DeltaBlameAggregateDelta::residualByteDelta));
  }
  bool operator==(const DeltaBlameAggregateDelta&) const = default;
};

struct DeltaBlameClassificationCount {
  DeltaBlameClassification classification = {};
  std::int64_t count = 0;

  static constexpr auto fields() {
    return recordFields(field("classification", &DeltaBlameClassificationCount::classification),
                        field("count", &DeltaBlameClassificationCount::count));
  }
  bool operator==(const DeltaBlameClassificationCount&) const = default;
};

enum class DeltaBlameComparisonWarning {
  scopedComparison,  ///< Some roots were left out.
  boundedEvidence,   ///< A snapshot doesn't list all items that it counted.
  entryCapReached,   ///< There are more entries than the comparison may list.
};
constexpr auto enumNames(DeltaBlameComparisonWarning) {
  return caseNames("scopedComparison", "boundedEvidence", "entryCapReached");
}

/// What changed between two snapshots, and which items explain it.
struct DeltaBlameComparison {
  Uuid baselineSnapshotID = {};
  Uuid currentSnapshotID = {};
  DeltaBlameCoverageKind coverage = {};
  DeltaBlameComparableScope comparableScope = {};
  std::int64_t baselineComparableBytes = 0;
  std::int64_t currentComparableBytes = 0;
  std::int64_t byteDelta = 0;
  std::int64_t evidenceByteDelta = 0;
  std::int64_t residualByteDelta = 0;
  std::vector<DeltaBlameAggregateDelta> aggregateDeltas = {};            ///< By root, then by category.
  std::vector<DeltaBlameEntry> entries = {};                             ///< The largest change first.
  std::vector<DeltaBlameClassificationCount> classificationCounts = {};  ///< Of the entries; none is 0.
  std::vector<DeltaBlameComparisonWarning> warnings = {};

  static constexpr auto fields() {
    return recordFields(field("baselineSnapshotID", &DeltaBlameComparison::baselineSnapshotID),
                        field("currentSnapshotID", &DeltaBlameComparison::currentSnapshotID),
                        field("coverage", &DeltaBlameComparison::coverage),
                        field("comparableScope", &DeltaBlameComparison::comparableScope),
                        field("baselineComparableBytes", &DeltaBlameComparison::baselineComparableBytes),
                        field("currentComparableBytes", &DeltaBlameComparison::currentComparableBytes),
                        field("byteDelta", &DeltaBlameComparison::byteDelta),
                        field("evidenceByteDelta", &DeltaBlameComparison::evidenceByteDelta),
                        field("residualByteDelta", &DeltaBlameComparison::residualByteDelta),
                        field("aggregateDeltas", &DeltaBlameComparison::aggregateDeltas),
                        field("entries", &DeltaBlameComparison::entries),
                        field("classificationCounts", &DeltaBlameComparison::classificationCounts),
                        field("warnings", &DeltaBlameComparison::warnings));
  }
  bool operator==(const DeltaBlameComparison&) const = default;
};
