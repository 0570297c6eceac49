/*
 * Input::make joins scan occurrences to the candidates of a report and asks an observer for one
 * observation per occurrence. The tests feed it small lists in which one thing is off and compare
 * the error it returns. The checks on ordinals, candidates and roots need no observer, while those
 * on root, ordinal and byte count compare what the observer returned with the occurrence it was
 * given. Input::Error can hold either a projection error or the identity error of the observer.
 */
#include <gtest/gtest.h>

#include "CleanerCore/Unused/Comparison/DeltaBlameOccurrenceDraftInput.h"
#include "testsupport/ErrorOf.h"

using Input = DeltaBlameOccurrenceDraftInput;
using Error = DeltaBlameOccurrenceProjectionError;
using Ordinals = std::pair<std::uint64_t, std::uint64_t>;

namespace {

// The default of 12 bytes is the expected size in the byte count mismatch further down.
CleanupCandidate candidate(const char* path, std::int64_t size = 12) {
  return CleanupCandidate::make({.url = Path(path), .sizeBytes = size});
}

const CleanupCandidate a = candidate("/a"), b = candidate("/b");
const std::vector<DeltaBlameNormalizedRootDescriptor> roots = {{.id = {"home"}, .rootToken = {"token"}}};

// All occurrences get the root "home", the only one declared in roots. The list is taken by value
// so that its candidates can be moved out.
std::vector<ScanCandidateOccurrence> occurrences(
    std::vector<std::pair<std::uint64_t, CleanupCandidate>> numbered) {
  std::vector<ScanCandidateOccurrence> occurrences;
  for (auto& [ordinal, each] : numbered) occurrences.push_back({std::move(each), ordinal, {"home"}});
  return occurrences;
}

// Copies the occurrence and root faithfully, so its result passes the checks. Tests that need a
// bad observation start from this one and change it.
std::expected<DeltaBlameObservation, DeltaBlameIdentityError> observe(
    const ScanCandidateOccurrence& occurrence, const DeltaBlameNormalizedRootDescriptor& root) {
  return DeltaBlameObservation{.byteCount = occurrence.candidate.sizeBytes,
                               .rootDescriptorID = root.id,
                               .rootToken = root.rootToken,
                               .evidenceOrdinal = occurrence.occurrenceOrdinal};
}

}  // namespace

TEST(DeltaBlameOccurrenceDraftInput, KeepsTheOrderOfTheOccurrences) {
  // The report lists a, b, a while the occurrences run b, a, a: candidates are matched by how
  // often they occur, not by position. Ordinals may start at zero and leave gaps, as long as they
  // rise.
  const auto input =
      Input::make(occurrences({{0, b}, {5, a}, {9, a}}), {.candidates = {a, b, a}}, roots, observe);
  ASSERT_TRUE(input);
  std::vector<std::uint64_t> ordinals;
  for (const auto& observation : input->sourceObservations) ordinals.push_back(observation.evidenceOrdinal);
  EXPECT_EQ(ordinals, (std::vector<std::uint64_t>{0, 5, 9}));
  // No occurrences and an empty report fit together, even with a root declared that nothing uses.
  EXPECT_EQ(Input::make({}, {}, roots, observe), Input());
}

TEST(DeltaBlameOccurrenceDraftInput, RefusesOccurrencesThatAreNotTheReport) {
  // Path and size equal those of b, so only the flag can make the match fail.
  CleanupCandidate unread = b;
  unread.hasUnreadContent = true;
  const Error incomplete = {Error::incompleteCandidateProjection};
  // The report holds a and b once each. The ordinals 2, 1, 2 both fall and repeat, and the repeat
  // is what gets reported. The incomplete cases are one candidate too few, one too many, the right
  // count with a twice and b absent, a differing flag, and no occurrences at all.
  const std::pair<std::vector<ScanCandidateOccurrence>, Error> cases[] = {
      {occurrences({{2, a}, {1, b}, {2, a}}), {Error::duplicateOccurrenceOrdinal, std::uint64_t{2}}},
      {occurrences({{3, a}, {1, b}}), {Error::nonMonotonicOccurrenceOrdinal, Ordinals(3, 1)}},
      {occurrences({{1, a}}), incomplete},
      {occurrences({{1, a}, {2, b}, {3, a}}), incomplete},
      {occurrences({{1, a}, {2, a}}), incomplete},
      {occurrences({{1, a}, {2, unread}}), incomplete},
      {{}, incomplete},
  };
  for (const auto& [given, error] : cases)
    EXPECT_EQ(errorOf(Input::make(given, {.candidates = {a, b}}, roots, observe)), Input::Error(error));
}

TEST(DeltaBlameOccurrenceDraftInput, RefusesRootsThatAreUnknownOrDoubled) {
  const DeltaBlameRootDescriptorID home = {"home"};
  // A doubled root is refused even when no occurrence refers to it.
  EXPECT_EQ(errorOf(Input::make({}, {}, {roots[0], roots[0]}, observe)),
            Input::Error(Error{Error::duplicateDeclaredRoot, home}));
  // The test fails if this observer is called at all, so the unknown root has to be found before
  // anything is observed.
  const auto neverAsked = [](const auto&,
                             const auto&) -> std::expected<DeltaBlameObservation, DeltaBlameIdentityError> {
    ADD_FAILURE();
    return {};
  };
  EXPECT_EQ(errorOf(Input::make(occurrences({{1, a}}), {.candidates = {a}}, {}, neverAsked)),
            Input::Error(Error{Error::unknownDeclaredRoot, home}));
}

TEST(DeltaBlameOccurrenceDraftInput, RefusesObservationsOfSomethingElse) {
  const Error otherRoot = {Error::observationRootMismatch, DeltaBlameRootDescriptorID{"home"}};
  // The third case spoils the ordinal and the byte count together and expects the ordinal error,
  // which fixes the order of the two checks. The pairs hold the expected value first: 7 and 8, 12
  // and 10. A root mismatch names the root of the occurrence, "home", even when the observation
  // says "work".
  const std::pair<void (*)(DeltaBlameObservation&), Error> cases[] = {
      {[](DeltaBlameObservation& made) { made.rootDescriptorID = {"work"}; }, otherRoot},
      {[](DeltaBlameObservation& made) { made.rootToken = {"other"}; }, otherRoot},
      {[](DeltaBlameObservation& made) { made.evidenceOrdinal = 8, made.byteCount = 10; },
       {Error::observationOrdinalMismatch, Ordinals(7, 8)}},
      {[](DeltaBlameObservation& made) { made.byteCount = 10; },
       {Error::observationByteCountMismatch, std::pair<std::int64_t, std::int64_t>(12, 10)}},
  };
  for (const auto& [spoil, error] : cases) {
    const auto observeBadly = [&](const auto& occurrence, const auto& root) {
      auto made = observe(occurrence, root);
      // Dereferencing needs no check, since observe returns a value on every path.
      spoil(*made);
      return made;
    };
    EXPECT_EQ(errorOf(Input::make(occurrences({{7, a}}), {.candidates = {a}}, roots, observeBadly)),
              Input::Error(error));
  }
}

TEST(DeltaBlameOccurrenceDraftInput, EndsWithTheFirstItemThatCannotBeObserved) {
  int calls = 0;
  const DeltaBlameIdentityError failure = {DeltaBlameIdentityError::parentTraversal};
  const auto failSecond = [&](const auto& occurrence, const auto& root) {
    // The count is raised before the comparison, so the second occurrence is the one that fails.
    return ++calls == 2 ? std::unexpected(failure) : observe(occurrence, root);
  };
  EXPECT_EQ(errorOf(Input::make(occurrences({{1, a}, {2, b}, {3, a}}), {.candidates = {a, a, b}}, roots,
                                failSecond)),
            Input::Error(failure));
  // With three occurrences given, two calls mean that the third was not observed after the
  // failure.
  EXPECT_EQ(calls, 2);
}
