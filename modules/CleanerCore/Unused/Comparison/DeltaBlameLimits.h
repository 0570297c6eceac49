#pragma once

#include "foundation/Record.h"

namespace DeltaBlameContract {

/// Names this version of snapshots and comparisons.
inline constexpr std::string_view identifier = "delta-blame-phase0-v1";
/// The one version that exists. Every record that has a `schemaVersion` has this one.
inline constexpr std::int64_t schemaVersion = 1;

}  // namespace DeltaBlameContract

/// How much snapshots and comparisons may hold. The defaults are also the most: a limit can be tightened,
/// never loosened.
struct DeltaBlameLimits {
  std::int64_t maximumSnapshots = 20;  ///< For whoever keeps them.
  std::int64_t maximumEncodedStoreBytes = 4 << 20;
  std::int64_t maximumRoots = 64;
  std::int64_t maximumCategories = 64;
  std::int64_t maximumSourceObservations = 50'000;
  std::int64_t maximumEvidenceEntries = 2'000;
  std::int64_t maximumComparisonEntries = 500;
  std::int64_t maximumExpandedRows = 200;       ///< For whoever shows them.
  std::int64_t maximumOpaqueValueLength = 256;  ///< In bytes of UTF-8.

  static constexpr auto fields() {
    return recordFields(field("maximumSnapshots", &DeltaBlameLimits::maximumSnapshots),
                        field("maximumEncodedStoreBytes", &DeltaBlameLimits::maximumEncodedStoreBytes),
                        field("maximumRoots", &DeltaBlameLimits::maximumRoots),
                        field("maximumCategories", &DeltaBlameLimits::maximumCategories),
                        field("maximumSourceObservations", &DeltaBlameLimits::maximumSourceObservations),
                        field("maximumEvidenceEntries", &DeltaBlameLimits::maximumEvidenceEntries),
                        field("maximumComparisonEntries", &DeltaBlameLimits::maximumComparisonEntries),
                        field("maximumExpandedRows", &DeltaBlameLimits::maximumExpandedRows),
                        field("maximumOpaqueValueLength", &DeltaBlameLimits::maximumOpaqueValueLength));
  }
  bool operator==(const DeltaBlameLimits&) const = default;
};
