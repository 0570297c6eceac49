/*
 * Turns scan reports into what a check shows and compares the outcome: candidates sorted into
 * bundles, bytes added up for a set of chosen ids, sizes marked as exact or as a lower bound, and
 * the lines that ask for confirmation. The tests write candidates and skipped items into a
 * TestReport, then ask for a projection or for the confirmation lines; the insight rows start from
 * a report of their own. Findings work on a copy of the report, so whatever a test adds or skips
 * has to be there before it asks for them.
 */
#include <deque>
#include <gmock/gmock.h>

#include "CleanerCore/Insights/MacStorageInsightReport.h"
#include "TestReport.h"
#include "TidewellUI/Check/MacCheckBundleConfirmationLine.h"
#include "TidewellUI/Check/MacCheckFindings.h"

using enum CleanupCategory;
using enum MacCheckBundle;
using enum MacAppCacheLookState;
using Bound = MacCheckBound;
using Selection = MacCheckRowSelection;
using testing::ElementsAre;

namespace {

// Has to agree with the shift in TestReport::candidate, where a size of 2 becomes 2 << 20 bytes,
// or no expected sum would match.
constexpr std::int64_t megabyte = 1 << 20;

// Keeps the order of the candidates, so comparing with ElementsAre checks the sorting as well as
// the membership.
std::vector<std::string> names(const MacCheckCandidates& candidates) {
  std::vector<std::string> names;
  for (const CleanupCandidate* candidate : candidates) names.push_back(candidate->displayName);
  return names;
}

// A bundle without a row yields a default row, so an expectation about it compares default values
// instead of reading through the end iterator.
MacCheckBundleRow row(const MacCheckBundleProjection& projection, MacCheckBundle bundle) {
  const auto found = std::ranges::find(projection.bundleRows, bundle, &MacCheckBundleRow::id);
  return found == projection.bundleRows.end() ? MacCheckBundleRow() : *found;
}

}  // namespace

// Size decides first, so c with 10 leads. The tie between a and b, 9 each, isn't settled by the
// order of adding, because b was added before a.
TEST(MacCheckFindings, PutEachCandidateIntoItsGroupTheLargestFirst) {
  TestReport test;
  test.add(userLogs, ".cache/b", 9);
  test.add(userCaches, ".cache/a", 9);
  test.add(userCaches, ".cache/c", 10);
  // These two share a category and differ only in their place: the one inside a device counts as
  // another developer file, the one in the common Caches folder as a developer cache.
  test.add(simulatorCaches, "Library/Developer/CoreSimulator/Devices/1/data/Library/Caches/device", 1);
  test.add(simulatorCaches, "Library/Developer/CoreSimulator/Caches/tool", 1);
  test.add(groupContainerCaches, "Library/Group Containers/x/Library/Caches/app", 1);
  test.add(customFolder, "Projects/mine", 3);
  test.add(temporaryFiles, "tmp/none", 100);
  const MacCheckFindings findings = test.findings();
  EXPECT_THAT(names(findings.candidates(cachesAndLogs)), ElementsAre("c", "a", "b"));
  EXPECT_THAT(names(findings.candidates(developerCaches)), ElementsAre("tool"));
  EXPECT_THAT(names(findings.candidates(otherDeveloperFiles)), ElementsAre("device"));
  EXPECT_THAT(names(findings.candidates(appCaches)), ElementsAre("app"));
  const MacCheckBundleProjection projection = findings.projection({});
  // 9 + 9 + 10 + 1 + 1 + 1 = 31. The custom folder's 3 stay out because they have a row of their
  // own, and the 100 of temporary files appear nowhere.
  EXPECT_EQ(projection.foundBytes, 31 * megabyte);
  EXPECT_EQ(projection.customFolderRow, (MacCheckCustomFolderRow{3 * megabyte, Bound::exact}));
  EXPECT_FALSE(projection.isFoundBytesLowerBound);
}

TEST(MacCheckFindings, AddUpWhatIsChosenAndCanBeMovedFromTheResult) {
  TestReport test;
  const std::string first = test.add(userCaches, ".cache/a", 2).id;
  const std::string second = test.add(userCaches, ".cache/b", 1).id;
  CleanupCandidate& unread = test.add(packageManagerCaches, ".cache/pip", 4);
  unread.hasUnreadContent = true;
  // The id is copied out before the next add, since growing the list can move its elements and
  // leave the reference unread dangling. Declarators are evaluated from left to right, so one
  // statement is enough.
  const std::string third = unread.id, mine = test.add(customFolder, "Projects/mine", 8).id;
  const MacCheckFindings findings = test.findings();

  // Only the 2 of the first cache count. The custom folder's 8 and an id that no candidate has are
  // passed over, and the unread candidate isn't chosen, so the sum stays exact.
  const auto some = findings.projection({first, mine, "gone"});
  EXPECT_EQ(some.checkedBytes, 2 * megabyte);
  EXPECT_FALSE(some.isCheckedBytesLowerBound);
  EXPECT_EQ(row(some, cachesAndLogs).selection, Selection::some);
  EXPECT_EQ(row(some, developerCaches).selection, Selection::none);
  for (const CleanupCandidate* candidate : findings.candidates()) EXPECT_NE(candidate->id, mine);

  // 2 + 1 + 4 = 7, and the unread content of the third is enough to turn the whole sum into a
  // lower bound.
  const auto all = findings.projection({first, second, third});
  EXPECT_EQ(all.checkedBytes, 7 * megabyte);
  EXPECT_TRUE(all.isCheckedBytesLowerBound);
  EXPECT_EQ(row(all, cachesAndLogs).selection, Selection::all);
}

TEST(MacCheckFindings, ShowTheCachesOfOtherAppsOnlyOnceSomebodyHasLooked) {
  TestReport test;
  for (const auto state : {notLooked, looking, couldNotLook}) {
    // Each state gets a report of its own, because the outer one has to be still empty when the
    // second half of the test begins.
    TestReport found;
    const std::string id = found.add(appContainerCaches, ".var/app/org.example.Notes/cache", 5).id;
    const auto projection = found.findings(state).projection({id});
    // The report holds 5 megabytes and their id is chosen, yet the row carries no size and nothing
    // is counted as checked until the state is looked.
    EXPECT_THAT(projection.bundleRows, ElementsAre(MacCheckBundleRow{.id = appCaches, .lookState = state}));
    EXPECT_EQ(projection.checkedBytes, 0);
    EXPECT_TRUE(projection.isFoundBytesLowerBound);
  }
  EXPECT_TRUE(test.projection().bundleRows.empty());
  // The skipped items pile up from here on. Neither a place outside the app caches nor an app
  // cache left out for its recent change makes a row; only the last call, with the default cause
  // noAccess, does.
  test.skip(".cache/x");
  EXPECT_TRUE(test.projection().bundleRows.empty());
  test.skip(".var/app/org.example.Notes/cache", ItemCause::recentlyModified);
  EXPECT_TRUE(test.projection().bundleRows.empty());
  test.skip(".var/app/org.example.Notes/cache");
  EXPECT_THAT(test.projection().bundleRows,
              ElementsAre(MacCheckBundleRow{
                  .id = appCaches, .bytes = 0, .bound = Bound::lowerBound, .lookState = looked}));
}

// A size that may be too small has to say so, and one that is known may not.
TEST(MacCheckFindings, SayWhichSizesAreOnlyTheLeast) {
  // Starts from one exact cache of 1 megabyte and applies a single change, so a lower bound in the
  // result can only come from that change.
  const auto projection = [](auto change) {
    TestReport test;
    test.add(userCaches, ".cache/a", 1);
    change(test);
    return test.projection();
  };
  const auto unread = projection([](TestReport& test) { test.report.candidates[0].hasUnreadContent = true; });
  const auto uncovered =
      projection([](TestReport& test) { test.report.scannedRoots = {Path("/elsewhere")}; });
  const auto incomplete = projection([](TestReport& test) { test.report.hasCompletedScan = false; });
  for (const auto& each : {unread, uncovered, incomplete}) {
    EXPECT_EQ(row(each, cachesAndLogs).bound, Bound::lowerBound);
    EXPECT_TRUE(each.isFoundBytesLowerBound);
  }
  // An unreadable folder outside every bundle leaves the row of the caches exact, but the total
  // can no longer claim to be complete.
  const auto besides = projection([](TestReport& test) { test.skip("Documents"); });
  EXPECT_EQ(row(besides, cachesAndLogs).bound, Bound::exact);
  EXPECT_TRUE(besides.isFoundBytesLowerBound);
  // Neither of these touches the total: a device backup is reported in the device rows, and a
  // recent change is a reason to leave something out, not a failure to read it.
  EXPECT_FALSE(projection([](TestReport& test) {
                 test.skip("Library/Application Support/MobileSync/Backup/1");
                 test.skip(".cache/b", ItemCause::recentlyModified);
               }).isFoundBytesLowerBound);
}

TEST(MacCheckFindings, ShowDeviceFilesThatWereFoundOrCouldNotBeRead) {
  TestReport test;
  test.skip("Library/Application Support/MobileSync/Backup");
  EXPECT_TRUE(test.projection().deviceRows.empty());
  // The backup folder itself made no row; one unreadable backup inside it does, with no bytes and
  // a lower bound.
  test.skip("Library/Application Support/MobileSync/Backup/1");
  EXPECT_THAT(test.projection().deviceRows, ElementsAre(MacCheckDeviceFileRow{.bound = Bound::lowerBound}));
  test.add(deviceSoftwareUpdates, "Library/iTunes/iPhone Software Updates/a.ipsw", 3);
  test.add(deviceBackups, "Library/Application Support/MobileSync/Backup/2", 2);
  // Backups come first although the update was added earlier and is larger, so size doesn't order
  // these rows. Backup 1 is still unread, which keeps the 2 megabytes a lower bound.
  EXPECT_THAT(test.projection().deviceRows,
              ElementsAre(MacCheckDeviceFileRow{MacDeviceFileKind::backups, 2 * megabyte, Bound::lowerBound},
                          MacCheckDeviceFileRow{MacDeviceFileKind::softwareUpdates, 3 * megabyte}));
}

TEST(MacCheckRow, CountsEachFileOfTheInsightsOnce) {
  const auto file = [](const char* name) {
    return FileInsight::make({.url = Path("/home/anna/Downloads") / name, .sizeBytes = 10});
  };
  MacStorageInsightReport report = {.largeFiles = {file("a.DMG"), file("film.mov"), file("big.iso")},
                                    .downloadFiles = {file("a.DMG"), file("big.iso"), file("big.iso")},
                                    .securityFindings = {file("a.DMG"), file("a.dmg.zip")},
                                    .hasCompletedScan = true,
                                    .listsTrimmedAtResultLimit = {MacInsightResultList::largeFiles}};
  // The lists have three, three and two entries of 10 bytes, but each row ends up with the bytes
  // of one file: a file in several lists, or twice in one, isn't added again. The trimmed list
  // makes only its own row a lower bound.
  EXPECT_THAT(MacCheckRow::insightRows(&report),
              ElementsAre(MacCheckRow{MacInsightFileSection::largeFiles, 10, Bound::lowerBound},
                          MacCheckRow{MacInsightFileSection::downloads, 10},
                          MacCheckRow{MacInsightFileSection::security, 10}));
  // An unfinished scan gives four rows, one more than before, all without a size, so that unknown
  // isn't mistaken for zero.
  report.hasCompletedScan = false;
  EXPECT_THAT(
      MacCheckRow::insightRows(&report),
      testing::AllOf(testing::SizeIs(4), testing::Each(testing::Field(&MacCheckRow::bytes, std::nullopt))));
}

TEST(MacCheckBundleConfirmationLine, WarnsOfWhatIsInUseOrNotFullyKnown) {
  TestReport test;
  const auto line = [&](const CleanupCandidate& candidate) {
    return MacCheckBundleConfirmationLine::lines({&candidate}, test.report).at(0);
  };
  const CleanupCandidate old = TestReport::candidate(userCaches, ".cache/a", 2);
  EXPECT_EQ(line(old), (MacCheckBundleConfirmationLine{cachesAndLogs, 2 * megabyte}));

  CleanupCandidate recent = old;
  // The limit is a full day before the scan: 23 hours still count as today, 24 don't. A date one
  // hour after the scan counts as today too.
  for (const auto& [hours, isToday] : {std::pair(23, true), {24, false}, {-1, true}}) {
    recent.lastModified = TestReport::scannedAt - hours * TestReport::hour;
    EXPECT_EQ(line(recent).includesChangedToday, isToday) << hours;
  }
  // The loop leaves the date one hour after the scan, which set the flag by itself. With a running
  // app in the context it no longer does.
  recent.appCacheContext = AppCacheContext{.runningState = AppCacheRunningState::running};
  EXPECT_FALSE(line(recent).includesChangedToday);

  CleanupCandidate ageless = old;
  ageless.lastModified = {};
  EXPECT_TRUE(line(ageless).includesUnreadOrUnknownAge);
  // Being selected by default outweighs the missing date.
  ageless.isSelectedByDefault = true;
  EXPECT_FALSE(line(ageless).includesUnreadOrUnknownAge);
  // The lambda reads the report by reference, so this has to come last: from here on even the old,
  // fully read candidate is marked as uncertain.
  test.report.hasCompletedScan = false;
  EXPECT_TRUE(line(old).isLowerBound);
  EXPECT_TRUE(line(old).includesUnreadOrUnknownAge);
}

TEST(MacCheckBundleConfirmationLine, HasNothingToSayOnceSomethingBelongsToNoGroup) {
  const TestReport test;
  const auto lines = [&](const std::vector<CleanupCategory>& categories) {
    // The chosen list points into this container. A deque leaves its elements in place while it
    // grows at the end; a vector could move them and break the earlier pointers.
    std::deque<CleanupCandidate> moved;
    MacCheckCandidates chosen;
    for (const CleanupCategory category : categories)
      chosen.push_back(&moved.emplace_back(TestReport::candidate(category, "a", 1)));
    return MacCheckBundleConfirmationLine::lines(chosen, test.report);
  };
  // Logs and caches share a bundle, so three candidates give two lines. The next check shows that
  // the order of the bundles, not of the candidates, decides which comes first.
  EXPECT_EQ(lines({appContainerCaches, userLogs, userCaches}).size(), 2);
  EXPECT_EQ(lines({appContainerCaches, userLogs}).at(0).bundle, cachesAndLogs);
  // One candidate without a bundle empties the whole answer, even though two caches could have had
  // a line.
  EXPECT_TRUE(lines({userCaches, userCaches, customFolder}).empty());
}
