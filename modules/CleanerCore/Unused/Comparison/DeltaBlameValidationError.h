#pragma once

#include <variant>

#include "CleanerCore/Unused/Comparison/DeltaBlameObservation.h"

/// The first rule that a snapshot or its limits break.
///
///     return DeltaBlameValidationError{DeltaBlameValidationError::duplicateRootDescriptorID, root.id};
struct DeltaBlameValidationError {
  enum class Kind {
    invalidSchemaVersion,  ///< With the version.
    invalidLimit,          ///< With the limit's `Field`.
    tooManyRoots,          ///< With the `Count`, as have the next two.
    tooManyCategories,
    tooManySourceObservations,
    duplicateEvidenceOrdinal,   ///< With the ordinal.
    duplicateRootDescriptorID,  ///< With the root, as has `duplicateRootOutcome`.
    duplicateRootOutcome,
    duplicateAggregateKey,  ///< With the key.
    missingAggregateKey,    ///< Of an observation. With the key.
    missingRootOutcome,     ///< With the root, as have the next two.
    unknownRootReference,
    rootTokenMismatch,
    invalidIdentityTokens,    ///< They don't fit the tier, which comes with it.
    opaqueValueOutOfBounds,   ///< Empty or too long. With the `Field`.
    opaqueValueNotCanonical,  ///< Other characters than letters, digits and "-_.:". With the `Field`.
    rootFingerprintMismatch,
    negativeByteCount,
    byteCountOverflow,
    invalidEvidenceCoverage,  ///< Counts and sums that don't add up.
    invalidComparableScope,
  };
  using enum Kind;

  struct Count {
    std::int64_t actual;
    std::int64_t maximum;
    bool operator==(const Count&) const = default;
  };
  struct Field {
    std::string name;
    std::optional<std::int64_t> maximum = {};  ///< Of an opaque value that is out of bounds.
    bool operator==(const Field&) const = default;
  };

  Kind kind;
  std::variant<std::monostate, std::int64_t, std::uint64_t, Count, Field, DeltaBlameRootDescriptorID,
               DeltaBlameAggregateKey, DeltaBlameIdentityTier>
      detail = {};

  bool operator==(const DeltaBlameValidationError&) const = default;
};
