/*
 * Turns the numbered candidates of a scan into observations, or fails at the first fault and
 * returns none. The list is first checked as a whole, for its ordinals and against the report, and
 * the declared roots are indexed by id. Only then is the caller's function run for one occurrence
 * after another, and each result is compared with its occurrence before it is kept.
 */
#include "CleanerCore/Unused/Comparison/DeltaBlameOccurrenceDraftInput.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

namespace {

using Error = DeltaBlameOccurrenceProjectionError;
using Occurrences = std::vector<ScanCandidateOccurrence>;

// Looks for repeats in the whole list before it looks at the order, so 2, 1, 2 is reported as a
// duplicate 2 and not as a fall. With repeats ruled out, a list that never falls is strictly
// rising. Gaps are allowed; 1, 3, 2 gives the pair 3 and 2.
std::optional<Error> faultOfOrdinals(const Occurrences& occurrences) {
  std::unordered_set<std::uint64_t> ordinals;
  for (const ScanCandidateOccurrence& occurrence : occurrences)
    if (!ordinals.insert(occurrence.occurrenceOrdinal).second)
      return Error{Error::duplicateOccurrenceOrdinal, occurrence.occurrenceOrdinal};
  const auto falling = std::ranges::adjacent_find(occurrences, std::ranges::greater(),
                                                  &ScanCandidateOccurrence::occurrenceOrdinal);
  if (falling == occurrences.end()) return std::nullopt;
  return Error{Error::nonMonotonicOccurrenceOrdinal,
               std::pair(falling->occurrenceOrdinal, std::next(falling)->occurrenceOrdinal)};
}

bool areCandidatesOf(const ScanReport& report, const Occurrences& occurrences) {
  // Compares both sides with repeats counted, in whatever order they come. A candidate that the
  // report has twice and the occurrences once stays at 1; one that the report lacks starts at 0
  // and ends at -1. Either makes the result false.
  std::unordered_map<CleanupCandidate, std::int64_t, RecordHash> missing;
  for (const CleanupCandidate& candidate : report.candidates) ++missing[candidate];
  for (const ScanCandidateOccurrence& occurrence : occurrences) --missing[occurrence.candidate];
  return std::ranges::all_of(missing, [](const auto& entry) { return entry.second == 0; });
}

std::optional<Error> faultOf(const DeltaBlameObservation& observation,
                             const ScanCandidateOccurrence& occurrence,
                             const DeltaBlameNormalizedRootDescriptor& root) {
  if (observation.rootDescriptorID != occurrence.rootDescriptorID || observation.rootToken != root.rootToken)
    return Error{Error::observationRootMismatch, occurrence.rootDescriptorID};
  if (observation.evidenceOrdinal != occurrence.occurrenceOrdinal)
    return Error{Error::observationOrdinalMismatch,
                 std::pair(occurrence.occurrenceOrdinal, observation.evidenceOrdinal)};
  if (observation.byteCount != occurrence.candidate.sizeBytes)
    return Error{Error::observationByteCountMismatch,
                 std::pair(occurrence.candidate.sizeBytes, observation.byteCount)};
  return std::nullopt;
}

}  // namespace

std::expected<DeltaBlameOccurrenceDraftInput, DeltaBlameOccurrenceDraftInput::Error>
DeltaBlameOccurrenceDraftInput::make(const Occurrences& occurrences, const ScanReport& scanReport,
                                     const std::vector<DeltaBlameNormalizedRootDescriptor>& rootDescriptors,
                                     const MakeObservation& makeObservation) {
  using ProjectionError = DeltaBlameOccurrenceProjectionError;
  if (auto fault = faultOfOrdinals(occurrences)) return std::unexpected(*std::move(fault));
  if (!areCandidatesOf(scanReport, occurrences))
    return std::unexpected(ProjectionError{ProjectionError::incompleteCandidateProjection});
  // The pointers lead into the caller's vector, which outlives this map. A declared root that no
  // occurrence lies in is no fault.
  std::unordered_map<DeltaBlameRootDescriptorID, const DeltaBlameNormalizedRootDescriptor*> roots;
  for (const DeltaBlameNormalizedRootDescriptor& root : rootDescriptors)
    if (!roots.emplace(root.id, &root).second)
      return std::unexpected(ProjectionError{ProjectionError::duplicateDeclaredRoot, root.id});

  DeltaBlameOccurrenceDraftInput input;
  for (const ScanCandidateOccurrence& occurrence : occurrences) {
    const auto root = roots.find(occurrence.rootDescriptorID);
    if (root == roots.end())
      return std::unexpected(
          ProjectionError{ProjectionError::unknownDeclaredRoot, occurrence.rootDescriptorID});
    auto observation = makeObservation(occurrence, *root->second);
    // The function's own error is passed on unchanged, as the other alternative of the error
    // variant.
    if (!observation) return std::unexpected(observation.error());
    if (auto fault = faultOf(*observation, occurrence, *root->second))
      return std::unexpected(*std::move(fault));
    input.sourceObservations.push_back(*std::move(observation));
  }
  return input;
}
