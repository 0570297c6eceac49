/*
 * Compares two snapshots and works out which listed items explain the change in bytes.
 * `comparison` runs the steps in a fixed order: `admit` refuses pairs that don't match,
 * `comparedScope` picks the roots, `aggregateDeltas` sets the bytes side by side by root and
 * category, `entriesOf` pairs the listed items by identity, and `explain` holds the kept entries
 * against the aggregate changes. What they don't account for becomes the residual. Byte sums and
 * differences are checked, so an overflow ends the comparison with an error instead of a wrapped
 * number. No state outlives a call.
 */
#include "CleanerCore/Unused/Comparison/DeltaBlameComparator.h"

#include <algorithm>
#include <map>
#include <set>

#include "foundation/Numbers.h"

// The functions below throw the first thing that is wrong, which `compare` turns into its error. Whoever
// reads that error relies on the order of the checks and sums.

namespace {

using Error = DeltaBlameComparisonError;
using Draft = DeltaBlameSnapshotDraft;
using Comparability = DeltaBlameComparability;
using RootID = DeltaBlameRootDescriptorID;
using RootIDs = std::set<RootID>;

// The text in `computation` becomes the detail of the error, so whoever receives the error sees
// its exact wording.
std::int64_t orOverflow(std::optional<std::int64_t> result, const char* computation) {
  if (result) return *result;
  throw Error{Error::arithmeticOverflow, computation};
}
std::int64_t sum(std::int64_t left, std::int64_t right, const char* computation) {
  return orOverflow(exactSum(left, right), computation);
}
std::int64_t difference(std::int64_t left, std::int64_t right, const char* computation) {
  return orOverflow(exactDifference(left, right), computation);
}

// Which snapshots and roots can be compared

RootIDs setOf(const std::vector<RootID>& ids) {
  return {ids.begin(), ids.end()};
}

// The error carries the version but not which snapshot had it.
void checkSchemaVersion(const Draft& draft) {
  if (draft.schemaVersion != DeltaBlameContract::schemaVersion)
    throw Error{Error::invalidSchemaVersion, draft.schemaVersion};
}

// Throws unless the two snapshots may be compared. Where a check is made for each of them, the
// baseline comes first, so when both fail the error is about the baseline.
void admit(const Draft& baseline, const Draft& current, const DeltaBlameLimits& limits) {
  constexpr auto eligible = DeltaBlameSnapshotTrust::eligible;
  constexpr auto accepted = DeltaBlameScanDisposition::accepted;
  const DeltaBlameScanProvenance &before = baseline.provenance, &now = current.provenance;
  if (baseline.trust != eligible) throw Error{Error::baselineNotEligible, baseline.trust};
  if (current.trust != eligible) throw Error{Error::currentNotEligible, current.trust};
  if (before.disposition != accepted) throw Error{Error::baselineDispositionNotAccepted, before.disposition};
  if (now.disposition != accepted) throw Error{Error::currentDispositionNotAccepted, now.disposition};

  const auto isComparable = [](const Comparability& comparability) {
    return comparability.kind == Comparability::comparable
           || comparability.kind == Comparability::scopedComparable;
  };
  if (!isComparable(baseline.comparability))
    throw Error{Error::baselineNotComparable, baseline.comparability};
  if (!isComparable(current.comparability)) throw Error{Error::currentNotComparable, current.comparability};
  // Two fully comparable snapshots must include the same roots; as sets are compared, order and
  // repeats don't matter. Scoped ones may differ here, and `comparedScope` narrows them to the
  // roots they share.
  if (baseline.comparability.kind != current.comparability.kind
      || (baseline.comparability.kind == Comparability::comparable
          && setOf(baseline.comparableScope.includedRootDescriptorIDs)
                 != setOf(current.comparableScope.includedRootDescriptorIDs)))
    throw Error{Error::comparabilityScopeMismatch};

  checkSchemaVersion(baseline);
  checkSchemaVersion(current);
  if (before.policyFingerprint != now.policyFingerprint
      || before.completionMetadata.policyRevision != now.completionMetadata.policyRevision)
    throw Error{Error::policyMismatch};
  if (before.completionMetadata.scanModeIdentifier != now.completionMetadata.scanModeIdentifier)
    throw Error{Error::scanModeMismatch};
  // A caller may lower the limit but not raise it above the default. As 0 is refused too,
  // `entriesOf` gets a maximum of at least 1.
  if (limits.maximumComparisonEntries < 1
      || limits.maximumComparisonEntries > DeltaBlameLimits().maximumComparisonEntries)
    throw Error{Error::invalidLimit, "maximumComparisonEntries"};
}

RootIDs commonIDs(const RootIDs& left, const RootIDs& right) {
  RootIDs common;
  // `set_intersection` needs both inputs sorted in the same order, which `std::set` provides.
  std::ranges::set_intersection(left, right, std::inserter(common, common.end()));
  return common;
}

// The roots that a snapshot puts forward. A fully comparable one offers all that it includes, a
// scoped one only those that its comparability names as well: with A, B and C included and B and D
// named, that is B.
RootIDs offeredRoots(const Draft& draft) {
  const RootIDs included = setOf(draft.comparableScope.includedRootDescriptorIDs);
  if (draft.comparability.kind == Comparability::comparable) return included;
  return commonIDs(included, setOf(draft.comparability.rootDescriptorIDs));
}

// The result points into `draft` and is valid only as long as the draft is. It is null when the
// draft doesn't describe the root.
const DeltaBlameNormalizedRootDescriptor* descriptorOf(const RootID& root, const Draft& draft) {
  const auto& descriptors = draft.provenance.completionMetadata.rootDescriptors;
  const auto descriptor = std::ranges::find(descriptors, root, &DeltaBlameNormalizedRootDescriptor::id);
  return descriptor == descriptors.end() ? nullptr : &*descriptor;
}

bool wasReadWhole(const RootID& root, const Draft& draft) {
  using enum DeltaBlameRootOutcomeKind;
  const auto& outcomes = draft.provenance.rootOutcomes;
  const auto outcome = std::ranges::find(outcomes, root, &DeltaBlameRootOutcome::rootDescriptorID);
  // A root without an outcome counts as not read whole.
  return outcome != outcomes.end()
         && (outcome->kind == complete || outcome->kind == policyExcludedButComplete);
}

// Settles which roots are compared and lists the others that either snapshot offers or excludes.
// Each shared root has to pass: described alike in both snapshots and read whole in both. When A
// and B are shared and only A passes, the error is `comparabilityScopeMismatch`; B isn't quietly
// left out.
DeltaBlameComparableScope comparedScope(const Draft& baseline, const Draft& current) {
  RootIDs others = offeredRoots(baseline);
  const RootIDs offeredNow = offeredRoots(current);
  const RootIDs compared = commonIDs(others, offeredNow);
  const auto passing = std::ranges::count_if(compared, [&](const RootID& root) {
    const auto *before = descriptorOf(root, baseline), *now = descriptorOf(root, current);
    return before && now && *before == *now && wasReadWhole(root, baseline) && wasReadWhole(root, current);
  });
  // This also covers snapshots that share no root. The next check would let them through, as 0 of
  // 0 roots would have passed.
  if (passing == 0) throw Error{Error::noComparableRoots};
  if (std::cmp_less(passing, compared.size())) throw Error{Error::comparabilityScopeMismatch};

  others.insert(offeredNow.begin(), offeredNow.end());
  for (const Draft* draft : {&baseline, &current})
    for (const RootID& root : draft->comparableScope.excludedRootDescriptorIDs) others.insert(root);
  // The compared roots are taken out last, after both offers and both excluded lists have gone in,
  // so that no root ends up on both sides of the scope.
  for (const RootID& root : compared) others.erase(root);
  return {{compared.begin(), compared.end()}, {others.begin(), others.end()}};
}

// Sums

using AggregateDeltas = std::map<DeltaBlameAggregateKey, DeltaBlameAggregateDelta>;

// A key that only one snapshot has keeps 0 bytes for the other, so a new category of 50 bytes goes
// from 0 to 50. The delta fields stay 0 until `explain` fills them.
AggregateDeltas aggregateDeltas(const Draft& baseline, const Draft& current, const RootIDs& roots) {
  AggregateDeltas deltas;
  const auto add = [&](const Draft& draft, std::int64_t DeltaBlameAggregateDelta::* bytes) {
    // The bytes are assigned, not added: of two aggregates with the same key in one draft, the
    // later one would stand.
    for (const DeltaBlameAggregate& aggregate : draft.aggregates)
      if (roots.contains(aggregate.key.rootDescriptorID)) deltas[aggregate.key].*bytes = aggregate.byteCount;
  };
  add(baseline, &DeltaBlameAggregateDelta::baselineBytes);
  add(current, &DeltaBlameAggregateDelta::currentBytes);
  return deltas;
}

std::int64_t total(const AggregateDeltas& deltas, std::int64_t DeltaBlameAggregateDelta::* bytes,
                   const char* computation) {
  std::int64_t total = 0;
  // Each partial sum is checked, not just the final one. With deltas of both signs, a partial sum
  // can overflow although the total would fit.
  for (const auto& [key, delta] : deltas) total = sum(total, delta.*bytes, computation);
  return total;
}

// Items

using Observations = std::vector<const DeltaBlameObservation*>;

/// What both snapshots list under one identity.
struct Sightings {
  // These point into the `evidence` of the drafts, so both drafts must stay alive and unchanged
  // while the sightings are in use.
  Observations baseline;
  Observations current;
};
/// By the evidence key and the root.
using Identities = std::map<std::pair<DeltaBlameText, RootID>, Sightings>;

/// "resource:" or "path:" with the token; nothing when the item can't be recognised.
std::optional<DeltaBlameText> evidenceKeyOf(const DeltaBlameObservation& observation) {
  using enum DeltaBlameIdentityTier;
  // The tier decides which token counts, and the prefix keeps a resource and a path with equal
  // tokens apart. An observation that lacks the token its tier calls for gets no key, even if it
  // has the other one.
  if (observation.identityTier == strongSameRootResource && observation.resourceToken)
    return DeltaBlameText{"resource:" + observation.resourceToken->rawValue};
  if (observation.identityTier == scopedPath && observation.pathToken)
    return DeltaBlameText{"path:" + observation.pathToken->rawValue};
  return std::nullopt;
}

// Groups the observations of both snapshots. The root is part of the identity, so one key in two
// roots makes two groups. Observations without a key are dropped, and no entry can explain their
// bytes.
Identities identities(const Draft& baseline, const Draft& current, const RootIDs& roots) {
  Identities identities;
  const auto add = [&](const Draft& draft, Observations Sightings::* side) {
    for (const DeltaBlameObservation& observation : draft.evidence) {
      if (!roots.contains(observation.rootDescriptorID)) continue;
      if (auto key = evidenceKeyOf(observation))
        (identities[{*std::move(key), observation.rootDescriptorID}].*side).push_back(&observation);
    }
  };
  add(baseline, &Sightings::baseline);
  add(current, &Sightings::current);
  return identities;
}

/// The one value that the observations share, as far as they have any.
auto sharedValue(const Observations& observations, auto DeltaBlameObservation::* member) {
  // `std::optional(...)` wraps a plain member and leaves an optional one as it is, so both kinds
  // work here. Inside `decltype` the call to `front` is never run, so an empty list is fine and
  // gives nothing.
  decltype(std::optional(observations.front()->*member)) shared;
  for (const DeltaBlameObservation* observation : observations) {
    const std::optional value = observation->*member;
    // A missing value is no disagreement: nothing, P and nothing give P, while P and Q give
    // nothing.
    if (shared && value && shared != value) return decltype(shared)();
    if (value) shared = value;
  }
  return shared;
}

// The order of the tests decides. Two baseline observations without a current one are `ambiguous`,
// not `noLongerObserved`, and an item with a new path that went from 10 to 30 bytes is a
// `probableMove`, not `grown`.
DeltaBlameClassification classify(const Sightings& sightings, std::int64_t byteDelta) {
  using enum DeltaBlameClassification;
  const auto& [baseline, current] = sightings;
  if (baseline.size() > 1 || current.size() > 1) return ambiguous;
  if (baseline.empty()) return added;
  if (current.empty()) return noLongerObserved;
  // Both lists hold exactly one observation by now, which the tests above make sure of.
  const DeltaBlameObservation &before = *baseline.front(), &now = *current.front();
  // Only two known values can contradict each other; a date or type missing on one side is let
  // pass. The category gets no such leeway.
  const auto contradict = [](const auto& left, const auto& right) { return left && right && left != right; };
  if (before.categoryKey != now.categoryKey || contradict(before.creationDate, now.creationDate)
      || contradict(before.resourceType, now.resourceType))
    return ambiguous;
  // The optionals themselves are compared, so a path token that only one side has counts as a move
  // too.
  if (before.pathToken != now.pathToken) return probableMove;
  return byteDelta > 0 ? grown : byteDelta < 0 ? shrunk : unchanged;
}

// An entry and its contributions travel together, so that an entry cut off by the cap takes its
// share of the explanation with it.
struct BuiltEntry {
  DeltaBlameEntry entry;
  /// What the item's observations change in each category of its root.
  std::map<DeltaBlameCategoryKey, std::int64_t> contributions;
};

// An empty list gives 0, so the delta of an added item is its whole size.
std::int64_t bytesOf(const Observations& observations, const char* computation) {
  std::int64_t bytes = 0;
  for (const DeltaBlameObservation* observation : observations)
    bytes = sum(bytes, observation->byteCount, computation);
  return bytes;
}

BuiltEntry build(const DeltaBlameText& evidenceKey, const RootID& root, const Sightings& sightings) {
  const auto& [baseline, current] = sightings;
  const std::int64_t before = bytesOf(baseline, "baseline identity group sum");
  const std::int64_t now = bytesOf(current, "current identity group sum");
  const std::int64_t delta = difference(now, before, "identity group byte delta");

  std::map<DeltaBlameCategoryKey, std::int64_t> contributions;
  // Baseline bytes count as negative and current ones as positive. An item that goes from 40 bytes
  // in one category to 50 in another gives -40 to the first and 50 to the second; within a single
  // category it gives 10.
  for (const DeltaBlameObservation* observation : baseline) {
    const char* const computation = "baseline aggregate evidence contribution";
    std::int64_t& bytes = contributions[observation->categoryKey];
    bytes = sum(bytes, difference(0, observation->byteCount, computation), computation);
  }
  for (const DeltaBlameObservation* observation : current) {
    std::int64_t& bytes = contributions[observation->categoryKey];
    bytes = sum(bytes, observation->byteCount, "current aggregate evidence contribution");
  }

  // Any observation of the group will do, since they share the tier and the token that made their
  // key. `identities` creates a group only when it has an observation to put in, so one of the
  // lists has a first element.
  const DeltaBlameObservation& any = baseline.empty() ? *current.front() : *baseline.front();
  const bool isResource = any.identityTier == DeltaBlameIdentityTier::strongSameRootResource;
  return {{.classification = classify(sightings, delta),
           .rootDescriptorID = root,
           .baselineCategoryKey = sharedValue(baseline, &DeltaBlameObservation::categoryKey),
           .currentCategoryKey = sharedValue(current, &DeltaBlameObservation::categoryKey),
           .resourceToken = isResource ? any.resourceToken : std::nullopt,
           .baselinePathToken = sharedValue(baseline, &DeltaBlameObservation::pathToken),
           .currentPathToken = sharedValue(current, &DeltaBlameObservation::pathToken),
           .evidenceKey = evidenceKey,
           .baselineBytes = before,
           .currentBytes = now,
           .byteDelta = delta},
          std::move(contributions)};
}

/// The largest change first, whether up or down. No two entries tie.
bool isListedBefore(const BuiltEntry& left, const BuiltEntry& right) {
  // The size is worked out unsigned because the lowest 64-bit number has no positive counterpart.
  // A delta of -5 gives 5, and the lowest one gives 2 to the power of 63 without overflow.
  const auto size = [](const DeltaBlameEntry& entry) {
    const auto delta = static_cast<std::uint64_t>(entry.byteDelta);
    return entry.byteDelta < 0 ? 0 - delta : delta;
  };
  const auto category = [](const DeltaBlameEntry& entry) -> const std::optional<DeltaBlameCategoryKey>& {
    return entry.currentCategoryKey ? entry.currentCategoryKey : entry.baselineCategoryKey;
  };
  const DeltaBlameEntry &a = left.entry, &b = right.entry;
  if (size(a) != size(b)) return size(a) > size(b);
  // Root and evidence key are what `identities` groups by, so together they differ between any two
  // entries. That makes the result repeatable although `partial_sort` doesn't keep equal elements
  // in order.
  return std::tie(category(a), a.rootDescriptorID, a.evidenceKey)
         < std::tie(category(b), b.rootDescriptorID, b.evidenceKey);
}

/// Every item that a snapshot lists in one of the roots, the largest change first. Only the first `maximum`
/// stand in order.
std::vector<BuiltEntry> entriesOf(const Draft& baseline, const Draft& current, const RootIDs& roots,
                                  std::int64_t maximum) {
  std::vector<BuiltEntry> entries;
  for (const auto& [key, sightings] : identities(baseline, current, roots))
    entries.push_back(build(key.first, key.second, sightings));
  // With fewer entries than the maximum, this keeps the middle iterator within the list. The
  // unsorted rest is returned as well, because `comparison` tells from the full size whether the
  // cap was reached.
  const auto count = std::min(maximum, static_cast<std::int64_t>(entries.size()));
  std::ranges::partial_sort(entries, entries.begin() + count, isListedBefore);
  return entries;
}

/// Works out what of each change `entries` explain.
void explain(AggregateDeltas& deltas, const std::vector<BuiltEntry>& entries) {
  // Contributions are added up over all entries first, as several items can share a root and
  // category.
  std::map<DeltaBlameAggregateKey, std::int64_t> explained;
  for (const auto& [entry, contributions] : entries) {
    for (const auto& [category, contribution] : contributions) {
      std::int64_t& bytes = explained[{entry.rootDescriptorID, category}];
      bytes = sum(bytes, contribution, "aggregate evidence byte delta");
    }
  }
  for (auto& [key, delta] : deltas) {
    delta.key = key;
    delta.byteDelta =
        difference(delta.currentBytes, delta.baselineBytes, "root/category aggregate byte delta");
    // This gives 0 for a category that no entry touches, and its whole change becomes residual. If
    // a category grew by 100 bytes and the entries explain 70, the residual is 30; if they explain
    // 120, it is -20.
    delta.evidenceByteDelta = explained[key];
    delta.residualByteDelta =
        difference(delta.byteDelta, delta.evidenceByteDelta, "root/category residual byte delta");
  }
}

std::vector<DeltaBlameClassificationCount> countsOf(const std::vector<DeltaBlameEntry>& entries) {
  std::vector<DeltaBlameClassificationCount> counts;
  // Going by the enum's cases keeps the order of the counts independent of the order of the
  // entries.
  for (const DeltaBlameClassification classification : allCases<DeltaBlameClassification>()) {
    const auto count = std::ranges::count(entries, classification, &DeltaBlameEntry::classification);
    if (count > 0) counts.push_back({classification, count});
  }
  return counts;
}

// All of it

bool hasBoundedEvidence(const Draft& draft) {
  const DeltaBlameEvidenceCoverage& coverage = draft.evidenceCoverage;
  // Either sign is enough: 80 observations listed of 100 counted is bounded evidence, whatever
  // kind the draft states.
  return coverage.kind == DeltaBlameCoverageKind::boundedEvidence
         || coverage.evidenceObservationCount < coverage.sourceObservationCount;
}

DeltaBlameComparison comparison(const Draft& baseline, const Draft& current, const DeltaBlameLimits& limits) {
  using Delta = DeltaBlameAggregateDelta;
  // This must come first, as the roots and sums below mean something only for snapshots that
  // match.
  admit(baseline, current, limits);
  DeltaBlameComparison result = {.baselineSnapshotID = baseline.snapshotID,
                                 .currentSnapshotID = current.snapshotID,
                                 .comparableScope = comparedScope(baseline, current)};
  const RootIDs roots = setOf(result.comparableScope.includedRootDescriptorIDs);

  AggregateDeltas deltas = aggregateDeltas(baseline, current, roots);
  result.baselineComparableBytes = total(deltas, &Delta::baselineBytes, "baseline comparable aggregate sum");
  result.currentComparableBytes = total(deltas, &Delta::currentBytes, "current comparable aggregate sum");
  result.byteDelta = difference(result.currentComparableBytes, result.baselineComparableBytes,
                                "global comparable byte delta");

  const std::int64_t maximum = limits.maximumComparisonEntries;
  std::vector<BuiltEntry> entries = entriesOf(baseline, current, roots, maximum);
  const bool isCapped = std::cmp_greater(entries.size(), maximum);
  // The cut has to come before `explain`, so that the evidence covers only listed entries. If a
  // category grew by 85 bytes through items of 50, 30 and 5 and the maximum is 2, the evidence is
  // 80 and the residual 5.
  if (isCapped) entries.resize(static_cast<size_t>(maximum));
  explain(deltas, entries);
  // Valid only after `explain`, which fills in the field that is summed here.
  result.evidenceByteDelta = total(deltas, &Delta::evidenceByteDelta, "global evidence byte delta");
  result.residualByteDelta =
      difference(result.byteDelta, result.evidenceByteDelta, "global residual byte delta");
  for (auto& [key, delta] : deltas) result.aggregateDeltas.push_back(std::move(delta));
  for (BuiltEntry& built : entries) result.entries.push_back(std::move(built.entry));
  // Counted from `result.entries`, as the entries have been moved out of the local list. Those
  // beyond the cap aren't counted.
  result.classificationCounts = countsOf(result.entries);

  using enum DeltaBlameComparisonWarning;
  const bool isScoped = !result.comparableScope.excludedRootDescriptorIDs.empty();
  const bool isBounded = hasBoundedEvidence(baseline) || hasBoundedEvidence(current);
  if (isScoped) result.warnings.push_back(scopedComparison);
  if (isBounded) result.warnings.push_back(boundedEvidence);
  if (isCapped) result.warnings.push_back(entryCapReached);
  // Bounded evidence outranks scope. When both apply, only the `scopedComparison` warning still
  // tells that roots were left out.
  result.coverage = isBounded || isCapped ? DeltaBlameCoverageKind::boundedEvidence
                    : isScoped            ? DeltaBlameCoverageKind::scoped
                                          : DeltaBlameCoverageKind::full;
  return result;
}

}  // namespace

std::expected<DeltaBlameComparison, DeltaBlameComparisonError> DeltaBlameComparator::compare(
    const DeltaBlameSnapshotDraft& baseline, const DeltaBlameSnapshotDraft& current,
    const DeltaBlameLimits& limits) {
  try {
    return comparison(baseline, current, limits);
  } catch (Error& error) {
    // Only the comparison's own errors become a returned value. Other exceptions, such as a failed
    // allocation, reach the caller.
    return std::unexpected(std::move(error));
  }
}
