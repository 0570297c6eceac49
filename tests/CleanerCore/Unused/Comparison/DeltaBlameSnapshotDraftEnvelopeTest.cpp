/*
 * Envelope::make checks a snapshot draft against limits and against itself, then returns it in one
 * settled form, or returns the first error. Most tests start from a draft that is known to pass,
 * spoil a copy and compare the error. Where a draft has two faults, the expected error fixes which
 * check runs first, so reordering checks in make can break these tests even if every rule is still
 * there. The later tests cover the settled form: text equivalence, list order, and the cut to the
 * strongest evidence with its recomputed sums.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "CleanerCore/Unused/Comparison/DeltaBlameSnapshotDraftEnvelope.h"
#include "DeltaBlameSnapshots.h"
#include "testsupport/ErrorOf.h"

using Draft = DeltaBlameSnapshotDraft;
using Envelope = DeltaBlameSnapshotDraftEnvelope;
using Error = DeltaBlameValidationError;
using enum DeltaBlameValidationError::Kind;

namespace {

constexpr std::int64_t largest = std::numeric_limits<std::int64_t>::max();

/// Two roots with two files in each.
Draft example() {
  // The tables below rely on these positions: the first evidence entry is a file in "home" with a
  // strong resource identity, and the fourth is a place in "work" known by its path.
  return snapshotOf({observedFile(1, 10), observedFile(2, 30, "home", "logs"), observedFile(3, 20, "work"),
                     observedPlace(4, 50, "work")},
                    {"home", "work"});
}

/// One file of the size, and others that are known by their sum alone.
Draft bounded(std::int64_t evidenceBytes, std::int64_t totalBytes, std::int64_t count) {
  Draft draft = snapshotOf({observedFile(1, evidenceBytes)});
  // The aggregate, the residual and the coverage all state the same sums and have to change
  // together, or the draft is refused. For 10 evidence bytes out of 10 the rest is 0, even when
  // more than one file is counted.
  const std::int64_t rest = totalBytes - evidenceBytes;
  draft.aggregates[0].byteCount = totalBytes;
  draft.aggregates[0].occurrenceCount = count;
  draft.residuals[0] = {draft.aggregates[0].key, totalBytes, evidenceBytes, rest};
  draft.evidenceCoverage = {
      DeltaBlameCoverageKind::boundedEvidence, count, 1, totalBytes, evidenceBytes, rest};
  return draft;
}

// The text travels as the only rejection reason of a draft without evidence. The result is nullopt
// when the text is accepted.
std::optional<Error> errorOfText(std::string text, std::int64_t maximumLength = 256) {
  Draft draft = snapshotOf({});
  draft.rejectionReasons = {{std::move(text)}};
  return errorOf(Envelope::make(draft, {.maximumOpaqueValueLength = maximumLength}));
}

}  // namespace

TEST(DeltaBlameSnapshotDraftEnvelope, RefusesLimitsBeforeItLooksAtTheDraft) {
  Draft broken = example();
  // This version would be an error of its own, so getting a limit error shows that the limits come
  // first.
  broken.schemaVersion = 2;
  // The first case breaks two limits and expects the name of maximumSnapshots. The others go one
  // past 4 MiB, below zero, and one past the 256 bytes that are accepted elsewhere.
  const std::pair<DeltaBlameLimits, const char*> cases[] = {
      {{.maximumSnapshots = 0, .maximumRoots = 65}, "maximumSnapshots"},
      {{.maximumEncodedStoreBytes = 4'194'305}, "maximumEncodedStoreBytes"},
      {{.maximumRoots = -1}, "maximumRoots"},
      {{.maximumOpaqueValueLength = 257}, "maximumOpaqueValueLength"},
  };
  for (const auto& [limits, name] : cases)
    EXPECT_EQ(errorOf(Envelope::make(broken, limits)), (Error{invalidLimit, Error::Field{name}}));
  // Limits of 1 are still valid, and a draft with neither evidence nor roots fits within them.
  EXPECT_TRUE(Envelope::make(snapshotOf({}, {}), {1, 1, 1, 1, 1, 1, 1, 1, 9}));
}

TEST(DeltaBlameSnapshotDraftEnvelope, NamesTheFirstRuleThatIsBroken) {
  const DeltaBlameRootDescriptorID home = {"home"}, nowhere = {"nowhere"};
  const DeltaBlameAggregateKey homeCaches = {home, {"caches"}}, homeGames = {home, {"games"}};
  // Several cases spoil a second thing that a later check would refuse. The error listed is that
  // of the earlier check, so these cases pin the order as well as the rule.
  const struct {
    std::function<void(Draft&)> spoil;
    Error error;
  } cases[] = {
      // Versions
      {[](Draft& draft) {
         // Both versions are wrong, and the 2 of the draft itself is reported before the 3 of the
         // fingerprint.
         draft.schemaVersion = 2;
         draft.provenance.rootSetFingerprint.schemaVersion = 3;
       },
       {invalidSchemaVersion, std::int64_t{2}}},
      {[](Draft& draft) { draft.provenance.completionMetadata.schemaVersion = 0; },
       {invalidSchemaVersion, std::int64_t{0}}},
      {[](Draft& draft) { draft.provenance.rootSetFingerprint.schemaVersion = 3; },
       {invalidSchemaVersion, std::int64_t{3}}},
      // Texts
      {[](Draft& draft) {
         // An empty text counts as out of bounds, and the error carries the limit of 256. The
         // slash in the rejection reason would fail later.
         draft.provenance.completionMetadata.scanModeIdentifier = {};
         draft.rejectionReasons = {{"/"}};
       },
       {opaqueValueOutOfBounds, Error::Field{"scanModeIdentifier", 256}}},
      {[](Draft& draft) {
         // Texts of the root descriptors are read before those of the evidence, so the bad path
         // token goes unreported.
         draft.provenance.completionMetadata.rootDescriptors[1].fingerprint = {"a/b"};
         draft.evidence[0].pathToken = {{"="}};
       },
       {opaqueValueNotCanonical, Error::Field{"rootFingerprint"}}},
      {[](Draft& draft) { draft.evidence[0].pathToken = {{"="}}; },
       {opaqueValueNotCanonical, Error::Field{"pathToken"}}},
      // Roots
      {[](Draft& draft) { draft.provenance.completionMetadata.rootDescriptors[1].schemaVersion = 2; },
       {invalidSchemaVersion, std::int64_t{2}}},
      {[](Draft& draft) { draft.provenance.completionMetadata.rootDescriptors[1].id = {"home"}; },
       {duplicateRootDescriptorID, home}},
      {[](Draft& draft) {
         // The components must stand in their settled order, and this is checked before the
         // cleared outcomes are noticed.
         std::ranges::reverse(draft.provenance.rootSetFingerprint.components);
         draft.provenance.rootOutcomes.clear();
       },
       {rootFingerprintMismatch}},
      {[](Draft& draft) {
         // The list now holds an unknown root and, at its end, a repeated one. The unknown root is
         // reported.
         draft.provenance.rootOutcomes[0].rootDescriptorID = {"nowhere"};
         draft.provenance.rootOutcomes.push_back(draft.provenance.rootOutcomes[1]);
       },
       {unknownRootReference, nowhere}},
      {[](Draft& draft) { draft.provenance.rootOutcomes[1] = draft.provenance.rootOutcomes[0]; },
       {duplicateRootOutcome, home}},
      {[](Draft& draft) { draft.provenance.rootOutcomes.clear(); }, {missingRootOutcome, home}},
      // Sums
      {[](Draft& draft) {
         // Adding the files of the other aggregates would overflow the count. That is refused as
         // bad coverage, before the unknown root is looked up.
         draft.aggregates[0].occurrenceCount = largest;
         draft.aggregates[0].key.rootDescriptorID = {"nowhere"};
       },
       {invalidEvidenceCoverage}},
      {[](Draft& draft) {
         // The other aggregates hold three files, so the sum is 49,998 + 3 = 50,001, one over the
         // limit. The count is also checked before the root.
         draft.aggregates[0].occurrenceCount = 49'998;
         draft.aggregates[0].key.rootDescriptorID = {"nowhere"};
       },
       {tooManySourceObservations, Error::Count{50'001, 50'000}}},
      {[](Draft& draft) { draft.aggregates[0].key.rootDescriptorID = {"nowhere"}; },
       {unknownRootReference, nowhere}},
      {[](Draft& draft) {
         // The copy repeats the key and has a negative size, and the repeated key is reported
         // first.
         draft.aggregates[1] = draft.aggregates[0];
         draft.aggregates[1].byteCount = -1;
       },
       {duplicateAggregateKey, homeCaches}},
      {[](Draft& draft) { draft.aggregates[1].occurrenceCount = -1; }, {negativeByteCount}},
      // Evidence
      {[](Draft& draft) { draft.evidence[0].rootDescriptorID = {"nowhere"}; },
       {unknownRootReference, nowhere}},
      {[](Draft& draft) {
         // The token is compared with that of the root before the size is checked.
         draft.evidence[0].rootToken = {"other"};
         draft.evidence[0].byteCount = -1;
       },
       {rootTokenMismatch, home}},
      {[](Draft& draft) {
         // A negative size is reported before the category that has no aggregate.
         draft.evidence[0].byteCount = -1;
         draft.evidence[0].categoryKey = {"games"};
       },
       {negativeByteCount}},
      {[](Draft& draft) { draft.evidence[0].categoryKey = {"games"}; }, {missingAggregateKey, homeGames}},
      {[](Draft& draft) {
         // Evidence 1 and 2 now share the ordinal 1, which is found before the lost path token.
         draft.evidence[1].evidenceOrdinal = 1;
         draft.evidence[1].pathToken.reset();
       },
       {duplicateEvidenceOrdinal, std::uint64_t{1}}},
      {[](Draft& draft) {
         // Either size fits by itself, but their sum does not. The overflow is reported before the
         // identity tokens of the last entry are checked.
         draft.evidence[2].byteCount = draft.evidence[3].byteCount = largest;
         draft.evidence[3].pathToken.reset();
       },
       {byteCountOverflow}},
      {[](Draft& draft) { draft.evidence[0].pathToken.reset(); },
       {invalidIdentityTokens, DeltaBlameIdentityTier::strongSameRootResource}},
      {[](Draft& draft) { draft.evidence[3].resourceToken = draft.evidence[0].resourceToken; },
       {invalidIdentityTokens, DeltaBlameIdentityTier::scopedPath}},
      {[](Draft& draft) { draft.evidence[3].pathToken->rawValue.back() = 'A'; },
       {invalidIdentityTokens, DeltaBlameIdentityTier::scopedPath}},
      {[](Draft& draft) { draft.evidence[3].identityTier = DeltaBlameIdentityTier::noStableIdentity; },
       {invalidIdentityTokens, DeltaBlameIdentityTier::noStableIdentity}},
      // Residuals
      {[](Draft& draft) {
         // The fault in the second residual wins over the one in the first, so the roots of all
         // residuals are checked before their keys are matched with aggregates.
         draft.residuals[0].key.categoryKey = {"games"};
         draft.residuals[1].key.rootDescriptorID = {"nowhere"};
       },
       {unknownRootReference, nowhere}},
      {[](Draft& draft) { draft.residuals[0].key.categoryKey = {"games"}; }, {invalidEvidenceCoverage}},
      {[](Draft& draft) { draft.residuals[1].key = draft.residuals[0].key; }, {invalidEvidenceCoverage}},
      {[](Draft& draft) { draft.residuals.pop_back(); }, {invalidEvidenceCoverage}},
      {[](Draft& draft) {
         // Twice the largest value wraps to exactly -2 in 64 bits, so a sum that wrapped around
         // would seem to balance. The row must still be refused.
         draft.residuals[0].totalBytes = -2;
         draft.residuals[0].evidenceBytes = largest;
         draft.residuals[0].residualBytes = largest;
       },
       {invalidEvidenceCoverage}},
      {[](Draft& draft) { draft.residuals[0].residualBytes = 1; }, {invalidEvidenceCoverage}},
      {[](Draft& draft) { draft.aggregates[0].byteCount = 11; }, {invalidEvidenceCoverage}},
      {[](Draft& draft) { draft.aggregates[0].occurrenceCount = 0; }, {invalidEvidenceCoverage}},
      {[](Draft& draft) {
         // Both rows are kept consistent: aggregate and residual agree on the total, and evidence
         // plus rest gives that total. Only the sum over the rows overflows, which gives
         // byteCountOverflow instead of a coverage error.
         for (const size_t index : {0, 1}) {
           draft.aggregates[index].byteCount = draft.residuals[index].totalBytes = largest;
           draft.residuals[index].residualBytes = largest - draft.residuals[index].evidenceBytes;
         }
       },
       {byteCountOverflow}},
      {[](Draft& draft) { draft.evidenceCoverage.kind = DeltaBlameCoverageKind::scoped; },
       {invalidEvidenceCoverage}},
      {[](Draft& draft) { draft.evidenceCoverage.kind = DeltaBlameCoverageKind::boundedEvidence; },
       {invalidEvidenceCoverage}},
      {[](Draft& draft) { draft.evidenceCoverage.sourceObservationCount = 5; }, {invalidEvidenceCoverage}},
      // Scope
      {[&](Draft& draft) { draft.comparableScope.excludedRootDescriptorIDs = {nowhere, home}; },
       {invalidComparableScope}},
      {[&](Draft& draft) { draft.comparableScope.excludedRootDescriptorIDs = {nowhere}; },
       {unknownRootReference, nowhere}},
      {[&](Draft& draft) { draft.comparableScope = {{home}, {{"work"}}}; }, {invalidComparableScope}},
      {[&](Draft& draft) { draft.comparableScope.includedRootDescriptorIDs.pop_back(); },
       {invalidComparableScope}},
      {[&](Draft& draft) {
         // Naming both roots of the draft as scoped comparable is refused.
         draft.comparability = {DeltaBlameComparability::scopedComparable, {home, {"work"}}};
       },
       {invalidComparableScope}},
      {[&](Draft& draft) {
         // The scope puts home and work on different sides, and naming work as the comparable root
         // contradicts it.
         draft.comparableScope = {{home}, {{"work"}}};
         draft.comparability = {DeltaBlameComparability::scopedComparable, {{"work"}}};
       },
       {invalidComparableScope}},
  };
  // If the untouched example were refused, the cases below would prove nothing, so the test stops
  // here.
  ASSERT_EQ(errorOf(Envelope::make(example())), std::nullopt);
  int number = 0;
  for (const auto& [spoil, error] : cases) {
    // Each case gets a fresh draft, so no damage carries over to the next.
    Draft draft = example();
    spoil(draft);
    // The functions cannot be printed usefully, so the message gives the position in the table,
    // counted from zero.
    EXPECT_EQ(errorOf(Envelope::make(draft)), error)
        << "case " << number << " of kind " << static_cast<int>(error.kind);
    ++number;
  }
}

TEST(DeltaBlameSnapshotDraftEnvelope, CountsRootsAndCategoriesBeforeItReadsThem) {
  Draft draft = example();
  // An empty identifier is an error too, but two roots against a limit of one are reported first.
  draft.provenance.completionMetadata.scanModeIdentifier = {};
  EXPECT_EQ(errorOf(Envelope::make(draft, {.maximumRoots = 1})), (Error{tooManyRoots, Error::Count{2, 1}}));
  draft = example();
  // This count would overflow when summed, yet the number of categories is checked before any
  // summing.
  draft.aggregates[0].occurrenceCount = largest;
  EXPECT_EQ(errorOf(Envelope::make(draft, {.maximumCategories = 1})),
            (Error{tooManyCategories, Error::Count{2, 1}}));
}

TEST(DeltaBlameSnapshotDraftEnvelope, TakesLettersMarksAndNumbersOfAllScripts) {
  const Error foreign = {opaqueValueNotCanonical, Error::Field{"rejectionReason"}};
  // Beyond plain ASCII this takes a combining accent, kana, and number characters that are not
  // decimal digits.
  for (const char* text : {"aZ9-_.:", "Größe", "e\u0301", "かな", "²Ⅷ½"})
    EXPECT_EQ(errorOfText(text), std::nullopt) << text;
  // Spaces, symbols and emoji are refused, and so are a byte that is not valid UTF-8 and the
  // replacement character itself.
  for (const char* text : {"a b", "a/b", "a+b", "a=b", "a\xFF", "\uFFFD", "😀"})
    EXPECT_EQ(errorOfText(text), foreign) << text;

  const Error outOfBounds = {opaqueValueOutOfBounds, Error::Field{"rejectionReason", 20}};
  EXPECT_EQ(errorOfText("", 20), outOfBounds);
  // Slashes are not allowed either, but the length is checked before the content.
  EXPECT_EQ(errorOfText(std::string(21, '/'), 20), outOfBounds);
  // Length is counted in UTF-8 bytes, not characters: ten times two bytes plus one makes 21, over
  // the limit of 20, though there are only 11 characters. Without the last letter it is exactly 20
  // and passes.
  EXPECT_EQ(errorOfText("ääääääääääa", 20), outOfBounds);
  EXPECT_EQ(errorOfText("ääääääääää", 20), std::nullopt);
}

TEST(DeltaBlameSnapshotDraftEnvelope, TakesTextsThatLookTheSameAsOne) {
  const Draft draft = snapshotOf({observedFile(1, 10, "Caf\u00e9")}, {"Caf\u00e9"});
  Draft typedOtherwise = draft;
  // The same name is now spelled as an e with a combining accent, while the root descriptor keeps
  // the single character. Both references must still find their root.
  typedOtherwise.evidence[0].rootDescriptorID = {"Cafe\u0301"};
  typedOtherwise.provenance.rootOutcomes[0].rootDescriptorID = {"Cafe\u0301"};
  const Envelope envelope = Envelope::make(draft).value(), other = Envelope::make(typedOtherwise).value();
  EXPECT_EQ(envelope, other);
  // Equal envelopes need equal hashes, or hashed containers would treat them as different.
  EXPECT_EQ(RecordHash()(envelope), RecordHash()(other));
}

TEST(DeltaBlameSnapshotDraftEnvelope, GivesTheSameScanTheSameForm) {
  Draft draft = example();
  draft.rejectionReasons = {{"b"}, {"a"}, {"b"}};
  const Envelope envelope = Envelope::make(draft).value();
  // Normalizing a draft that is already in its settled form must change nothing.
  EXPECT_EQ(Envelope::make(envelope.draft()), envelope);

  auto& metadata = draft.provenance.completionMetadata;
  // The components of the root fingerprint stay as they were, so they are compared with the
  // settled order of the descriptors and not with the order given.
  std::ranges::reverse(metadata.rootDescriptors);
  std::ranges::reverse(draft.provenance.rootOutcomes);
  std::ranges::reverse(draft.aggregates);
  std::ranges::reverse(draft.residuals);
  std::ranges::reverse(draft.evidence);
  // Reversing b, a, b would give the same list again, so this one is rotated to a, b, b instead.
  std::ranges::rotate(draft.rejectionReasons, draft.rejectionReasons.begin() + 1);
  EXPECT_EQ(Envelope::make(draft), envelope);

  // The included roots of the scope are the exception: they keep the order in which they were
  // given.
  std::ranges::reverse(draft.comparableScope.includedRootDescriptorIDs);
  EXPECT_EQ(Envelope::make(draft).value().draft().comparableScope, draft.comparableScope);
}

TEST(DeltaBlameSnapshotDraftEnvelope, KeepsTheSurestAndLargestEvidence) {
  // This is the largest entry by far but has no identity, so a choice made by size alone would
  // keep it first.
  DeltaBlameObservation nameless = observedPlace(9, 1000);
  nameless.identityTier = DeltaBlameIdentityTier::noStableIdentity;
  nameless.pathToken.reset();
  const Draft draft = snapshotOf({observedFile(1, 10), nameless, observedPlace(2, 500), observedFile(4, 30),
                                  observedFile(3, 30), observedPlace(5, 600)});
  const auto kept = [&](std::int64_t maximum) {
    const Draft cut = Envelope::make(draft, {.maximumEvidenceEntries = maximum}).value().draft();
    std::vector<std::uint64_t> ordinals;
    for (const DeltaBlameObservation& observation : cut.evidence)
      ordinals.push_back(observation.evidenceOrdinal);
    return std::pair(ordinals, cut.evidenceCoverage);
  };
  using enum DeltaBlameCoverageKind;
  // Resource identity goes before path identity, then larger before smaller, then the lower
  // ordinal, which puts 3 before 4 at 30 bytes each. Of 2170 bytes, 60 are kept and 2110 remain.
  EXPECT_EQ(kept(2), std::pair(std::vector<std::uint64_t>{3, 4},
                               DeltaBlameEvidenceCoverage{boundedEvidence, 6, 2, 2170, 60, 2110}));
  // There is room for all six, but the entry without identity is still left out. The files come
  // first, then the places of 600 and 500 bytes, for 1170 bytes in all, and its 1000 bytes become
  // the rest.
  EXPECT_EQ(kept(2000), std::pair(std::vector<std::uint64_t>{3, 4, 1, 5, 2},
                                  DeltaBlameEvidenceCoverage{boundedEvidence, 6, 5, 2170, 1170, 1000}));
  const Draft cut = Envelope::make(draft, {.maximumEvidenceEntries = 2}).value().draft();
  // The cut also rewrites the residual, so its evidence and rest match the shorter list.
  EXPECT_EQ(cut.residuals, (std::vector<DeltaBlameResidual>{{{{"home"}, {"caches"}}, 2170, 60, 2110}}));
}

TEST(DeltaBlameSnapshotDraftEnvelope, TakesFilesThatAreKnownByTheirSum) {
  // Both the byte total and the count of 50,000 sit exactly at their upper bounds.
  EXPECT_TRUE(Envelope::make(bounded(10, largest, 50'000)));
  // All bytes but not all files: the rest is empty.
  EXPECT_TRUE(Envelope::make(bounded(10, 10, 2)));
  // The same numbers passed as bounded evidence. Full coverage needs evidence for every file, and
  // here there is one entry for two files, even though no bytes are left over.
  Draft draft = bounded(10, 10, 2);
  draft.evidenceCoverage.kind = DeltaBlameCoverageKind::full;
  EXPECT_EQ(errorOf(Envelope::make(draft)), Error{invalidEvidenceCoverage});
}
