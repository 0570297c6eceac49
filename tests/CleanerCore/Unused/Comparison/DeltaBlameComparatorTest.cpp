/*
 * Compares pairs of small snapshots and checks every part of the answer: the entries and their
 * classification, sums per root and category, the bytes no entry explains, warnings, and the error
 * when a comparison is refused. Drafts come from snapshotOf with numbered observations, and the
 * tests then change single fields to bring about one case at a time. An observation from
 * observedFile is recognised by its resource, one from observedPlace only by its path. The last
 * tests depend on the order of the comparator's checks and sums, since the first one that fails
 * names the error.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "CleanerCore/Unused/Comparison/DeltaBlameComparator.h"
#include "DeltaBlameSnapshots.h"
#include "testsupport/ErrorOf.h"

using DeltaBlameComparator::compare;
using Comparability = DeltaBlameComparability;
using Comparison = DeltaBlameComparison;
using Draft = DeltaBlameSnapshotDraft;
using Error = DeltaBlameComparisonError;
using Observations = std::vector<DeltaBlameObservation>;
using enum DeltaBlameClassification;
using enum DeltaBlameComparisonWarning;

namespace {

// The lowest value has no positive counterpart, so it is reached by way of -largest - 1, which
// does not overflow.
constexpr std::int64_t largest = std::numeric_limits<std::int64_t>::max(), lowest = -largest - 1;

DeltaBlameEntry onlyEntry(const Observations& before, const Observations& now) {
  const auto comparison = compare(snapshotOf(before), snapshotOf(now));
  // ASSERT works only in functions that return nothing, so this one expects and then falls back to
  // an empty entry, which lets the caller go on after a failure.
  EXPECT_TRUE(comparison && comparison->entries.size() == 1);
  return comparison && !comparison->entries.empty() ? comparison->entries[0] : DeltaBlameEntry();
}

DeltaBlameObservation with(DeltaBlameObservation observation, auto change) {
  change(observation);
  return observation;
}

/// A draft of three roots that offers some of them.
Draft scoped(std::vector<DeltaBlameRootDescriptorID> included,
             std::vector<DeltaBlameRootDescriptorID> excluded) {
  // The sizes 1, 2 and 4 give each choice of roots its own sum, so a byte count tells which roots
  // were counted.
  Draft draft = snapshotOf({observedFile(1, 1, "a"), observedFile(2, 2, "b"), observedFile(3, 4, "c")},
                           {"a", "b", "c"});
  // Copies the included roots before the next line moves them away. In the other order the
  // comparability would get an empty list.
  draft.comparability = {Comparability::scopedComparable, included};
  draft.comparableScope = {std::move(included), std::move(excluded)};
  return draft;
}

std::vector<std::string> textsOf(const auto& values) {
  std::vector<std::string> texts;
  for (const auto& value : values) texts.push_back(value.rawValue);
  return texts;
}

}  // namespace

TEST(DeltaBlameComparator, ExplainsWhatChanged) {
  // Item 1 grows by 30, item 2 with 50 bytes is gone, item 3 stays at 7 and item 4 is new with
  // 1000. That makes 100 + 50 + 7 = 157 bytes before and 130 + 7 + 1000 = 1137 now, a difference
  // of 980.
  Draft before = snapshotOf({observedFile(1, 100), observedFile(2, 50), observedPlace(3, 7, "home", "logs")});
  Draft now = snapshotOf(
      {observedFile(1, 130), observedPlace(3, 7, "home", "logs"), observedFile(4, 1000, "home", "games")});
  // Two different ids, so that a mix-up of baseline and current would show.
  before.snapshotID = Uuid::random();
  now.snapshotID = Uuid::random();
  const Comparison comparison = compare(before, now).value();

  const auto key = [](const char* category) { return DeltaBlameAggregateKey{{"home"}, {category}}; };
  const auto token = [](int number) { return fmt::format("hmac-sha256-v1:{:064x}", number); };
  const auto entry = [&](DeltaBlameClassification classification, int number, const char* category,
                         std::int64_t baselineBytes, std::int64_t currentBytes) {
    DeltaBlameEntry made = {.classification = classification,
                            .rootDescriptorID = {"home"},
                            .resourceToken = {{token(number)}},
                            .evidenceKey = {"resource:" + token(number)},
                            .baselineBytes = baselineBytes,
                            .currentBytes = currentBytes,
                            .byteDelta = currentBytes - baselineBytes};
    // An added item has no earlier category or path and one no longer observed has no current one,
    // so the fields of that side stay empty.
    if (classification != added) {
      made.baselineCategoryKey = {{category}};
      made.baselinePathToken = {{token(number)}};
    }
    if (classification != noLongerObserved) {
      made.currentCategoryKey = {{category}};
      made.currentPathToken = {{token(number)}};
    }
    return made;
  };
  // This item is known by its path only, so it has no resource token and its evidence key starts
  // with path.
  DeltaBlameEntry place = entry(unchanged, 3, "logs", 7, 7);
  place.resourceToken.reset();
  place.evidenceKey = {"path:" + token(3)};

  const Comparison expected = {
      .baselineSnapshotID = before.snapshotID,
      .currentSnapshotID = now.snapshotID,
      .coverage = DeltaBlameCoverageKind::full,
      .comparableScope = {{{"home"}}, {}},
      .baselineComparableBytes = 157,
      .currentComparableBytes = 1137,
      .byteDelta = 980,
      .evidenceByteDelta = 980,
      .residualByteDelta = 0,
      .aggregateDeltas = {{key("caches"), 150, 130, -20, -20, 0},
                          {key("games"), 0, 1000, 1000, 1000, 0},
                          {key("logs"), 7, 7, 0, 0, 0}},
      .entries = {entry(added, 4, "games", 0, 1000), entry(noLongerObserved, 2, "caches", 50, 0),
                  entry(grown, 1, "caches", 100, 130), place},
      .classificationCounts = {{unchanged, 1}, {grown, 1}, {added, 1}, {noLongerObserved, 1}}};
  EXPECT_EQ(toJson(comparison), toJson(expected));
  EXPECT_EQ(comparison, expected);
  EXPECT_EQ(fromJson<Comparison>(toJson(comparison)), comparison);
}

TEST(DeltaBlameComparator, TellsWhatHappenedToAnItem) {
  const DeltaBlameObservation file = observedFile(1, 10), place = observedPlace(1, 10);
  // The inner lambda copies size, because it runs after the outer call has ended.
  const auto setSize = [](std::int64_t size) { return [=](auto& item) { item.byteCount = size; }; };
  const auto moved = with(file, [](auto& item) { item.pathToken = observedFile(2, 0).pathToken; });
  const auto undated = with(file, [](auto& item) { item.creationDate.reset(); });
  // One millisecond is enough to make it another file that happens to have the same resource
  // token.
  const auto newer = with(file, [](auto& item) { ++item.creationDate->millisecondsSince1970; });
  const auto folder =
      with(file, [](auto& item) { item.resourceType = DeltaBlameResourceTypeCorroborator::directory; });
  const auto link =
      with(file, [](auto& item) { item.resourceType = DeltaBlameResourceTypeCorroborator::symbolicLink; });
  const auto written = with(file, [](auto& item) { item.lastModified = DeltaBlameDate{1}; });
  const auto logged = with(file, [](auto& item) { item.categoryKey = {"logs"}; });
  // The same resource a second time, at another path, for cases where one snapshot holds it twice.
  const auto twin = with(moved, [](auto& item) { item.evidenceOrdinal = 2; });
  // A contradiction in category, creation date or kind makes an item ambiguous, while an unknown
  // date contradicts nothing. A new path makes a probable move even if the size has changed too.
  // Two observations of one resource on either side are ambiguous, whatever the other side holds.
  const struct {
    const char* what;
    Observations before, now;
    DeltaBlameClassification classification;
  } cases[] = {
      {"the same", {file}, {file}, unchanged},
      {"written to", {file}, {written}, unchanged},
      {"larger", {file}, {with(file, setSize(11))}, grown},
      {"smaller", {place}, {with(place, setSize(9))}, shrunk},
      {"new", {}, {file}, added},
      {"gone", {place}, {}, noLongerObserved},
      {"moved", {file}, {moved}, probableMove},
      {"moved and grown", {file}, {with(moved, setSize(20))}, probableMove},
      {"another category", {file}, {logged}, ambiguous},
      {"another file with the same number", {file}, {newer}, ambiguous},
      {"no known date", {file}, {undated}, unchanged},
      {"another kind of thing", {folder}, {link}, ambiguous},
      {"no known kind", {folder}, {file}, unchanged},
      {"two before", {file, twin}, {file}, ambiguous},
      {"two now", {}, {file, twin}, ambiguous},
  };
  for (const auto& [what, before, now, classification] : cases)
    EXPECT_EQ(rawValue(onlyEntry(before, now).classification), rawValue(classification)) << what;

  // Sums are kept for a group, but a path or category only where its members agree. Before, 10 +
  // 10 = 20 bytes share a category and lie at two paths; now the path is the same and the
  // categories differ.
  const DeltaBlameEntry twins = onlyEntry({file, twin}, {logged, file});
  EXPECT_EQ(twins.baselineBytes, 20);
  EXPECT_EQ(twins.baselinePathToken, std::nullopt);
  EXPECT_EQ(twins.baselineCategoryKey, file.categoryKey);
  EXPECT_EQ(twins.currentPathToken, file.pathToken);
  EXPECT_EQ(twins.currentCategoryKey, std::nullopt);
}

TEST(DeltaBlameComparator, MovesTheBytesOfAnItemToItsNewCategory) {
  const auto comparison =
      compare(snapshotOf({observedFile(1, 10), observedFile(2, 5, "home", "logs")}),
              snapshotOf({observedFile(1, 30, "home", "logs"), observedFile(2, 5, "home", "logs")}));
  const DeltaBlameAggregateKey caches = {{"home"}, {"caches"}}, logs = {{"home"}, {"logs"}};
  // The item's growth from 10 to 30 is not booked as 20 in one place: caches loses the old 10 and
  // logs gains the new 30, which takes it from 5 to 35.
  EXPECT_EQ(comparison->aggregateDeltas,
            (std::vector<DeltaBlameAggregateDelta>{{caches, 10, 0, -10, -10, 0}, {logs, 5, 35, 30, 30, 0}}));
}

TEST(DeltaBlameComparator, SeparatesTheSameTokenInTwoRoots) {
  const Draft draft = snapshotOf({observedFile(1, 10), observedFile(1, 10, "work")}, {"home", "work"});
  const auto comparison = compare(draft, draft);
  ASSERT_EQ(comparison->entries.size(), 2u);
  EXPECT_EQ(comparison->entries[1].rootDescriptorID.rawValue, "work");
}

TEST(DeltaBlameComparator, CountsWhatItCannotListAsUnexplained) {
  // Without an identity these 1000 bytes count in the sums but can have no entry. The others
  // explain 10 + 30 + 20 = 60, and the 1000 remain as residual.
  DeltaBlameObservation nameless = observedPlace(4, 1000);
  nameless.identityTier = DeltaBlameIdentityTier::noStableIdentity;
  nameless.pathToken.reset();
  const Draft now = snapshotOf({observedFile(1, 10), observedFile(2, 30), observedPlace(3, 20), nameless});
  const auto whole = compare(snapshotOf({}), now);
  EXPECT_EQ(whole->evidenceByteDelta, 60);
  EXPECT_EQ(whole->residualByteDelta, 1000);
  EXPECT_EQ(whole->warnings.size(), 0u);

  // The cap keeps the largest changes, 30 + 20 = 50. The 10 bytes cut off join the residual, 1000
  // + 10 = 1010, and the classification counts cover only the two entries listed.
  const auto capped = compare(snapshotOf({}), now, {.maximumComparisonEntries = 2});
  EXPECT_EQ(capped->evidenceByteDelta, 50);
  EXPECT_EQ(capped->aggregateDeltas[0].residualByteDelta, 1010);
  EXPECT_EQ(capped->classificationCounts, (std::vector<DeltaBlameClassificationCount>{{added, 2}}));
  EXPECT_EQ(capped->warnings, std::vector{entryCapReached});
  EXPECT_EQ(capped->coverage, DeltaBlameCoverageKind::boundedEvidence);
}

TEST(DeltaBlameComparator, ListsTheLargestChangeFirst) {
  const Draft before = snapshotOf({observedFile(1, 100, "b", "z"), observedFile(2, 100, "a", "z"),
                                   observedFile(3, 100, "a", "y"), observedFile(4, 100, "a", "y")},
                                  {"a", "b"});
  const Draft now = snapshotOf({observedFile(3, 200, "a", "y"), observedFile(4, 100, "a", "y"),
                                observedPlace(5, 100, "a", "z"), observedFile(6, 101, "b", "z")},
                               {"a", "b"});
  const Comparison comparison = compare(before, now).value();
  std::vector<std::string> order;
  for (const DeltaBlameEntry& entry : comparison.entries)
    order.push_back(entry.evidenceKey.rawValue.substr(0, 1) + entry.evidenceKey.rawValue.back());
  // Sorted by the size of the change regardless of its sign: 101 first, the unchanged r4 last. The
  // four changes of 100 follow root and category: r3 is in a and y, p5 and r2 in a and z, r1 in b
  // and z. The letter tells a resource key from a path key.
  EXPECT_EQ(order, (std::vector<std::string>{"r6", "r3", "p5", "r2", "r1", "r4"}));
}

TEST(DeltaBlameComparator, ComparesTheRootsThatBothOffer) {
  // Only a is offered by both sides. b counts as excluded although the current snapshot offers it,
  // because the baseline does not, and of the 1 + 2 + 4 bytes just the 1 of a is compared.
  const auto comparison = compare(scoped({{"a"}}, {{"b"}}), scoped({{"b"}, {"a"}}, {{"c"}}));
  ASSERT_TRUE(comparison);
  EXPECT_EQ(textsOf(comparison->comparableScope.includedRootDescriptorIDs), std::vector<std::string>{"a"});
  EXPECT_EQ(textsOf(comparison->comparableScope.excludedRootDescriptorIDs),
            (std::vector<std::string>{"b", "c"}));
  EXPECT_EQ(comparison->currentComparableBytes, 1);
  EXPECT_EQ(comparison->entries.size(), 1u);
  EXPECT_EQ(comparison->warnings, std::vector{scopedComparison});
  EXPECT_EQ(comparison->coverage, DeltaBlameCoverageKind::scoped);

  Draft bounded = scoped({{"a"}}, {{"b"}});
  // One more observation at the source than the evidence accounts for makes the evidence bounded.
  // Both warnings are given, but the coverage names only the bounded evidence.
  ++bounded.evidenceCoverage.sourceObservationCount;
  const auto uncertain = compare(scoped({{"a"}}, {{"b"}}), bounded);
  EXPECT_EQ(uncertain->warnings, (std::vector{scopedComparison, boundedEvidence}));
  EXPECT_EQ(uncertain->coverage, DeltaBlameCoverageKind::boundedEvidence);
}

TEST(DeltaBlameComparator, LeavesOutNoRootInSilence) {
  const std::pair<const char*, void (*)(DeltaBlameScanProvenance&)> changes[] = {
      {"not read", [](auto& now) { now.rootOutcomes[0].kind = DeltaBlameRootOutcomeKind::missing; }},
      {"no outcome", [](auto& now) { now.rootOutcomes.erase(now.rootOutcomes.begin()); }},
      {"another number",
       [](auto& now) { now.completionMetadata.rootDescriptors[0].multiplicityOrdinal = 1; }},
      {"another folder", [](auto& now) { now.completionMetadata.rootDescriptors[0].rootToken = {"x"}; }},
      {"not described", [](auto& now) { now.completionMetadata.rootDescriptors[0].id = {"x"}; }},
  };
  // Each change spoils root a on one side. With b still intact the comparison must be refused and
  // not quietly go on with b alone; with no other root there is nothing to compare. The second
  // call puts the spoiled draft first, so both sides are covered.
  for (const auto& [what, change] : changes) {
    Draft two = snapshotOf({}, {"a", "b"}), one = snapshotOf({}, {"a"});
    change(two.provenance);
    change(one.provenance);
    EXPECT_EQ(errorOf(compare(snapshotOf({}, {"a", "b"}), two)), Error{Error::comparabilityScopeMismatch})
        << what;
    EXPECT_EQ(errorOf(compare(one, snapshotOf({}, {"a"}))), Error{Error::noComparableRoots}) << what;
  }
  EXPECT_EQ(errorOf(compare(scoped({{"a"}}, {}), scoped({{"b"}}, {}))), Error{Error::noComparableRoots});
  EXPECT_EQ(errorOf(compare(snapshotOf({}, {}), snapshotOf({}, {}))), Error{Error::noComparableRoots});
}

TEST(DeltaBlameComparator, NamesTheFirstReasonNotToCompare) {
  // From the last check to the first, each on top of the ones before it.
  const std::pair<void (*)(Draft& before, Draft& now), Error> reasons[] = {
      {[](Draft&, Draft& now) { now.provenance.completionMetadata.scanModeIdentifier = {"quick"}; },
       {Error::scanModeMismatch}},
      {[](Draft&, Draft& now) { now.provenance.completionMetadata.policyRevision = {"8"}; },
       {Error::policyMismatch}},
      {[](Draft&, Draft& now) { now.schemaVersion = 2; }, {Error::invalidSchemaVersion, std::int64_t{2}}},
      {[](Draft& before, Draft&) { before.schemaVersion = 0; },
       {Error::invalidSchemaVersion, std::int64_t{0}}},
      {[](Draft&, Draft& now) { now.comparableScope.includedRootDescriptorIDs.push_back({"extra"}); },
       {Error::comparabilityScopeMismatch}},
      {[](Draft&, Draft& now) { now.comparability.kind = Comparability::scopedComparable; },
       {Error::comparabilityScopeMismatch}},
      {[](Draft&, Draft& now) { now.comparability.kind = Comparability::incomplete; },
       {Error::currentNotComparable, Comparability{Comparability::incomplete}}},
      {[](Draft& before, Draft&) { before.comparability.kind = Comparability::unavailable; },
       {Error::baselineNotComparable, Comparability{Comparability::unavailable}}},
      {[](Draft&, Draft& now) { now.provenance.disposition = DeltaBlameScanDisposition::cancelled; },
       {Error::currentDispositionNotAccepted, DeltaBlameScanDisposition::cancelled}},
      {[](Draft& before, Draft&) { before.provenance.disposition = DeltaBlameScanDisposition::superseded; },
       {Error::baselineDispositionNotAccepted, DeltaBlameScanDisposition::superseded}},
      {[](Draft&, Draft& now) { now.trust = DeltaBlameSnapshotTrust::superseded; },
       {Error::currentNotEligible, DeltaBlameSnapshotTrust::superseded}},
      {[](Draft& before, Draft&) { before.trust = DeltaBlameSnapshotTrust::cancelled; },
       {Error::baselineNotEligible, DeltaBlameSnapshotTrust::cancelled}},
  };
  Draft before = snapshotOf({}, {"a", "b"}), now = before;
  // The order in which the roots are listed makes no difference.
  std::ranges::reverse(now.comparableScope.includedRootDescriptorIDs);
  EXPECT_TRUE(compare(before, now));
  for (const std::int64_t entries : {0, 501})
    EXPECT_EQ(errorOf(compare(before, now, {.maximumComparisonEntries = entries})),
              (Error{Error::invalidLimit, "maximumComparisonEntries"}));
  // The drafts keep the damage of earlier rounds, so each new error has to win over all those
  // before it, and over the limit of 0, which is wrong in every round. The order of the table is
  // therefore part of the test.
  for (const auto& [spoil, error] : reasons) {
    spoil(before, now);
    EXPECT_EQ(errorOf(compare(before, now, {.maximumComparisonEntries = 0})), error)
        << static_cast<int>(error.kind);
  }
}

TEST(DeltaBlameComparator, NamesTheSumThatIsTooLarge) {
  // Evidence without aggregates lets the sums over aggregates pass, so that the overflow happens
  // in the evidence.
  const auto withoutSums = [](const Observations& evidence) {
    Draft draft = snapshotOf({});
    draft.evidence = evidence;
    return draft;
  };
  // Gives the sums to categories a, b, c in turn, the names that the evidence below uses to meet
  // them.
  const auto withSums = [](std::vector<std::int64_t> sums) {
    Draft draft = snapshotOf({});
    for (size_t index = 0; index < sums.size(); ++index)
      draft.aggregates.push_back({{{"home"}, {std::string(1, static_cast<char>('a' + index))}}, sums[index]});
    return draft;
  };
  const Draft none = snapshotOf({});
  const auto explaining = [&](std::vector<std::int64_t> sums, const Observations& evidence) {
    Draft draft = withSums(std::move(sums));
    draft.evidence = evidence;
    return draft;
  };
  // Two to the power of 62: one fits, two of them are one more than the largest value, and two
  // negative ones are exactly the lowest and still fit.
  const std::int64_t half = std::int64_t{1} << 62;
  // Each case passes all earlier computations and fails in the one it names. From lowest to -1 the
  // delta is just the largest value, but taking lowest out of its category overflows. Where halves
  // of opposite sign trade places, the totals stay 0 while a single category changes by two
  // halves. In the last case the sums make lowest and the evidence two less than two halves, both
  // of which fit, but their difference does not.
  const struct {
    Draft before, now;
    const char* computation;
  } cases[] = {
      {withSums({half, half}), withSums({half, half}), "baseline comparable aggregate sum"},
      {none, withSums({half, half}), "current comparable aggregate sum"},
      {withSums({-2}), withSums({largest}), "global comparable byte delta"},
      {withoutSums({observedFile(1, half), observedFile(1, half)}), none, "baseline identity group sum"},
      {none, withoutSums({observedFile(1, half), observedFile(1, half)}), "current identity group sum"},
      {withoutSums({observedFile(1, -2)}), withoutSums({observedFile(1, largest)}),
       "identity group byte delta"},
      {withoutSums({observedFile(1, lowest)}), withoutSums({observedFile(1, -1)}),
       "baseline aggregate evidence contribution"},
      {withoutSums({observedFile(1, -half), observedFile(1, half, "home", "b")}),
       withoutSums({observedFile(1, half), observedFile(1, -half, "home", "b")}),
       "current aggregate evidence contribution"},
      {none, withoutSums({observedFile(1, half), observedFile(2, half)}), "aggregate evidence byte delta"},
      {withSums({-half, half}), withSums({half, -half}), "root/category aggregate byte delta"},
      {none, explaining({-half, half}, {observedFile(1, half + 1, "home", "a")}),
       "root/category residual byte delta"},
      {none,
       explaining({half, -half, half},
                  {observedFile(1, half, "home", "a"), observedFile(2, half, "home", "c")}),
       "global evidence byte delta"},
      {none,
       explaining({-half, -half},
                  {observedFile(1, half - 1, "home", "a"), observedFile(2, half - 1, "home", "b")}),
       "global residual byte delta"},
  };
  for (const auto& [before, now, computation] : cases) {
    const auto error = errorOf(compare(before, now));
    ASSERT_TRUE(error) << computation;
    // std::get throws if the detail holds something else, so the index is checked first. It has to
    // follow the position of the string among the alternatives of detail.
    EXPECT_EQ(*error, (Error{Error::arithmeticOverflow, computation}))
        << (error->detail.index() == 5 ? std::get<std::string>(error->detail) : "") << " instead of "
        << computation;
  }
}
