/*
 * Checks the values that a scan and a cleanup hand on: candidates, reports and results. Candidates
 * built through make get a clean path and an id derived from category and path, while those read
 * from JSON keep what was stored. Reports sort their candidates, merge with a later scan and tell
 * how much of a folder they cover. The sums of moved and restored bytes stop at the largest number
 * instead of overflowing.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <limits>

#include "CleanerCore/Model/RestoreResult.h"
#include "CleanerCore/Model/ScanReport.h"

using testing::ElementsAre;

namespace {

// Leaves the category at its default, which shows up as userCaches at the start of the ids below.
CleanupCandidate candidate(std::string path, std::int64_t size = 1,
                           CleanupSafety safety = CleanupSafety::safe) {
  return CleanupCandidate::make({.url = Path(std::move(path)), .sizeBytes = size, .safety = safety});
}

std::vector<std::string> namesOf(const std::vector<CleanupCandidate>& candidates) {
  std::vector<std::string> names;
  for (const auto& each : candidates) names.push_back(each.displayName);
  return names;
}

}  // namespace

TEST(CleanupCandidate, HasOneIdForEverySpellingOfItsPath) {
  // The single dot, the doubled slash, the tool/.. pair and the last slash all drop out, and the
  // negative size becomes 0.
  const auto tool = candidate("/home/me/./Logs//tool/../tool/", -5);
  EXPECT_EQ(tool.id, "userCaches:/home/me/Logs/tool");
  EXPECT_EQ(tool.url, Path("/home/me/Logs/tool"));
  EXPECT_EQ(tool.displayName, "tool");
  EXPECT_EQ(tool.sizeBytes, 0);
}

TEST(CleanupCandidate, KeepsApartNamesThatAreNoTextAndLookAlike) {
  const auto one = candidate("/c/\xFF");
  const auto other = candidate("/c/\xFE");
  // Neither byte is valid UTF-8, so both names are shown as the same replacement character and the
  // id has to tell the files apart.
  EXPECT_EQ(one.displayName, "\uFFFD");
  EXPECT_NE(one.id, other.id);
  // Both come back from a file byte for byte, or a finished move could not be undone.
  const auto text = toJson(CleanedItem{one, other.url}).write().value();
  EXPECT_EQ(fromJson<CleanedItem>(Json::parse(text).value()), (CleanedItem{one, other.url}));
}

TEST(CleanupCandidate, ReadsWhatWasStoredAndDefaultsOnlyTheTwoFlags) {
  constexpr std::string_view whole = R"({"category": "userLogs", "displayName": "x", "id": "odd",
      "isSelectedByDefault": true, "safety": "caution", "sizeBytes": -5, "url": "file:///a/../b"})";
  const auto json = Json::parse(whole).value();
  const auto read = fromJson<CleanupCandidate>(json).value();
  // The stored id is taken as it is, although category and path would give userLogs:/b.
  EXPECT_EQ(read.id, "odd");
  EXPECT_EQ(read.url, Path("/a/../b"));
  EXPECT_EQ(read.sizeBytes, -5);

  // Writing adds the two flags that the input lacked; everything else, the unresolved path and the
  // negative size included, must come out unchanged.
  auto expected = json;
  (*expected.object())["requiresManualReviewBySource"] = false;
  (*expected.object())["hasUnreadContent"] = false;
  EXPECT_EQ(toJson(read), expected);

  // Replacing the context builds the candidate anew, so the path is resolved, the id derived again
  // and the size raised from -5 to 0.
  const auto anew = read.replacingAppCacheContext({});
  EXPECT_EQ(anew.id, "userLogs:/b");
  EXPECT_EQ(anew.sizeBytes, 0);
  EXPECT_EQ(anew.displayName, "x");

  // One bad value at a time: a wrong letter case, a fraction, a number for a flag, a null, a text
  // for a date and an unknown category.
  for (const auto& [key, value] : {JsonMember{"safety", "Safe"},
                                   {"sizeBytes", 1.5},
                                   {"hasUnreadContent", 1},
                                   {"url", Json()},
                                   {"lastModified", "today"},
                                   {"category", "caches"}}) {
    auto bad = json;
    (*bad.object())[key] = value;
    EXPECT_FALSE(fromJson<CleanupCandidate>(bad)) << key;
  }
}

TEST(ScanReport, SortsBySafetyThenSizeAndKeepsEqualsInPlace) {
  using enum CleanupSafety;
  const auto report = ScanReport::make(
      {.candidates = {candidate("/careful", 10, caution), candidate("/small", 1), candidate("/first", 5),
                      candidate("/ask", 99, manualReview), candidate("/second", 5)}});
  // Safety outranks size: ask is the largest at 99 but comes last. The two of size 5 keep the
  // order in which they were given.
  EXPECT_THAT(namesOf(report.candidates), ElementsAre("first", "second", "small", "careful", "ask"));
}

TEST(ScanReport, MergesALaterLookWithoutLosingWhatItDidNotSee) {
  const auto base = ScanReport::make({.scannedAt = {1},
                                      .candidates = {candidate("/a/x", 5), candidate("/a/y", 4)},
                                      .skippedItems = {{Path("/a/z"), "Empty item"}},
                                      .scannedRoots = {Path("/a"), Path("/b")},
                                      .hasCompletedScan = true});
  const auto later = ScanReport::make({.scannedAt = {2},
                                       .candidates = {candidate("/a/x", 9), candidate("/c/w", 1)},
                                       .skippedItems = {{Path("/a/z"), "Empty item"}},
                                       .scannedRoots = {Path("/b/"), Path("/c")},
                                       .hasCompletedScan = true});
  const auto merged = base.merging(later);
  // The later look found /a/x with size 9, which replaces 5. It did not see /a/y, which therefore
  // stays.
  EXPECT_THAT(merged.candidates,
              ElementsAre(candidate("/a/x", 9), candidate("/a/y", 4), candidate("/c/w", 1)));
  // The same item skipped in both scans is listed twice.
  EXPECT_EQ(merged.skippedItems.size(), 2u);
  // The roots /b and /b/ are one place and appear once.
  EXPECT_THAT(merged.scannedRoots, ElementsAre(Path("/a"), Path("/b"), Path("/c")));
  // The merged report keeps the date of the base, not the later one.
  EXPECT_EQ(merged.scannedAt, Date{1});
  EXPECT_TRUE(merged.hasCompletedScan);
  // One unfinished report is enough to make the merged one unfinished.
  EXPECT_FALSE(merged.merging({}).hasCompletedScan);
}

TEST(ScanReport, SaysWhatItDoesNotKnow) {
  const CleanupCandidate whole = candidate("/a/x");
  auto partly = whole;
  partly.hasUnreadContent = true;
  ScanReport report = {.scannedRoots = {Path("/a/b"), Path("/c")}, .hasCompletedScan = true};
  EXPECT_FALSE(report.isSizeLowerBound(whole));
  EXPECT_TRUE(report.isSizeLowerBound(partly));
  EXPECT_EQ(report.coverage(Path("/a/b/d")), ScanCoverage::full);
  // A root lies below /a, so part of it was seen, but not the rest.
  EXPECT_EQ(report.coverage(Path("/a")), ScanCoverage::partial);
  // Paths are compared by whole components: /a/bc begins with the letters of the root /a/b but is
  // not inside it.
  EXPECT_EQ(report.coverage(Path("/a/bc")), ScanCoverage::none);
  report.hasCompletedScan = false;
  // After an unfinished scan even a size without unread content may be too small.
  EXPECT_TRUE(report.isSizeLowerBound(whole));
}

TEST(ScanReport, ReadsOlderReportsAsCompletedOnlyWithRoots) {
  // Puts the given text before the closing brace, so it has to begin with a comma unless it is
  // empty.
  auto read = [](std::string_view more) {
    const std::string text =
        R"({"candidates": [], "skippedItems": [], "scannedAt": 7)" + std::string(more) + "}";
    return fromJson<ScanReport>(Json::parse(text).value()).value();
  };
  EXPECT_FALSE(read("").hasCompletedScan);
  EXPECT_FALSE(read(R"(, "scannedRoots": [])").hasCompletedScan);
  const auto report = read(R"(, "scannedRoots": ["file:///a/./b/"])");
  // With the flag absent, having at least one root stands for a completed scan; a stored flag, as
  // in the last case below, outweighs that.
  EXPECT_TRUE(report.hasCompletedScan);
  EXPECT_THAT(report.scannedRoots, ElementsAre(Path("/a/b")));
  EXPECT_FALSE(read(R"(, "scannedRoots": ["file:///a"], "hasCompletedScan": false)").hasCompletedScan);
}

TEST(CleanResult, DoesNotWrapAroundWhenSizesAddUpBeyondAllDisks) {
  // Two sizes of the largest 64-bit number would overflow when added, so both sums have to stay at
  // that number.
  const CleanedItem huge = {.candidate = candidate("/a", std::numeric_limits<std::int64_t>::max())};
  EXPECT_EQ((CleanResult{.cleanedItems = {huge, huge}}.cleanedBytes()), huge.candidate.sizeBytes);
  EXPECT_EQ((RestoreResult{.restoredItems = {{huge}, {huge}}}.restoredBytes()), huge.candidate.sizeBytes);
}
