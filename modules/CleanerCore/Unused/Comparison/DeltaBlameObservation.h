#pragma once

#include "CleanerCore/Unused/Comparison/DeltaBlameValue.h"

/// How an item can be recognised in another snapshot. The surest way comes first.
enum class DeltaBlameIdentityTier {
  strongSameRootResource,  ///< By what it is, wherever it was moved in its root. Has both tokens.
  scopedPath,              ///< By its place alone. Has only a path token.
  noStableIdentity,        ///< Not at all. Has no token.
};
constexpr auto enumNames(DeltaBlameIdentityTier) {
  return caseNames("strongSameRootResource", "scopedPath", "noStableIdentity");
}

enum class DeltaBlameResourceTypeCorroborator { regularFile, directory, symbolicLink, other };
constexpr auto enumNames(DeltaBlameResourceTypeCorroborator) {
  return caseNames("regularFile", "directory", "symbolicLink", "other");
}

/// One item that a scan found, without its name.
struct DeltaBlameObservation {
  DeltaBlameCategoryKey categoryKey = {};
  std::int64_t byteCount = 0;
  DeltaBlameRootDescriptorID rootDescriptorID = {};
  DeltaBlameRootToken rootToken = {};
  DeltaBlameIdentityTier identityTier = DeltaBlameIdentityTier::noStableIdentity;
  std::optional<DeltaBlameResourceToken> resourceToken = {};
  std::optional<DeltaBlamePathToken> pathToken = {};
  std::uint64_t evidenceOrdinal = 0;  ///< Numbers the items of a scan.
  std::optional<DeltaBlameDate> lastModified = {};
  std::optional<DeltaBlameDate> creationDate = {};
  std::optional<DeltaBlameResourceTypeCorroborator> resourceType = {};

  static constexpr auto fields() {
    return recordFields(field("categoryKey", &DeltaBlameObservation::categoryKey),
                        field("byteCount", &DeltaBlameObservation::byteCount),
                        field("rootDescriptorID", &DeltaBlameObservation::rootDescriptorID),
                        field("rootToken", &DeltaBlameObservation::rootToken),
                        field("identityTier", &DeltaBlameObservation::identityTier),
                        field("resourceToken", &DeltaBlameObservation::resourceToken),
                        field("pathToken", &DeltaBlameObservation::pathToken),
                        field("evidenceOrdinal", &DeltaBlameObservation::evidenceOrdinal),
                        field("lastModified", &DeltaBlameObservation::lastModified),
                        field("creationDate", &DeltaBlameObservation::creationDate),
                        field("resourceType", &DeltaBlameObservation::resourceType));
  }
  bool operator==(const DeltaBlameObservation&) const = default;
};

/// One category in one root.
struct DeltaBlameAggregateKey {
  DeltaBlameRootDescriptorID rootDescriptorID = {};
  DeltaBlameCategoryKey categoryKey = {};

  static constexpr auto fields() {
    return recordFields(field("rootDescriptorID", &DeltaBlameAggregateKey::rootDescriptorID),
                        field("categoryKey", &DeltaBlameAggregateKey::categoryKey));
  }
  auto operator<=>(const DeltaBlameAggregateKey&) const = default;
};

/// All that a scan counted under one key.
struct DeltaBlameAggregate {
  DeltaBlameAggregateKey key = {};
  std::int64_t byteCount = 0;
  std::int64_t occurrenceCount = 0;

  static constexpr auto fields() {
    return recordFields(field("key", &DeltaBlameAggregate::key),
                        field("byteCount", &DeltaBlameAggregate::byteCount),
                        field("occurrenceCount", &DeltaBlameAggregate::occurrenceCount));
  }
  bool operator==(const DeltaBlameAggregate&) const = default;
};

/// How many of the bytes under one key the evidence of a snapshot doesn't account for.
struct DeltaBlameResidual {
  DeltaBlameAggregateKey key = {};
  std::int64_t totalBytes = 0;
  std::int64_t evidenceBytes = 0;
  std::int64_t residualBytes = 0;

  static constexpr auto fields() {
    return recordFields(field("key", &DeltaBlameResidual::key),
                        field("totalBytes", &DeltaBlameResidual::totalBytes),
                        field("evidenceBytes", &DeltaBlameResidual::evidenceBytes),
                        field("residualBytes", &DeltaBlameResidual::residualBytes));
  }
  bool operator==(const DeltaBlameResidual&) const = default;
};
