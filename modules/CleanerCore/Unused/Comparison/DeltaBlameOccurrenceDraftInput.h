#pragma once

#include <functional>
#include <variant>

#include "CleanerCore/Model/ScanReport.h"
#include "CleanerCore/Unused/Comparison/DeltaBlameIdentityHMACProvider.h"
#include "CleanerCore/Unused/Comparison/DeltaBlameObservation.h"
#include "CleanerCore/Unused/Comparison/DeltaBlameScanProvenance.h"

/// One candidate of a scan, with its number in the scan and the root that it lies in.
struct ScanCandidateOccurrence {
  CleanupCandidate candidate = {};
  std::uint64_t occurrenceOrdinal = 0;
  DeltaBlameRootDescriptorID rootDescriptorID = {};

  static constexpr auto fields() {
    return recordFields(field("candidate", &ScanCandidateOccurrence::candidate),
                        field("occurrenceOrdinal", &ScanCandidateOccurrence::occurrenceOrdinal),
                        field("rootDescriptorID", &ScanCandidateOccurrence::rootDescriptorID));
  }
  bool operator==(const ScanCandidateOccurrence&) const = default;
};

struct DeltaBlameOccurrenceProjectionError {
  enum class Kind {
    duplicateOccurrenceOrdinal,     ///< With the ordinal.
    nonMonotonicOccurrenceOrdinal,  ///< With the ordinal before it and its own.
    duplicateDeclaredRoot,          ///< With the root, as have the next two.
    unknownDeclaredRoot,
    observationRootMismatch,
    observationOrdinalMismatch,     ///< With the ordinal of the occurrence and that of its observation.
    observationByteCountMismatch,   ///< With the size of the candidate and that of its observation.
    incompleteCandidateProjection,  ///< The occurrences are not just the candidates of the report.
  };
  using enum Kind;

  Kind kind;
  std::variant<std::monostate, std::uint64_t, std::pair<std::uint64_t, std::uint64_t>,
               std::pair<std::int64_t, std::int64_t>, DeltaBlameRootDescriptorID>
      detail = {};

  bool operator==(const DeltaBlameOccurrenceProjectionError&) const = default;
};

/// All that a scan found, as observations. A snapshot's sums and its evidence are made from these.
struct DeltaBlameOccurrenceDraftInput {
  using Error = std::variant<DeltaBlameOccurrenceProjectionError, DeltaBlameIdentityError>;
  /// Makes the observation of one occurrence, which lies in the given root.
  using MakeObservation = std::function<std::expected<DeltaBlameObservation, DeltaBlameIdentityError>(
      const ScanCandidateOccurrence&, const DeltaBlameNormalizedRootDescriptor&)>;

  std::vector<DeltaBlameObservation> sourceObservations = {};

  /// The observations of `occurrences`, in that order. Fails unless they are all candidates of the report,
  /// each as often as there, with rising numbers, and each observation is true to its occurrence.
  static std::expected<DeltaBlameOccurrenceDraftInput, Error> make(
      const std::vector<ScanCandidateOccurrence>& occurrences, const ScanReport& scanReport,
      const std::vector<DeltaBlameNormalizedRootDescriptor>& rootDescriptors,
      const MakeObservation& makeObservation);

  static constexpr auto fields() {
    return recordFields(field("sourceObservations", &DeltaBlameOccurrenceDraftInput::sourceObservations));
  }
  bool operator==(const DeltaBlameOccurrenceDraftInput&) const = default;
};
