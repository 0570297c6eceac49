#pragma once

#include "CleanerCore/Unused/Comparison/DeltaBlameComparison.h"

/// Why two snapshots can't be compared.
struct DeltaBlameComparisonError {
  enum class Kind {
    baselineNotEligible,  ///< With the trust, the disposition or the comparability, as have the next five.
    currentNotEligible,
    baselineDispositionNotAccepted,
    currentDispositionNotAccepted,
    baselineNotComparable,
    currentNotComparable,
    invalidSchemaVersion,  ///< With the version.
    invalidLimit,          ///< With the limit's name.
    arithmeticOverflow,    ///< With what was being computed.
    policyMismatch,
    scanModeMismatch,
    comparabilityScopeMismatch,  ///< The snapshots offer different roots, or one changed in between.
    noComparableRoots,
  };
  using enum Kind;

  Kind kind;
  std::variant<std::monostate, DeltaBlameSnapshotTrust, DeltaBlameScanDisposition, DeltaBlameComparability,
               std::int64_t, std::string>
      detail = {};

  bool operator==(const DeltaBlameComparisonError&) const = default;
};

namespace DeltaBlameComparator {

/// Explains what grew and shrank from `baseline` to `current`: two snapshots of the same roots by the same
/// rules, each as its envelope holds it. Of the limits only `maximumComparisonEntries` counts.
std::expected<DeltaBlameComparison, DeltaBlameComparisonError> compare(
    const DeltaBlameSnapshotDraft& baseline, const DeltaBlameSnapshotDraft& current,
    const DeltaBlameLimits& limits = {});

}  // namespace DeltaBlameComparator
