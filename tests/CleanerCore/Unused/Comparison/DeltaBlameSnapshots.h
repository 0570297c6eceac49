/*
 * Builds snapshot drafts for the comparison tests. Each observation is made from a number, a size,
 * a root and a category, and snapshotOf then derives provenance, scope, coverage, aggregates and
 * residuals from the list, so that all totals agree with the evidence. Roots used in the evidence
 * belong in the list of roots, too, since descriptors, outcomes and scope are made from that list
 * alone.
 */
#pragma once

#include <fmt/format.h>
#include <map>

#include "CleanerCore/Unused/Comparison/DeltaBlameSnapshotDraft.h"

/// A file that is known by what it is, the same `number` being the same file.
inline DeltaBlameObservation observedFile(std::uint64_t number, std::int64_t byteCount,
                                          std::string root = "home", std::string category = "caches") {
  // The token depends on the number alone, written as 64 hex digits: 255 gives 62 zeros and "ff".
  // The same number therefore means the same token under another root or category.
  const std::string token = fmt::format("hmac-sha256-v1:{:064x}", number);
  // The number is also the ordinal and is added to the creation date, so files with different
  // numbers differ in these as well.
  return {.categoryKey = {std::move(category)},
          .byteCount = byteCount,
          .rootDescriptorID = {root},
          .rootToken = {root + "-token"},
          .identityTier = DeltaBlameIdentityTier::strongSameRootResource,
          .resourceToken = {{token}},
          .pathToken = {{token}},
          .evidenceOrdinal = number,
          .creationDate = DeltaBlameDate::of({700'000'000.123456789 + static_cast<double>(number)})};
}

/// A file that is known by its place alone.
inline DeltaBlameObservation observedPlace(std::uint64_t number, std::int64_t byteCount,
                                           std::string root = "home", std::string category = "caches") {
  // The path token stays the one that observedFile gives the same number; only the resource token
  // goes.
  DeltaBlameObservation observation = observedFile(number, byteCount, std::move(root), std::move(category));
  observation.identityTier = DeltaBlameIdentityTier::scopedPath;
  observation.resourceToken.reset();
  return observation;
}

/// A snapshot that keeps all rules. It lists all that the scan of these roots found.
inline DeltaBlameSnapshotDraft snapshotOf(std::vector<DeltaBlameObservation> evidence,
                                          const std::vector<std::string>& roots = {"home"}) {
  DeltaBlameSnapshotDraft draft = {.capturedAt = DeltaBlameDate::of({8e8})};
  DeltaBlameScanProvenance& provenance = draft.provenance;
  provenance.completionMetadata.scanModeIdentifier = {"deep"};
  provenance.completionMetadata.policyRevision = {"7"};
  provenance.policyFingerprint = {"policy"};
  for (const std::string& root : roots) {
    provenance.completionMetadata.rootDescriptors.push_back(
        {.id = {root}, .rootToken = {root + "-token"}, .fingerprint = {root + "-fingerprint"}});
    provenance.rootSetFingerprint.components.push_back({root + "-fingerprint"});
    provenance.rootOutcomes.push_back({{root}, DeltaBlameRootOutcomeKind::complete});
    draft.comparableScope.includedRootDescriptorIDs.push_back({root});
  }
  // Made from its own components, so this has to wait until the loop has collected those of all
  // roots.
  provenance.rootSetFingerprint = DeltaBlameRootSetFingerprint::make(provenance.rootSetFingerprint);

  // Adds up per pair of root and category. The map also puts the aggregates in the order of their
  // keys, whatever the order of the evidence.
  std::map<DeltaBlameAggregateKey, DeltaBlameAggregate> aggregates;
  const auto count = static_cast<std::int64_t>(evidence.size());
  draft.evidenceCoverage = {.sourceObservationCount = count, .evidenceObservationCount = count};
  for (const DeltaBlameObservation& observation : evidence) {
    DeltaBlameAggregate& aggregate = aggregates[{observation.rootDescriptorID, observation.categoryKey}];
    aggregate.byteCount += observation.byteCount;
    ++aggregate.occurrenceCount;
    draft.evidenceCoverage.totalBytes += observation.byteCount;
    draft.evidenceCoverage.evidenceBytes += observation.byteCount;
  }
  for (auto& [key, aggregate] : aggregates) {
    aggregate.key = key;
    draft.aggregates.push_back(aggregate);
    // The evidence accounts for every byte, so nothing is left over: files of 10 and 20 bytes
    // under one key give 30, 30 and 0.
    draft.residuals.push_back({key, aggregate.byteCount, aggregate.byteCount, 0});
  }
  draft.evidence = std::move(evidence);
  return draft;
}
