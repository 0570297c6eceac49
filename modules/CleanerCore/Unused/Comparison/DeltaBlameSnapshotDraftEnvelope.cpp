/*
 * Checks a draft against the limits and against itself, then brings it into a canonical form with
 * a bounded list of evidence. The limits are checked first, because the checks of the draft
 * measure by them. For each pair of root and category, an account gathers what aggregates,
 * evidence and residuals say, and these must agree. Only a draft that passed is sorted and
 * trimmed, since that step relies on unique ids and ordinals and on sums that are known not to
 * overflow.
 */
#include "CleanerCore/Unused/Comparison/DeltaBlameSnapshotDraftEnvelope.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "CleanerCore/Unused/Comparison/DeltaBlameIdentityHMACProvider.h"
#include "foundation/Numbers.h"
#include "foundation/Utf8.h"
#include "text/Characters.h"

// The functions below throw the first rule that is broken, which `make` turns into its error. Whoever reads
// that error relies on the order of the checks.

namespace {

using Error = DeltaBlameValidationError;
using RootID = DeltaBlameRootDescriptorID;

// A default-constructed object supplies the upper bounds, so raising a default also raises what is
// accepted. For `maximumRoots`, 1 to 64 pass, while 0 and 65 fail. The limits are taken in the
// order of `fields()`, which decides the one that is reported, and a limit missing there would go
// unchecked.
void checkLimits(const DeltaBlameLimits& limits) {
  const DeltaBlameLimits most;
  const auto check = [&](const Field<DeltaBlameLimits, std::int64_t>& field) {
    const std::int64_t limit = limits.*field.member;
    if (limit < 1 || limit > most.*field.member)
      throw Error{Error::invalidLimit, Error::Field{std::string(field.name)}};
  };
  std::apply([&](const auto&... each) { (check(each), ...); }, DeltaBlameLimits::fields());
}

void checkSchemaVersion(std::int64_t version) {
  if (version != DeltaBlameContract::schemaVersion) throw Error{Error::invalidSchemaVersion, version};
}

// Tokens need the hyphen and the colon, as their prefix is "hmac-sha256-v1:". Slashes and spaces
// are refused, so a path with separators can't stand in for an opaque value.
bool isAllowedInOpaqueValue(char32_t c) {
  return isLetter(c) || isNumber(c) || c == '-' || c == '_' || c == '.' || c == ':' || isMark(c);
}

void checkOpaqueValue(std::string_view text, const char* field, std::int64_t maximumLength) {
  // The length is counted in bytes, so at a maximum of 256 a text of 128 two-byte letters fits and
  // one of 129 doesn't. `std::cmp_greater` compares the unsigned size with the signed limit
  // without converting either.
  if (text.empty() || std::cmp_greater(text.size(), maximumLength))
    throw Error{Error::opaqueValueOutOfBounds, Error::Field{field, maximumLength}};
  for (size_t at = 0; at < text.size();) {
    const Utf8Step step = nextUtf8(text, at);  // A byte that is no UTF-8 gives U+FFFD, which is no letter.
    if (!isAllowedInOpaqueValue(step.codePoint))
      throw Error{Error::opaqueValueNotCanonical, Error::Field{field}};
    at += step.length;
  }
}

// Root ids in outcomes, aggregates, evidence, residuals and the scope are not checked here. Later
// each of them must name a declared root, and the ids of those are checked here.
void checkOpaqueValues(const DeltaBlameSnapshotDraft& draft, std::int64_t maximumLength) {
  const auto check = [&](const char* field, const auto& value) {
    checkOpaqueValue(value.rawValue, field, maximumLength);
  };
  const ScanCompletionMetadataDraft& metadata = draft.provenance.completionMetadata;
  check("scanModeIdentifier", metadata.scanModeIdentifier);
  check("policyRevision", metadata.policyRevision);
  check("policyFingerprint", draft.provenance.policyFingerprint);
  for (const DeltaBlameNormalizedRootDescriptor& root : metadata.rootDescriptors) {
    check("rootDescriptorID", root.id);
    check("rootToken", root.rootToken);
    check("rootFingerprint", root.fingerprint);
  }
  for (const DeltaBlameAggregate& aggregate : draft.aggregates)
    check("categoryKey", aggregate.key.categoryKey);
  for (const DeltaBlameObservation& observation : draft.evidence) {
    check("categoryKey", observation.categoryKey);
    if (observation.resourceToken) check("resourceToken", *observation.resourceToken);
    if (observation.pathToken) check("pathToken", *observation.pathToken);
  }
  for (const DeltaBlameRejectionReason& reason : draft.rejectionReasons) check("rejectionReason", reason);
}

/// The declared roots by their ids.
using Roots = std::unordered_map<RootID, const DeltaBlameNormalizedRootDescriptor*>;

// Some callers ignore the result and call this just to have an unknown id refused.
const DeltaBlameNormalizedRootDescriptor& declaredRoot(const Roots& roots, const RootID& id) {
  const auto root = roots.find(id);
  if (root == roots.end()) throw Error{Error::unknownRootReference, id};
  return *root->second;
}

// The returned map points into the provenance, so it may be used only while the draft is neither
// moved nor changed.
Roots checkedRoots(const DeltaBlameScanProvenance& provenance) {
  const auto& descriptors = provenance.completionMetadata.rootDescriptors;
  Roots roots;
  DeltaBlameRootSetFingerprint fingerprint;
  for (const DeltaBlameNormalizedRootDescriptor& root : descriptors) {
    checkSchemaVersion(root.schemaVersion);
    if (!roots.emplace(root.id, &root).second) throw Error{Error::duplicateRootDescriptorID, root.id};
    fingerprint.components.push_back(root.fingerprint);
  }
  // `make` sorts the collected fingerprints, so the draft's own set must already be sorted to be
  // equal. The versions can't differ here, as `validate` has checked the one in the draft.
  if (DeltaBlameRootSetFingerprint::make(std::move(fingerprint)) != provenance.rootSetFingerprint)
    throw Error{Error::rootFingerprintMismatch};

  // Together the two loops demand exactly one outcome for each declared root: the first refuses
  // unknown and repeated roots, the second finds those left out. The second goes through the
  // descriptors and not the map, so that the root it reports doesn't depend on hashing.
  std::unordered_set<RootID> ended;
  for (const DeltaBlameRootOutcome& outcome : provenance.rootOutcomes) {
    declaredRoot(roots, outcome.rootDescriptorID);
    if (!ended.insert(outcome.rootDescriptorID).second)
      throw Error{Error::duplicateRootOutcome, outcome.rootDescriptorID};
  }
  for (const DeltaBlameNormalizedRootDescriptor& root : descriptors)
    if (!ended.contains(root.id)) throw Error{Error::missingRootOutcome, root.id};
  return roots;
}

// Sums of bytes use the default error; a sum of counts names its own.
std::int64_t sum(std::int64_t left, std::int64_t right, Error::Kind overflow = Error::byteCountOverflow) {
  if (const auto total = exactSum(left, right)) return *total;
  throw Error{overflow};
}

/// The number of things that the scan found.
std::int64_t checkedSourceCount(const std::vector<DeltaBlameAggregate>& aggregates,
                                const DeltaBlameLimits& limits) {
  // Categories are counted once however many roots they occur in: 40 categories in each of two
  // roots make 80 aggregates but count as 40.
  std::unordered_set<DeltaBlameCategoryKey> categories;
  for (const DeltaBlameAggregate& aggregate : aggregates) categories.insert(aggregate.key.categoryKey);
  const auto categoryCount = static_cast<std::int64_t>(categories.size());
  if (categoryCount > limits.maximumCategories)
    throw Error{Error::tooManyCategories, Error::Count{categoryCount, limits.maximumCategories}};

  // Negative counts are not refused until `addAggregates`, which runs later. Counts of 5 and -5
  // therefore give 0 here, and the draft fails there.
  std::int64_t count = 0;
  for (const DeltaBlameAggregate& aggregate : aggregates)
    count = sum(count, aggregate.occurrenceCount, Error::invalidEvidenceCoverage);
  if (count > limits.maximumSourceObservations)
    throw Error{Error::tooManySourceObservations, Error::Count{count, limits.maximumSourceObservations}};
  return count;
}

/// All that a draft says about one aggregate key.
struct Account {
  // Both pointers lead into the draft and stay null until the aggregate or the residual of this
  // key turns up.
  const DeltaBlameAggregate* aggregate = nullptr;
  const DeltaBlameResidual* residual = nullptr;
  std::int64_t evidenceBytes = 0;
  std::int64_t evidenceCount = 0;

  // A null pointer means that a residual has no aggregate, or an aggregate no residual. For an
  // aggregate of 100 bytes in 3 items with 70 bytes of evidence in 2, the residual must say 100
  // and 70. Its remainder of 30 was already checked in `addResiduals`, which also keeps evidence
  // from exceeding the total.
  bool addsUp() const {
    return aggregate && residual && aggregate->occurrenceCount >= evidenceCount
           && residual->totalBytes == aggregate->byteCount && residual->evidenceBytes == evidenceBytes;
  }
};
using Accounts = std::unordered_map<DeltaBlameAggregateKey, Account, RecordHash>;

// Has to run before the evidence is added, which may only join accounts that exist.
void addAggregates(Accounts& accounts, const std::vector<DeltaBlameAggregate>& aggregates,
                   const Roots& roots) {
  for (const DeltaBlameAggregate& aggregate : aggregates) {
    declaredRoot(roots, aggregate.key.rootDescriptorID);
    if (!accounts.try_emplace(aggregate.key, Account{&aggregate}).second)
      throw Error{Error::duplicateAggregateKey, aggregate.key};
    if (aggregate.byteCount < 0 || aggregate.occurrenceCount < 0) throw Error{Error::negativeByteCount};
  }
}

DeltaBlameAggregateKey keyOf(const DeltaBlameObservation& observation) {
  return {observation.rootDescriptorID, observation.categoryKey};
}

bool hasFittingTokens(const DeltaBlameObservation& observation) {
  // A token that is present must be needed and well formed; one that is absent must not be needed.
  // So an item known by its path alone fails if it also has a resource token.
  const auto fits = [](const auto& token, bool isNeeded) {
    return token ? isNeeded && DeltaBlameIdentityTokenValidator::validate(token->rawValue) : !isNeeded;
  };
  using enum DeltaBlameIdentityTier;
  return fits(observation.resourceToken, observation.identityTier == strongSameRootResource)
         && fits(observation.pathToken, observation.identityTier != noStableIdentity);
}

void addEvidence(Accounts& accounts, const std::vector<DeltaBlameObservation>& evidence, const Roots& roots) {
  std::unordered_set<std::uint64_t> ordinals;
  for (const DeltaBlameObservation& observation : evidence) {
    if (declaredRoot(roots, observation.rootDescriptorID).rootToken != observation.rootToken)
      throw Error{Error::rootTokenMismatch, observation.rootDescriptorID};
    if (observation.byteCount < 0) throw Error{Error::negativeByteCount};
    // `find` and not `[]`, so that evidence without an aggregate is refused instead of opening an
    // account of its own.
    const auto account = accounts.find(keyOf(observation));
    if (account == accounts.end()) throw Error{Error::missingAggregateKey, keyOf(observation)};
    if (!ordinals.insert(observation.evidenceOrdinal).second)
      throw Error{Error::duplicateEvidenceOrdinal, observation.evidenceOrdinal};
    account->second.evidenceBytes = sum(account->second.evidenceBytes, observation.byteCount);
    ++account->second.evidenceCount;
    if (!hasFittingTokens(observation)) throw Error{Error::invalidIdentityTokens, observation.identityTier};
  }
}

void addResiduals(Accounts& accounts, const std::vector<DeltaBlameResidual>& residuals, const Roots& roots) {
  for (const DeltaBlameResidual& residual : residuals) {
    declaredRoot(roots, residual.key.rootDescriptorID);
    // The first two conditions keep the subtraction in range: with 0 <= evidence <= total it can't
    // overflow, and the residual can't be negative.
    const bool isWhole = residual.evidenceBytes >= 0 && residual.totalBytes >= residual.evidenceBytes
                         && residual.totalBytes - residual.evidenceBytes == residual.residualBytes;
    // `std::exchange` stores this residual and returns the one before it, so a non-null result
    // means a second residual for the key. `[]` may open an account without an aggregate, which
    // `addsUp` then refuses. That is why residuals come after the evidence, which would otherwise
    // find such accounts.
    if (!isWhole || std::exchange(accounts[residual.key].residual, &residual))
      throw Error{Error::invalidEvidenceCoverage};
  }
}

// Used both to check the coverage that a draft claims and to work it out anew once evidence has
// been dropped.
DeltaBlameEvidenceCoverage coverageOf(const std::vector<DeltaBlameObservation>& evidence,
                                      std::int64_t sourceCount, std::int64_t totalBytes) {
  using enum DeltaBlameCoverageKind;
  std::int64_t bytes = 0;
  for (const DeltaBlameObservation& observation : evidence) bytes = sum(bytes, observation.byteCount);
  const auto count = static_cast<std::int64_t>(evidence.size());
  // Both count and bytes must match. If only an item of 0 bytes is left out, the bytes still agree
  // but the count doesn't, and the coverage is bounded.
  const bool isFull = count == sourceCount && bytes == totalBytes;
  return {isFull ? full : boundedEvidence, sourceCount, count, totalBytes, bytes, totalBytes - bytes};
}

void checkScope(const DeltaBlameSnapshotDraft& draft, const Roots& roots) {
  const auto setOf = [](const std::vector<RootID>& ids) {
    return std::unordered_set<RootID>(ids.begin(), ids.end());
  };
  const auto& [included, excluded] = draft.comparableScope;
  std::unordered_set<RootID> named = setOf(included);
  named.insert(excluded.begin(), excluded.end());
  // The set is smaller than the two lists together if an id is repeated in one or stands in both:
  // a, b included and b excluded give 2 against 3.
  if (named.size() != included.size() + excluded.size()) throw Error{Error::invalidComparableScope};
  for (const auto* ids : {&included, &excluded})
    for (const RootID& id : *ids) declaredRoot(roots, id);

  const auto& [kind, comparableIDs] = draft.comparability;
  const bool isWhole = kind == DeltaBlameComparability::comparable;
  const bool isScoped = kind == DeltaBlameComparability::scopedComparable;
  // The ids are distinct and declared by now, so equal sizes mean that every root is named. A
  // comparable draft excludes none; a scoped one has roots on both sides, and its own ids are the
  // included ones in any order. The remaining kinds demand nothing more.
  const bool fits = (!isWhole && !isScoped)
                    || (named.size() == roots.size() && excluded.empty() == isWhole
                        && (isWhole || (!included.empty() && setOf(comparableIDs) == setOf(included))));
  if (!fits) throw Error{Error::invalidComparableScope};
}

void validate(const DeltaBlameSnapshotDraft& draft, const DeltaBlameLimits& limits) {
  const DeltaBlameScanProvenance& provenance = draft.provenance;
  checkSchemaVersion(draft.schemaVersion);
  checkSchemaVersion(provenance.completionMetadata.schemaVersion);
  checkSchemaVersion(provenance.rootSetFingerprint.schemaVersion);
  const auto rootCount = static_cast<std::int64_t>(provenance.completionMetadata.rootDescriptors.size());
  if (rootCount > limits.maximumRoots)
    throw Error{Error::tooManyRoots, Error::Count{rootCount, limits.maximumRoots}};
  checkOpaqueValues(draft, limits.maximumOpaqueValueLength);
  const Roots roots = checkedRoots(provenance);
  const std::int64_t sourceCount = checkedSourceCount(draft.aggregates, limits);

  // Aggregates, evidence and residuals must be added in this order, as each step relies on which
  // accounts exist by then.
  Accounts accounts;
  addAggregates(accounts, draft.aggregates, roots);
  addEvidence(accounts, draft.evidence, roots);
  addResiduals(accounts, draft.residuals, roots);
  // The map has no fixed order, but this error carries no key, so it doesn't matter which account
  // fails first.
  for (const auto& [key, account] : accounts)
    if (!account.addsUp()) throw Error{Error::invalidEvidenceCoverage};
  // Each account may fit while all of them together overflow, so the total is summed with its own
  // check.
  std::int64_t totalBytes = 0;
  for (const DeltaBlameAggregate& aggregate : draft.aggregates)
    totalBytes = sum(totalBytes, aggregate.byteCount);
  if (draft.evidenceCoverage != coverageOf(draft.evidence, sourceCount, totalBytes))
    throw Error{Error::invalidEvidenceCoverage};
  checkScope(draft, roots);
}

/// The order in which observations are kept as evidence. No two of one draft tie.
bool isBetterEvidence(const DeltaBlameObservation& a, const DeltaBlameObservation& b) {
  // The byte counts are swapped between the two sides, which puts larger items first within a
  // tier. A strong item of 10 bytes still comes before a path-only one of 1000. The ordinal
  // settles what is left, since `addEvidence` refused repeated ones; this makes the result of an
  // unstable sort definite.
  return std::tie(a.identityTier, b.byteCount, a.resourceToken, a.pathToken, a.rootDescriptorID,
                  a.categoryKey, a.evidenceOrdinal)
         < std::tie(b.identityTier, a.byteCount, b.resourceToken, b.pathToken, b.rootDescriptorID,
                    b.categoryKey, b.evidenceOrdinal);
}

std::vector<DeltaBlameResidual> residualsOf(const std::vector<DeltaBlameAggregate>& aggregates,
                                            const std::vector<DeltaBlameObservation>& evidence) {
  std::unordered_map<DeltaBlameAggregateKey, std::int64_t, RecordHash> evidenceBytes;
  // Plain addition is enough: `addEvidence` has summed these items with an overflow check, and
  // since then some may have been dropped but none added.
  for (const DeltaBlameObservation& observation : evidence)
    evidenceBytes[keyOf(observation)] += observation.byteCount;
  std::vector<DeltaBlameResidual> residuals;
  for (const auto& [key, byteCount, occurrenceCount] : aggregates) {
    // An aggregate whose evidence was all dropped, or that never had any, gets 0 here, and all its
    // bytes become residual.
    const std::int64_t bytes = evidenceBytes[key];
    residuals.push_back({key, byteCount, bytes, byteCount - bytes});
  }
  return residuals;
}

/// The draft, which keeps all rules, in the one form that stands for it.
DeltaBlameSnapshotDraft canonicalDraft(DeltaBlameSnapshotDraft draft, const DeltaBlameLimits& limits) {
  DeltaBlameScanProvenance& provenance = draft.provenance;
  // Ids are unique among the descriptors, and so are those among the outcomes, so neither sort has
  // ties to settle.
  std::ranges::sort(provenance.completionMetadata.rootDescriptors, {},
                    &DeltaBlameNormalizedRootDescriptor::id);
  std::ranges::sort(provenance.rootOutcomes, {}, &DeltaBlameRootOutcome::rootDescriptorID);

  std::vector<DeltaBlameObservation>& evidence = draft.evidence;
  // Items without an identity can't be recognised in another snapshot. They leave the evidence,
  // but their bytes stay in the aggregates and so move to the residuals.
  std::erase_if(evidence, [](const DeltaBlameObservation& observation) {
    return observation.identityTier == DeltaBlameIdentityTier::noStableIdentity;
  });
  // Must come before the cut, which keeps the front of the list.
  std::ranges::sort(evidence, isBetterEvidence);
  if (std::cmp_greater(evidence.size(), limits.maximumEvidenceEntries))
    evidence.resize(static_cast<size_t>(limits.maximumEvidenceEntries));

  // The count and the total of the source stay as checked; only the evidence side is new. If 3
  // items of 100 bytes were listed in full and one of 30 bytes was dropped, this gives 2 items, 70
  // bytes, a residual of 30 and bounded evidence.
  draft.evidenceCoverage =
      coverageOf(evidence, draft.evidenceCoverage.sourceObservationCount, draft.evidenceCoverage.totalBytes);
  // Sorted before the residuals are made, because these take over the order of the aggregates.
  std::ranges::sort(draft.aggregates, {}, &DeltaBlameAggregate::key);
  draft.residuals = residualsOf(draft.aggregates, evidence);
  std::ranges::stable_sort(draft.rejectionReasons);
  return draft;
}

}  // namespace

std::expected<DeltaBlameSnapshotDraftEnvelope, DeltaBlameValidationError>
DeltaBlameSnapshotDraftEnvelope::make(DeltaBlameSnapshotDraft draft, const DeltaBlameLimits& limits) {
  try {
    checkLimits(limits);
    validate(draft, limits);
    // The draft is moved only after `validate` has returned, as the maps in there point into it.
    return DeltaBlameSnapshotDraftEnvelope(canonicalDraft(std::move(draft), limits), limits);
  } catch (Error& error) {
    // Only validation errors become a result. Other exceptions, such as a failed allocation, go on
    // to the caller.
    return std::unexpected(std::move(error));
  }
}
