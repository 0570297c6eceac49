#include <gmock/gmock.h>

#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "TidewellUI/Insights/DuplicateReviewPanel.h"
#include "TidewellUI/Insights/InsightSectionPage.h"
#include "TidewellUI/Insights/InsightTexts.h"
#include "samples/Insights/InsightsSamples.h"
#include "views/ViewDriver.h"

using enum MacInsightFileSection;
using testing::ElementsAre;
using testing::SizeIs;

namespace {

/// The page of duplicates.
struct DuplicatesPage {
  std::shared_ptr<const InsightReview> review;
  std::vector<std::vector<std::string>>* toggled;

  View body(ViewContext&) const {
    const auto nothing = [] {};
    return InsightSectionPage{
        .section = duplicates,
        .review = review,
        .selectedIDs = std::make_shared<const std::set<std::string>>(),
        .actions = {.onBack = nothing,
                    .onMove = nothing,
                    .onUndo = nothing,
                    .onOpenTrash = nothing,
                    .file = {.onToggle = [toggled = toggled](const auto& ids) { toggled->push_back(ids); },
                             .onReveal = [](const Path&) {}}},
        .copy = {AppLanguage::english}};
  }
};

FileInsight file(FileInsightKind kind, const std::string& detail, std::optional<Date> modified) {
  return FileInsight::make({.url = Path("/a"), .lastModified = modified, .kind = kind, .detail = detail});
}

}  // namespace

TEST(InsightSectionPage, ChoosesTheExtraCopiesOfAGroupAndNeverTheOneToKeep) {
  const auto review = manyDuplicates(2);
  std::vector<std::vector<std::string>> toggled;
  ViewDriver driver(DuplicatesPage{review, &toggled}, {780, 900});
  driver.press("Select extras");
  ASSERT_THAT(toggled, SizeIs(1));
  const DuplicateFileGroup& group = review->report().duplicateGroups[0];
  EXPECT_THAT(toggled[0],
              ElementsAre(group.files[1].id, group.files[2].id, group.files[3].id, group.files[4].id));
  EXPECT_FALSE(review->canSelect(*group.keeper()));
}

TEST(InsightSectionPage, ChoosesAllAtOnceOnlyCopiesOfAClearOriginalAndListsThemFirst) {
  const Path home = HostFolders().home();
  MacStorageInsightReport report = {.hasCompletedScan = true, .syncedFolders = {home / "Pictures/Phone"}};
  const std::vector<std::vector<const char*>> found = {
      {"Pictures/Phone/party.mov", "Downloads/party.mov", "Downloads/party(1).mov"},
      {"Videos/film.mov", "Downloads/film.mov"},
      {"Backup/song.wav", "Downloads/song.wav"}};
  for (const auto& places : found) {
    DuplicateFileGroup group = {.id = places[0]};
    for (const char* place : places)
      group.files.push_back(FileInsight::make({.url = home / place, .kind = FileInsightKind::duplicate}));
    group.countInDetails();
    report.duplicateGroups.push_back(group);
  }
  const auto review = std::make_shared<const InsightReview>(
      std::make_shared<const MacStorageInsightReport>(std::move(report)),
      MacStorageInsightScanner::Configuration(),
      [](const auto& paths) { return std::set<Path>(paths.begin(), paths.end()); });
  const auto& groups = review->report().duplicateGroups;
  const auto& [synced, clear, saved] = std::tie(groups[0], groups[1], groups[2]);
  std::vector<std::vector<std::string>> toggled;
  ViewDriver driver(DuplicatesPage{review, &toggled}, {780, 2000});
  driver.press("Select all copies with a clear original");
  EXPECT_THAT(toggled, ElementsAre(ElementsAre(clear.files[1].id)));
  EXPECT_THAT(review->duplicateGroups(), ElementsAre(&clear, &synced, &saved));
  const std::string page = driver.readOut();
  EXPECT_LT(page.find("film.mov"), page.find("Choose from these yourself"));
  EXPECT_LT(page.find("Choose from these yourself"), page.find("party.mov"));

  const auto leavesOnlyPassing = [&](const std::set<std::string>& ids) {
    return InsightChoice::of(*review, duplicates, ids).leavesOnlyPassing;
  };
  EXPECT_TRUE(leavesOnlyPassing({synced.files[1].id, synced.files[2].id}))
      << "the phone may clear the last one";
  EXPECT_TRUE(leavesOnlyPassing({saved.files[1].id})) << "the next backup lacks it";
  EXPECT_FALSE(leavesOnlyPassing({synced.files[1].id}));
  EXPECT_FALSE(leavesOnlyPassing({clear.files[1].id}));
}

TEST(InsightSectionPage, SaysWhyAFileCannotBeChosen) {
  const std::map<std::string, std::string> reasons = {
      {"kept.mov", "Duplicates keeps this copy, so it can’t be chosen. Another one is in /h/Downloads."},
      {"new.mov", "It changed lately, so it can’t be chosen yet."},
      {"setup.sh", "It can install or run something, so it can only be looked at."},
      {"system.img", "Nothing is moved away from this place."},
      {"free.mov", ""}};
  const Date now = {800'000'000};
  const auto at = [&](const std::string& place, FileInsightKind kind) {
    const double age = place.ends_with("new.mov") ? 0 : 9'000'000;
    return FileInsight::make({.url = Path(place), .sizeBytes = 7, .lastModified = now - age, .kind = kind});
  };
  MacStorageInsightReport report = {.scannedAt = now, .hasCompletedScan = true};
  for (const auto& [name, reason] : reasons)
    report.largeFiles.push_back(at("/h/Movies/" + name, FileInsightKind::largeFile));
  report.duplicateGroups = {{.files = {at("/h/Movies/kept.mov", FileInsightKind::duplicate),
                                       at("/h/Downloads/kept.mov", FileInsightKind::duplicate)}}};
  const InsightReview review(std::make_shared<const MacStorageInsightReport>(std::move(report)),
                             MacStorageInsightScanner::Configuration(), [](auto paths) {
                               std::erase(paths, Path("/h/Movies/system.img"));
                               return std::set<Path>(paths.begin(), paths.end());
                             });
  for (const FileInsight* each : review.files(largeFiles)) {
    const ReviewOnly* known = review.reviewOnly(*each);
    EXPECT_EQ(known ? reviewOnlyText(*known, {AppLanguage::english}) : "", reasons.at(each->displayName));
  }
  EXPECT_THAT(review.forAll(largeFiles), SizeIs(1));
}

TEST(DuplicateReviewGroupPresentation, SaysHowMuchOfAGroupIsChosen) {
  const auto review = manyDuplicates(1);
  const DuplicateFileGroup& group = review->report().duplicateGroups[0];
  std::set<std::string> selected;
  const auto state = [&] {
    return DuplicateReviewGroupPresentation::of(group, *review, selected).selectionState;
  };
  EXPECT_EQ(state(), DuplicateGroupSelectionState::none);
  selected.insert(group.files[2].id);
  EXPECT_EQ(state(), DuplicateGroupSelectionState::partial);
  for (const FileInsight& extra : group.extraFiles()) selected.insert(extra.id);
  EXPECT_EQ(state(), DuplicateGroupSelectionState::all);
  const DuplicateFileGroup single = {.files = {group.files[0]}};
  EXPECT_EQ(DuplicateReviewGroupPresentation::of(single, *review, selected),
            DuplicateReviewGroupPresentation());
}

TEST(InsightTexts, SayWhyAFileIsListed) {
  const Date now = {800'000'000};
  const DuplicateKeeperRecommendation keeper = {
      .reasons = {DuplicateKeeperRecommendationReason::olderModificationDate}};
  struct Case {
    FileInsight file;
    std::optional<DuplicateKeeperRecommendation> recommendation;
    std::string english, korean;
  };
  using enum FileInsightKind;
  for (const auto& [file, recommendation, english, korean] : {
           Case{file(largeFile, "", now - 172'800.0),
                {},
                "Large file · modified 2 days ago",
                "대용량 파일 · 2일 전 수정"},
           Case{file(download, "", {}), {}, "Downloads item", "다운로드 항목"},
           Case{file(duplicate, "Duplicate set · 3 copies", {}), keeper,
                "Duplicate set · 3 copies · Keeper recommendation: older copy",
                "중복 묶음 · 3개 사본 · 남겨 둘 이유: 더 오래된 파일"},
           Case{file(securitySignal, "Disk image", {}), {}, "Disk image", "디스크 이미지"},
           Case{file(securitySignal, "Something new", {}), {}, "Something new", "Something new"},
       }) {
    EXPECT_EQ(insightRowDetailText(file, recommendation, now, {AppLanguage::english}), english);
    EXPECT_EQ(insightRowDetailText(file, recommendation, now, {AppLanguage::korean}), korean);
  }
}

TEST(LeftOutText, NamesOnlyWhatThereWasNoTimeFor) {
  using namespace StorageScannerSkipReason;
  constexpr TidewellCopy copy = {AppLanguage::english};
  MacStorageInsightReport report = {.skippedItems = {SkippedItem::make(Path("/h/new"), recentlyModified)},
                                    .isTruncated = true};
  EXPECT_EQ(leftOutText(report, copy), std::nullopt) << "many recent files are no lack of time";
  for (const char* place : {"/h/Documents", "/h/film.mkv"})
    report.skippedItems.push_back(SkippedItem::make(Path(place), searchTimeExceeded));
  EXPECT_EQ(leftOutText(report, copy), "There wasn’t time to look at all of Documents and film.mkv.");
  report.skippedItems.push_back(SkippedItem::make(HostFolders().home(), searchTimeExceeded));
  EXPECT_EQ(leftOutText(report, copy),
            "There wasn’t time to look at everything, so files may be missing here.");
}

namespace {

bool doesPageSay(std::string_view words, MacInsightFileSection section, MacStorageInsightReport report) {
  const auto review = std::make_shared<const InsightReview>(
      std::make_shared<const MacStorageInsightReport>(std::move(report)),
      MacStorageInsightScanner::Configuration(), [](const auto&) { return std::set<Path>(); });
  ViewDriver driver(InsightSectionPage{.section = section,
                                       .review = review,
                                       .selectedIDs = std::make_shared<const std::set<std::string>>(),
                                       .copy = {AppLanguage::english}},
                    {780, 900});
  return driver.readOut().contains(words);
}

}  // namespace

TEST(InsightSectionPage, HoldsNewFilesBackOnlyWhereTheyWillBeListed) {
  using namespace StorageScannerSkipReason;
  const Path download = HostFolders()[UserFolder::downloads] / "letter.pdf";
  const MacStorageInsightReport report = {
      .skippedItems = {SkippedItem::make(Path("/h/film.mkv"), recentlyModified),
                       SkippedItem::make(download, recentlyModified),
                       SkippedItem::make(Path("/h/closed"), couldNotEnumerateFolder)},
      .hasCompletedScan = true};
  for (const auto section : {largeFiles, downloads, duplicates, security}) {
    EXPECT_EQ(doesPageSay("/h/film.mkv", section, report), section == largeFiles);
    EXPECT_EQ(doesPageSay("letter.pdf", section, report), section == downloads);
    EXPECT_EQ(doesPageSay("once it's older", section, report), section == largeFiles || section == downloads);
    EXPECT_TRUE(doesPageSay("/h/closed", section, report));
  }
}

TEST(InsightSectionPage, SaysHowToSeeWhatAFullListLeavesOut) {
  const auto page = [](MacInsightFileSection section, std::set<MacInsightResultList> trimmed) {
    return doesPageSay("There are more files than this list holds. Check again to see the next ones.",
                       section, {.hasCompletedScan = true, .listsTrimmedAtResultLimit = std::move(trimmed)});
  };
  using enum MacInsightResultList;
  EXPECT_TRUE(page(downloads, {downloadFiles})) << "also once all of it was moved";
  EXPECT_TRUE(page(duplicates, {duplicateGroups}));
  EXPECT_FALSE(page(downloads, {MacInsightResultList::largeFiles}));
  EXPECT_FALSE(page(downloads, {}));
}
