/*
 * Checks that a snapshot envelope survives being written as JSON and read back, and that bad input
 * is refused with the right kind of error. Most tests encode example(), swap one passage by means
 * of changed(), and decode the result. A wrong size gives a CodecError, text that doesn't fit the
 * types a JsonError, and a readable draft that breaks a rule a DeltaBlameValidationError. The last
 * test damages the text over and over, and also hands drafts to the comparator that have skipped
 * the codec's checks.
 */
#include <gtest/gtest.h>

#include "CleanerCore/Unused/Comparison/DeltaBlameComparator.h"
#include "CleanerCore/Unused/Comparison/DeltaBlameTemporaryCodec.h"
#include "DeltaBlameSnapshots.h"
#include "testsupport/ErrorOf.h"
#include "testsupport/Mutator.h"

using Codec = DeltaBlameTemporaryCodec;
using CodecError = DeltaBlameTemporaryCodecError;

namespace {

// Two roots, both identity tiers, a category beyond ASCII and numbers at the end of their range,
// so that a loss on the way through the text shows. The draft has to keep all rules, since the
// result of make is used without a test.
DeltaBlameSnapshotDraftEnvelope example() {
  DeltaBlameSnapshotDraft draft =
      snapshotOf({observedFile(1, 10), observedPlace(2, 20, "work"), observedFile(3, 30, "work", "Größe")},
                 {"home", "work"});
  // Has more digits than a double can hold at this size. In the text it becomes 1759658400123.4568
  // milliseconds.
  draft.evidence[0].creationDate = DeltaBlameDate::of(Date::fromUnixSeconds(1759658400.123456789));
  draft.evidence[0].resourceType = DeltaBlameResourceTypeCorroborator::symbolicLink;
  // 18446744073709551615 fits neither a signed 64-bit integer nor, exactly, a double, so reading
  // it by way of either would change it.
  draft.evidence[0].evidenceOrdinal = std::numeric_limits<std::uint64_t>::max();
  draft.provenance.completionMetadata.rootDescriptors[0].multiplicityOrdinal = 4294967295;
  draft.comparableScope = {{{"home"}}, {{"work"}}};
  draft.comparability = {DeltaBlameComparability::scopedComparable, {{"home"}}};
  return DeltaBlameSnapshotDraftEnvelope::make(draft).value();
}

/// The stored example with `replacement` in the place of `old`.
std::string changed(std::string_view old, std::string_view replacement) {
  // Only the first place that matches is changed. For "byteCount":10 that is the one in the first
  // aggregate, with which the text begins, and not the one in the evidence.
  std::string text = Codec().encode(example()).value();
  const size_t at = text.find(old);
  // Names the missing passage before replace throws because of the position npos.
  EXPECT_NE(at, text.npos) << old;
  return text.replace(at, old.size(), replacement);
}

}  // namespace

TEST(DeltaBlameTemporaryCodec, GivesBackEachBitOfWhatItWrote) {
  const auto envelope = example();
  const std::string text = Codec().encode(envelope).value();
  EXPECT_EQ(Codec().decode(text), envelope);
  EXPECT_TRUE(text.starts_with(R"({"draft":{"aggregates":[{"byteCount":10,"key":{"categoryKey":"caches",)"));
  EXPECT_TRUE(text.ends_with("}}"));
  // Dates are stored as milliseconds since 1970, while the draft's count from 2001, which is
  // 978307200 seconds later: 800000000 + 978307200 = 1778307200 seconds, hence 1778307200000.0.
  for (const char* part : {R"("capturedAt":1778307200000.0,)", R"("creationDate":1759658400123.4568,)",
                           R"("comparability":{"scopedComparable":{"rootDescriptorIDs":["home"]}})", "Größe"})
    EXPECT_TRUE(text.contains(part)) << part;
  // An optional without a value is left out and not written as null: the place in the example has
  // no resource token.
  for (const char* part : {"\n", " ", "null", "lastModified"}) EXPECT_FALSE(text.contains(part)) << part;
}

TEST(DeltaBlameTemporaryCodec, LeavesUntouchedFilesUnchangedWhenOnlyOneSnapshotWasStored) {
  const auto now = example();
  // Only this side has gone through the text, so a value that lost digits there could make an
  // untouched file look changed.
  const auto before = Codec().decode(Codec().encode(now).value()).value();
  const auto comparison = DeltaBlameComparator::compare(before.draft(), now.draft()).value();
  // One and not three, since the example's comparable scope takes in "home" and leaves out "work",
  // where the other two files are.
  EXPECT_EQ(comparison.classificationCounts,
            (std::vector<DeltaBlameClassificationCount>{{DeltaBlameClassification::unchanged, 1}}));
}

TEST(DeltaBlameTemporaryCodec, TestsSizesBeforeItReads) {
  // 4 MiB are 4'194'304 bytes, so the last value is one too many. The maximum is tested before the
  // payload: decoding "" reports the bad maximum here, and emptyPayload only when the maximum is
  // valid.
  for (const std::int64_t maximum : {0, -1, 4'194'305}) {
    const Codec::Error error = CodecError{CodecError::invalidMaximumEncodedBytes, 0, maximum};
    EXPECT_EQ(errorOf(Codec{maximum}.encode(example())), error);
    EXPECT_EQ(errorOf(Codec{maximum}.decode("")), error);
  }
  EXPECT_EQ(errorOf(Codec().decode("")), Codec::Error(CodecError{CodecError::emptyPayload}));
  const std::string text = Codec().encode(example()).value();
  const auto size = static_cast<std::int64_t>(text.size());
  // A text of exactly the maximum size still passes; one byte less room refuses it, and the error
  // tells both the size and the maximum.
  EXPECT_TRUE(Codec{size}.encode(example()));
  EXPECT_TRUE(Codec{size}.decode(text));
  const Codec::Error tooLarge = CodecError{CodecError::encodedPayloadTooLarge, size, size - 1};
  EXPECT_EQ(errorOf(Codec{size - 1}.encode(example())), tooLarge);
  // Question marks are no JSON. Getting tooLarge and not a JsonError shows that the size is tested
  // before anything is parsed.
  EXPECT_EQ(errorOf(Codec{size - 1}.decode(std::string(text.size(), '?'))), tooLarge);
}

TEST(DeltaBlameTemporaryCodec, ReadsNothingThatBreaksARule) {
  using Error = DeltaBlameValidationError;
  const Error limit = {Error::invalidLimit, Error::Field{"maximumRoots"}};
  // 65 is a number like any other to the reader; it is the check of the limits afterwards that
  // refuses it and names the field.
  EXPECT_EQ(errorOf(Codec().decode(changed(R"("maximumRoots":64)", R"("maximumRoots":65)"))),
            Codec::Error(limit));
  // Makes the aggregate say 11 bytes while the evidence for it still has 10.
  EXPECT_EQ(errorOf(Codec().decode(changed(R"("byteCount":10)", R"("byteCount":11)"))),
            Codec::Error(Error{Error::invalidEvidenceCoverage}));

  // These fail while the text is read into the types, before any rule is looked at: keys that are
  // missing, values of the wrong type, unknown names, and numbers just out of range, such as
  // 4294967296 for a field that ends at 4294967295.
  const std::pair<const char*, const char*> unreadable[] = {
      {R"("maximumExpandedRows":200,)", ""},
      {"1778307200000.0", R"("1778307200000.0")"},
      {"4294967295", "4294967296"},
      {"4294967295", "-1"},
      {"18446744073709551615", "18446744073709551616"},
      {R"("byteCount":10)", R"("byteCount":10.5)"},
      {R"("kind":"complete")", R"("kind":"Complete")"},
      {R"("disposition":"accepted",)", ""},
      {R"("rejectionReasons":[])", R"("rejectionReasons":null)"},
      {R"("snapshotID":")", R"("snapshotID":"0)"},
  };
  for (const auto& [old, replacement] : unreadable) {
    const auto error = errorOf(Codec().decode(changed(old, replacement)));
    EXPECT_TRUE(error && std::holds_alternative<JsonError>(*error)) << replacement;
  }
  // Unknown keys are passed over, both in the draft and inside a nested object, so text with
  // additional members can still be read.
  EXPECT_EQ(Codec().decode(changed(R"("limits":{)", R"("later":[],"limits":{"x":1,)")), example());
}

TEST(DeltaBlameTemporaryCodec, WritesNoDateThatIsNone) {
  DeltaBlameSnapshotDraft draft = snapshotOf({});
  draft.capturedAt = DeltaBlameDate::of({std::numeric_limits<double>::infinity()});
  // The envelope can be made with an infinite date; encoding is what fails, since JSON has no
  // number for infinity.
  const auto error = errorOf(Codec().encode(DeltaBlameSnapshotDraftEnvelope::make(draft).value()));
  EXPECT_TRUE(error && std::holds_alternative<JsonError>(*error));
}

TEST(DeltaBlameComparability, IsNamedByItsOneKnownKey) {
  using Comparability = DeltaBlameComparability;
  // Exactly one known key has to be there, and its value has to be an object. Unknown keys beside
  // it don't count, whereas none or two known ones give no value. The root IDs keep their order:
  // "b" stays before "a".
  const std::pair<const char*, std::optional<Comparability>> cases[] = {
      {R"({"comparable":{}})", {{Comparability::comparable}}},
      {R"({"incomplete":{"x":1},"later":null})", {{Comparability::incomplete}}},
      {R"({"scopedComparable":{"rootDescriptorIDs":["b","a"]}})",
       {{Comparability::scopedComparable, {{"b"}, {"a"}}}}},
      {R"({})", {}},
      {R"({"later":{}})", {}},
      {R"({"comparable":{},"incomplete":{}})", {}},
      {R"({"comparable":[]})", {}},
      {R"({"comparable":null})", {}},
      {R"({"scopedComparable":{}})", {}},
      {R"({"scopedComparable":{"rootDescriptorIDs":[1]}})", {}},
      {R"("comparable")", {}},
  };
  for (const auto& [text, meaning] : cases) {
    const auto read = fromJson<Comparability>(Json::parse(text).value());
    EXPECT_EQ(read ? std::optional(*read) : std::nullopt, meaning) << text;
  }
  // The list is written even when it is empty, because the reader refuses a scopedComparable
  // without it.
  EXPECT_EQ(toJson(Comparability{Comparability::scopedComparable}).write(),
            R"({"scopedComparable":{"rootDescriptorIDs":[]}})");
  EXPECT_EQ(toJson(Comparability{Comparability::unavailable}).write(), R"({"unavailable":{}})");
}

/// Snapshots that were damaged, or made to do harm, are refused or keep all rules. Comparing them is safe
/// even when nobody checked them.
TEST(DeltaBlameTemporaryCodec, StandsDamagedSnapshots) {
  const auto envelope = example();
  // One member a line, since whole lines are lost and doubled, too.
  const std::string text = Json::parse(Codec().encode(envelope).value())->write({.pretty = true}).value();
  size_t readCount = 0, comparedCount = 0;
  for (size_t round = 0; round < Mutator::rounds(5'000); ++round) {
    // The pieces to put in are valid JSON: the ends of the 64-bit range, empty values, and words
    // that the example uses itself. Text damaged with them can remain readable and get as far as
    // the rules.
    Mutator mutator(round, {"-9223372036854775808", "9223372036854775807", "-1", "0", "1e300", "null", "[]",
                            "{}", "\"\"", "\"home\"", "\"work\"", "\"scopedPath\"", "{\"comparable\":{}}"});
    const std::string damaged = mutator.damaged(text);
    if (const auto read = Codec().decode(damaged)) {
      ++readCount;
      // Whatever was accepted must also be possible to write, and come back the same.
      EXPECT_EQ(Codec().decode(Codec().encode(*read).value()), *read) << damaged;
    }
    // Goes around the codec and reads the draft without checking its rules, so that the comparator
    // meets drafts which decode would refuse.
    const auto json = Json::parse(damaged);
    if (!json || !json->member("draft")) continue;
    const auto unchecked = fromJson<DeltaBlameSnapshotDraft>(*json->member("draft"));
    if (!unchecked) continue;
    // The damaged draft takes either side in turn. Whether a comparison comes out doesn't matter
    // here, only that the call returns; the sum merely counts those that did.
    comparedCount += DeltaBlameComparator::compare(envelope.draft(), *unchecked).has_value();
    comparedCount += DeltaBlameComparator::compare(*unchecked, envelope.draft()).has_value();
  }
  // If all the damaged texts were unreadable, the loop would pass without having tested anything.
  EXPECT_GT(readCount, 0u);
  EXPECT_GT(comparedCount, 0u);
}
