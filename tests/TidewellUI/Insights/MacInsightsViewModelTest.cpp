#include <filesystem>
#include <fstream>
#include <thread>

#include "TestInsights.h"
#include "TidewellUI/Insights/InsightTexts.h"
#include "foundation/FileStatus.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"

using enum MacInsightFileSection;
using Phase = MacInsightsViewModel::Phase;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Optional;
using testing::SizeIs;
using testing::UnorderedElementsAre;

namespace {

const std::string film(2000, 'f'), letter(200, 'l');

bool isThere(const Path& path) {
  return FileStatus::of(path).has_value();
}

}  // namespace

TEST(MacInsightsViewModel, TakesFilesToTheTrashAndBackAndOffersThemAgain) {
  const TestInsights insights;
  const Path movie = insights.write("Videos/holiday.mov", film);
  insights.write("Videos/other.mov", film + "!");
  insights.scan();
  EXPECT_THAT(insights.names(largeFiles), UnorderedElementsAre("other.mov", "holiday.mov"));
  EXPECT_THAT(*insights.model->selectedIDs, IsEmpty()) << "a scan chooses nothing";
  EXPECT_TRUE(*insights.model->scannedPlace) << "people want to see that it goes on";

  insights.select(largeFiles, "holiday.mov");
  insights.move(largeFiles);
  EXPECT_FALSE(isThere(movie));
  EXPECT_THAT(insights.names(largeFiles), ElementsAre("other.mov"));
  EXPECT_THAT(*insights.model->selectedIDs, IsEmpty());
  EXPECT_THAT(*insights.ledgerStore.load(), SizeIs(1));
  ASSERT_THAT(insights.itemsInTrash(), SizeIs(1));

  insights.model->restore(MacTrashBatch::itemsOf(MacTrashBatch::of({insights.itemsInTrash()[0]})));
  insights.waitUntil([&] { return !insights.model->isBusy(); });
  EXPECT_EQ(contentOf(movie), film);
  EXPECT_THAT(insights.names(largeFiles), UnorderedElementsAre("other.mov", "holiday.mov"));
  EXPECT_THAT(insights.itemsInTrash(), IsEmpty());
  EXPECT_THAT(*insights.ledgerStore.load(), IsEmpty());
  EXPECT_EQ(insights.auditStore.loadEntries(), *insights.history->entries);
  EXPECT_THAT(*insights.history->entries, SizeIs(2));
  EXPECT_EQ(insights.history->entries->front().source, CleanupAuditSource::macInsights);
}

// Choosing

TEST(MacInsightsViewModel, SaysWhereOtherDevicesMayLoseAFile) {
  const TestInsights insights;
  insights.home.write(".config/user-dirs.dirs", "XDG_DOCUMENTS_DIR=\"$HOME/Cloud/Documents\"");
  insights.home.write("Cloud/.sync_1f.db", "");
  insights.write("Cloud/Documents/talk.mov", film + "?");
  insights.home.write("Pictures/Trips/Phone/.stfolder/mark", "");
  insights.write("Pictures/Trips/Phone/2020/party.mp4", film);
  insights.write("Pictures/Trips/holiday.mov", film + "!");
  insights.scan();
  const auto doesSay = [&](std::string_view name) {
    const auto choice = InsightChoice::of(insights.review(), largeFiles, {insights.id(largeFiles, name)});
    return InsightMoveConfirmation::of(largeFiles, choice, {AppLanguage::english}).message.contains("synced");
  };
  EXPECT_TRUE(doesSay("talk.mov"));
  EXPECT_TRUE(doesSay("party.mp4"));
  EXPECT_FALSE(doesSay("holiday.mov"));
}

TEST(MacInsightsViewModel, OffersNothingThatShouldStay) {
  const TestInsights insights;
  insights.write("Downloads/setup.pkg", film + "pkg");
  insights.write("Downloads/run.sh", film + "sh");
  insights.write("Downloads/old.zip", film + "zip");
  insights.home.write("Videos/today.mov", film);
  insights.write("Documents/letter.txt", letter);
  insights.write("Downloads/letter.txt", letter);
  insights.scan();
  std::vector<std::string> all;
  for (const auto section : allCases<MacInsightFileSection>())
    for (const FileInsight* file : insights.review().files(section)) all.push_back(file->id);
  insights.model->toggleSelection(all);
  std::set<std::string> chosen;
  for (const std::string& id : *insights.model->selectedIDs)
    chosen.insert(insights.review().file(id)->url.bytes().substr(insights.home.path().bytes().size()));
  EXPECT_THAT(chosen, UnorderedElementsAre("/Downloads/old.zip", "/Downloads/letter.txt"));
  EXPECT_THAT(insights.names(security), ElementsAre("setup.pkg")) << "others aren't for this page";
}

TEST(MacInsightsViewModel, KnowsTheSizeOfWhatItWillOfferOnceItIsOlder) {
  const TestInsights insights;
  for (const char* file : {"Videos/today.mov", "Downloads/today.pkg", "Library/Developer/today.img"})
    insights.home.write(file, film);
  insights.scan();
  std::map<std::string, bool> hasSize;
  for (const SkippedItem& item : insights.review().report().skippedItems)
    hasSize.emplace(item.url.name(), item.sizeBytes >= std::ssize(film));
  EXPECT_THAT(hasSize, ElementsAre(std::pair("today.img", false), std::pair("today.mov", true),
                                   std::pair("today.pkg", false)));

  std::filesystem::remove((insights.home / "Videos/today.mov").bytes());
  insights.model->lookAgain();
  insights.waitUntil([&] {
    return std::ranges::all_of(insights.review().report().skippedItems,
                               [](const SkippedItem& item) { return item.sizeBytes == 0; });
  });
}

TEST(InsightChoice, CountsWhatDeletingFrees) {
  const TestInsights insights;
  const auto giveSecondName = [&](const Path& file, std::string_view name) {
    std::filesystem::create_hard_link(file.bytes(), (insights.home / name).bytes());
  };
  const Path movie = insights.write("Videos/film.mov", film);
  giveSecondName(movie, "Videos/same film.mov");
  insights.write("Documents/letter.txt", letter);
  giveSecondName(insights.write("Downloads/letter copy.txt", letter), "kept elsewhere.txt");
  insights.scan();
  const auto bytesOf = [&](MacInsightFileSection section, std::vector<std::string_view> names) {
    std::set<std::string> ids;
    for (const std::string_view name : names) ids.insert(insights.id(section, name));
    return InsightChoice::of(insights.review(), section, ids).bytes;
  };
  EXPECT_EQ(bytesOf(largeFiles, {"film.mov"}), 0) << "the other name still leads to it";
  EXPECT_EQ(bytesOf(largeFiles, {"film.mov", "same film.mov"}), FileStatus::of(movie)->allocatedSize);
  EXPECT_EQ(bytesOf(duplicates, {"letter copy.txt"}), 0);
}

TEST(MacInsightsViewModel, KeepsAChoiceThatTheNextScanStillAllows) {
  const TestInsights insights;
  insights.write("Videos/a.mov", film);
  const Path changed = insights.write("Videos/b.mov", film + "b");
  insights.scan();
  insights.select(largeFiles, "a.mov");
  insights.select(largeFiles, "b.mov");
  setModified(changed, Date::now());
  insights.scan();
  EXPECT_THAT(*insights.model->selectedIDs, ElementsAre(insights.id(largeFiles, "a.mov")));
}

// Duplicates

TEST(MacInsightsViewModel, NeverMovesEachCopyOfAFileWhicheverPageItIsChosenOn) {
  const TestInsights insights;
  const std::vector copies = {insights.write("Documents/film.mov", film),
                              insights.write("Downloads/film.mov", film),
                              insights.write("Videos/film.mov", film)};
  insights.scan();
  std::vector<std::string> all;
  for (const auto section : allCases<MacInsightFileSection>())
    for (const FileInsight* file : insights.review().files(section)) all.push_back(file->id);
  insights.model->toggleSelection(all);
  for (const auto section : {largeFiles, downloads, duplicates}) {
    insights.startMove(section);
    insights.waitUntil([&] { return !insights.model->isBusy(); });
  }
  EXPECT_EQ(std::ranges::count_if(copies, isThere), 1);
  EXPECT_THAT(insights.names(duplicates), IsEmpty());
}

TEST(MacInsightsViewModel, KeepsADuplicateWhoseOtherCopyHasGoneOrChanged) {
  struct Case {
    const char* name;
    MacInsightFileSection page;
    void (*harm)(const Path&);
  };
  const auto remove = [](const Path& kept) { std::filesystem::remove(kept.bytes()); };
  const auto edit = [](const Path& kept) { std::filesystem::resize_file(kept.bytes(), 150); };
  const Case cases[] = {{"deleted", duplicates, remove},
                        {"edited", duplicates, edit},
                        {"deleted before a download went", downloads, remove}};
  for (const auto& [name, page, harm] : cases) {
    SCOPED_TRACE(name);
    const TestInsights insights;
    const Path kept = insights.write("Documents/letter.txt", letter);
    const Path copy = insights.write("Downloads/copy.txt", letter);
    insights.scan();
    EXPECT_THAT(insights.names(duplicates), ElementsAre("letter.txt", "copy.txt"));
    insights.select(page, "copy.txt");
    harm(kept);
    insights.move(page);
    EXPECT_TRUE(isThere(copy));
    EXPECT_THAT(insights.names(duplicates), IsEmpty()) << "no other copy is known any more";
    EXPECT_THAT(*insights.model->selectedIDs, IsEmpty());
    EXPECT_EQ(insights.outcome().firstLeft[0].reason.cause, ItemCause::keptCopyMissing);
    EXPECT_EQ(insights.history->entries->front().failedItemCount, 1);
  }
}

TEST(MacInsightsViewModel, SeesWhatHappenedToACopyThatHasItsOldDateAgain) {
  const auto edit = [](const Path& file) {
    const Date before = FileStatus::of(file)->modified;
    std::ofstream(file.bytes()) << std::string(letter.size(), 'e');
    setModified(file, before);
  };
  const auto touch = [](const Path& file) {
    std::filesystem::permissions(file.bytes(), std::filesystem::perms::owner_all);
  };
  struct Case {
    const char* name;
    std::function<void(const Path&)> toKept, toCopy;
    std::optional<ItemCause> cause;
  };
  const Case cases[] = {{"kept copy edited", edit, touch, ItemCause::keptCopyMissing},
                        {"copy edited", touch, edit, ItemCause::changed},
                        {"none edited", touch, touch, std::nullopt}};
  for (const auto& [name, toKept, toCopy, cause] : cases) {
    SCOPED_TRACE(name);
    const TestInsights insights;
    const Path kept = insights.write("Documents/letter.txt", letter);
    const Path copy = insights.write("Downloads/copy.txt", letter);
    insights.scan();
    insights.select(duplicates, "copy.txt");
    toKept(kept);
    toCopy(copy);
    insights.move(duplicates);
    EXPECT_EQ(isThere(copy), cause.has_value());
    EXPECT_TRUE(*insights.model->comparedFile) << "people want to see why it takes longer";
    EXPECT_THAT(insights.names(duplicates), IsEmpty());
    if (cause) EXPECT_EQ(insights.outcome().firstLeft.at(0).reason.cause, *cause);
  }
}

TEST(MacInsightsViewModel, LooksForTheKeptCopyBeforeEachMove) {
  Path kept;
  auto runtime = TidewellRuntimeDependencies::live();
  runtime.cleanup = [&, cleanup = runtime.cleanup](const auto& candidates, const auto& scope, auto mode,
                                                   const auto& reasonToStay) {
    return cleanup(candidates, scope, mode, [&](const Path& duplicate) {
      auto reason = reasonToStay(duplicate);
      std::filesystem::remove(kept.bytes());
      return reason;
    });
  };
  const TestInsights insights(runtime);
  kept = insights.write("Documents/letter.txt", letter);
  const std::vector copies = {insights.write("Downloads/one.txt", letter),
                              insights.write("Downloads/two.txt", letter)};
  insights.scan();
  insights.select(duplicates, "one.txt");
  insights.select(duplicates, "two.txt");
  insights.move(duplicates);
  EXPECT_EQ(std::ranges::count_if(copies, isThere), 1);
}

TEST(MacInsightsViewModel, OffersNoLastCopyAsADuplicate) {
  const TestInsights insights;
  const Path kept = insights.write("Documents/letter.txt", letter);
  insights.write("Downloads/copy.txt", letter);
  insights.scan();
  insights.select(duplicates, "copy.txt");
  std::filesystem::remove(kept.bytes());
  insights.model->lookAgain();
  insights.waitUntil([&] { return insights.names(duplicates).empty(); });
  EXPECT_THAT(*insights.model->selectedIDs, IsEmpty());
}

TEST(MacInsightsViewModel, CountsTheCopiesThatAreLeft) {
  const TestInsights insights;
  insights.write("Documents/letter.txt", letter);
  insights.write("Downloads/one.txt", letter);
  insights.write("Downloads/two.txt", letter);
  insights.scan();
  insights.select(duplicates, "one.txt");
  insights.move(duplicates);
  ASSERT_THAT(insights.names(duplicates), ElementsAre("letter.txt", "two.txt"));
  for (const FileInsight* file : insights.review().files(duplicates))
    EXPECT_EQ(file->detail, "Duplicate set · 2 copies");
}

TEST(MacInsightsViewModel, OffersNoUndoOnceTheTrashWasEmptied) {
  const TestInsights insights;
  insights.write("Videos/a.mov", film);
  insights.scan();
  insights.select(largeFiles, "a.mov");
  insights.move(largeFiles);
  std::filesystem::remove(insights.itemsInTrash()[0].destinationURL->bytes());
  insights.model->lookAtTrash();
  insights.waitUntil([&] { return insights.itemsInTrash().empty(); });
}

TEST(MacInsightsViewModel, ListsNoFileThatCameAnewUnderTheNameOfAnother) {
  const TestInsights insights;
  const Path old = insights.write("Downloads/report.pdf", letter);
  insights.scan();
  insights.select(downloads, "report.pdf");
  std::filesystem::remove(old.bytes());
  insights.write("Downloads/report.pdf", letter);
  insights.model->lookAgain();
  insights.waitUntil([&] { return insights.names(downloads).empty(); });
  EXPECT_THAT(*insights.model->selectedIDs, IsEmpty());
  insights.startMove(downloads);
  EXPECT_EQ(insights.outcome().refusal, OutcomeRefusal::nothingLeft);
}

// What gets in the way

TEST(MacInsightsViewModel, LeavesAloneWhatMayNoLongerGo) {
  const TestInsights insights;
  const Path movie = insights.write("Videos/a.mov", film);
  insights.scan();
  insights.select(largeFiles, "a.mov");
  // Another folder under the same name isn't the one that was scanned.
  std::filesystem::rename((insights.home / "Videos").bytes(), (insights.home / "Old").bytes());
  const Path other = insights.write("Videos/a.mov", film);
  insights.startMove(largeFiles);
  insights.waitFor(Phase::ready);
  EXPECT_EQ(insights.outcome().refusal, OutcomeRefusal::notEligible);
  EXPECT_THAT(*insights.model->selectedIDs, IsEmpty());
  EXPECT_TRUE(isThere(other));
  EXPECT_THAT(*insights.history->entries, IsEmpty());
}

TEST(MacInsightsViewModel, KeepsOnlyTheRecordOfAMoveThatWasReset) {
  std::atomic<bool> isMoving = false;
  auto runtime = TidewellRuntimeDependencies::live();
  runtime.cleanup = [&](const auto&, const auto&, auto, const auto&) {
    isMoving = true;
    while (!Task::isCancelled()) std::this_thread::yield();
    return CleanResult{.wasCancelled = true};
  };
  const TestInsights insights(runtime);
  insights.write("Videos/a.mov", film);
  insights.scan();
  insights.select(largeFiles, "a.mov");
  insights.startMove(largeFiles);
  insights.model->startScan(std::nullopt);
  EXPECT_EQ(*insights.model->phase, Phase::cleaning) << "no scan begins while files are moved";
  insights.waitUntil([&] { return isMoving.load(); });
  insights.model->reset();
  insights.waitUntil([&] { return !insights.history->entries->empty(); });
  EXPECT_TRUE(insights.history->entries->front().wasCancelled);
  EXPECT_EQ(*insights.model->phase, Phase::idle);
  EXPECT_THAT(insights.itemsInTrash(), IsEmpty());
}

TEST(MacInsightsViewModel, ShowsNoOldFilesAfterAScanThatWasCancelled) {
  const TestInsights insights;
  insights.write("Videos/a.mov", film);
  insights.scan();
  insights.model->startScan(std::nullopt);
  insights.model->cancel();
  MainQueue::run();
  EXPECT_EQ(*insights.model->phase, Phase::idle);
  EXPECT_TRUE(*insights.model->lastScanWasCancelled);
  EXPECT_THAT(insights.names(largeFiles), IsEmpty());
  insights.scan();
  EXPECT_THAT(insights.names(largeFiles), ElementsAre("a.mov"));
}

TEST(InsightScan, ListsNothingThatWasMovedFromADiskThatIsAway) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const TestHome home;
  const Path file = home.write("Downloads/film", film), other = home.write("Downloads/other", film + "x");
  for (const Path& each : {file, other}) setModified(each, Date::now() - 40 * 86'400.0);
  const auto check = [&] {
    const auto scan = InsightScan::run({}, {.minimumLargeFileBytes = 1000});
    const auto names = [&](const RestorableMoves& moves) {
      std::vector<std::string> names;
      const auto review = scan.review(moves);
      for (const FileInsight* each : review->files(downloads)) names.push_back(each->displayName);
      return names;
    };
    const CleanedItem moved = {.candidate = CleanupCandidate::make({.url = file}),
                               .destinationURL = home / "Trash/film"};
    std::filesystem::remove(file.bytes());
    startPrivateMounts();
    if (!mountCrashedFolder(file.parent())) return;
    EXPECT_THAT(names(RestorableMoves().adding({moved}, {})), ElementsAre("other"));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}
