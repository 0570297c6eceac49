#include <filesystem>
#include <thread>

#include "TestSession.h"
#include "foundation/Bookmark.h"
#include "foundation/FileStatus.h"
#include "foundation/Trash.h"
#include "testsupport/CrowdedHome.h"

using Phase = CleanerViewModel::Phase;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

namespace {

/// Holds a worker until the test lets it go on, whether it was cancelled or not.
struct Gate {
  std::atomic<bool> isReached = false, isOpen = false;
  void wait() {
    isReached = true;
    isOpen.wait(false);
  }
  void open() {
    isOpen = true;
    isOpen.notify_all();
  }
};

/// The real functions, with one that waits at the gate before it begins.
TidewellRuntimeDependencies scanningBehind(const std::shared_ptr<Gate>& gate) {
  auto runtime = TidewellRuntimeDependencies::live();
  runtime.scan = [gate, scan = runtime.scan](const auto& locations, const auto& onProgress) {
    gate->wait();
    return scan(locations, onProgress);
  };
  return runtime;
}

/// Moves things, and has the session cancel that before the item with this number.
TidewellRuntimeDependencies cancellingBeforeItem(int number, const std::function<void()>& cancel) {
  auto runtime = TidewellRuntimeDependencies::live();
  runtime.cleanup = [number, cancel](const auto& candidates, const auto& scope, CleaningMode mode,
                                     const auto&) {
    int item = 0;
    // Asked twice for each item: before it's looked at, and before it's moved.
    const auto isCancelled = [&] {
      if (++item == 2 * number - 1) {
        MainQueue::post(cancel);
        while (!Task::isCancelled()) std::this_thread::yield();
      }
      return Task::isCancelled();
    };
    return CleaningService(isCancelled).clean(candidates, scope, mode);
  };
  return runtime;
}

}  // namespace

TEST(CleanerViewModel, ForgetsTheSizeOfALogThatPeopleHaveEmptied) {
  TestSession<> session;
  session.write("Library/Caches/editor/one");
  const Path log = session.home.write(".xsession-errors", std::string(20'000, 'x'));
  session.scan();
  const auto sizeOfLog = [&] {
    const auto item = std::ranges::find(session.report().skippedItems, log, &SkippedItem::url);
    return item == session.report().skippedItems.end() ? -1 : item->sizeBytes;
  };
  EXPECT_GE(sizeOfLog(), 20'000);
  std::filesystem::resize_file(log.bytes(), 0);
  session.model->lookAgain(std::make_shared<const RestorableMoves>());
  session.waitUntil([&] { return sizeOfLog() == 0; });
  EXPECT_THAT(*session.model->selectedIDs, SizeIs(1)) << "what was chosen stays so";
}

TEST(CleanerViewModel, TakesThingsFromTheScanToTheTrashAndBackAndAwayAgain) {
  TestSession<> session;
  const Path cache = session.write("Library/Caches/editor/one");
  session.write("Library/Logs/app/today.log");
  session.scan();
  EXPECT_THAT(session.names(), ElementsAre("app", "editor"));
  EXPECT_THAT(*session.model->selectedIDs, SizeIs(2));

  session.select({"editor"});
  const auto id = session.id("editor");
  for (int round = 0; round < 2; ++round) {
    session.model->setSelected(id, true);
    session.startMove();
    EXPECT_EQ(*session.model->phase, Phase::cleaning);
    session.waitFor(Phase::finished);
    EXPECT_FALSE(itemExists(cache));
    EXPECT_THAT(session.names(), ElementsAre("app"));
    EXPECT_THAT(*session.model->selectedIDs, IsEmpty());
    EXPECT_THAT(itemsInTrash(*session.model), SizeIs(1));
    EXPECT_THAT(*session.ledgerStore.load(), SizeIs(1));

    session.startRestore({id});
    session.waitFor(Phase::finished);
    EXPECT_EQ(contentOf(cache), "content");
    EXPECT_THAT(session.names(), ElementsAre("app", "editor"));
    EXPECT_THAT(*session.model->selectedIDs, IsEmpty());
    EXPECT_THAT(itemsInTrash(*session.model), IsEmpty());
    EXPECT_EQ(*session.model->errorMessage, std::nullopt);
    EXPECT_THAT(*session.ledgerStore.load(), IsEmpty());
  }
  EXPECT_THAT(*session.history->entries, SizeIs(4));
  EXPECT_EQ(session.auditStore.loadEntries(), *session.history->entries);
}

TEST(CleanerViewModel, LosesNothingPreciousWhateverIsChosen) {
  TestSession<CrowdedHome> session;
  auto request = session.request();
  for (const char* folder : {"Projects", "Projects/notes", ".local/share", ".config"})
    request.customFolders.push_back(CustomScanFolder::of(session.home / folder).value());
  session.scan(request);
  std::set<std::string> all;
  for (const CleanupCandidate& candidate : session.report().candidates) all.insert(candidate.id);
  ASSERT_THAT(all, SizeIs(testing::Gt(10)));
  for (const std::string& id : all) session.model->setSelected(id, true);
  session.startMove();
  session.waitFor(Phase::finished);
  // Only root can read that one whole, and so move it.
  EXPECT_THAT(session.names(), testing::Each("half readable"));
  session.home.expectNothingPreciousLost();

  session.startRestore(all);
  session.waitFor(Phase::finished);
  EXPECT_THAT(itemsInTrash(*session.model), IsEmpty());
  session.home.expectNothingPreciousLost();
}

// Finding things

TEST(CleanerViewModel, LetsOnlyTheLatestScanCount) {
  const auto gate = std::make_shared<Gate>();
  TestSession<> session(scanningBehind(gate));
  session.write("Library/Caches/editor/one");
  TestHome empty;
  session.model->startScan({.homeDirectory = session.home.path()});
  session.waitUntil([&] { return gate->isReached.load(); });
  session.model->startScan({.homeDirectory = empty.path()});
  gate->open();
  session.waitFor(Phase::ready);
  MainQueue::run();
  EXPECT_THAT(session.names(), IsEmpty());
}

TEST(CleanerViewModel, StopsAScanAtOnceEvenIfTheDiskDoesNot) {
  const auto gate = std::make_shared<Gate>();
  TestSession<> session(scanningBehind(gate));
  session.write("Library/Caches/editor/one");
  session.model->startScan(session.request());
  session.waitUntil([&] { return gate->isReached.load(); });
  EXPECT_TRUE(session.model->isBusy());
  session.model->cancel();
  EXPECT_EQ(*session.model->phase, Phase::idle);
  EXPECT_TRUE(*session.model->lastScanWasCancelled);
  EXPECT_FALSE(session.model->isBusy());

  // What was found before stays, and the next scan works as if nothing had been.
  gate->open();
  session.scan();
  EXPECT_FALSE(*session.model->lastScanWasCancelled);
  session.model->startScan(session.request());
  session.model->cancel();
  EXPECT_EQ(*session.model->phase, Phase::ready);
  EXPECT_THAT(session.names(), ElementsAre("editor"));
}

TEST(CleanerViewModel, ShowsHowFarAScanIsUntilItHasItsResult) {
  auto runtime = TidewellRuntimeDependencies::live();
  runtime.scan = [](const auto&, const StorageScanner::ProgressHandler& onProgress) {
    for (const double fraction : {0.1, 0.5, 1.0})
      onProgress(StorageScanProgress::make({.fractionCompleted = fraction}));
    return ScanReport::empty();
  };
  TestSession<> session(runtime);
  std::vector<double> shown;
  const auto observation = session.model->observe([&] {
    if (*session.model->phase == Phase::scanning)
      shown.push_back(session.model->scanProgress->fractionCompleted);
  });
  session.scan();
  EXPECT_EQ(*session.model->scanProgress, StorageScanProgress::idle());
  EXPECT_TRUE(std::ranges::is_sorted(shown));
}

TEST(CleanerViewModel, AddsTheCachesOfOtherAppsOnRequest) {
  const auto gate = std::make_shared<Gate>();
  gate->open();
  TestSession<> session(scanningBehind(gate));
  session.write("Library/Caches/editor/one");
  const Path cache = session.write("Library/Containers/com.example.Notes/Data/Library/Caches/pages/1");
  int looks = 0;
  const auto look = [&] { session.model->lookAtAppCaches([&] { ++looks; }); };
  look();
  EXPECT_EQ(*session.model->appCacheLookState, MacAppCacheLookState::notLooked) << "nothing was scanned yet";

  auto request = session.request();
  request.includesAppCaches = false;
  session.scan(request);
  EXPECT_EQ(*session.model->appCacheLookState, MacAppCacheLookState::notLooked);
  const auto selected = *session.model->selectedIDs;

  look();
  EXPECT_EQ(*session.model->appCacheLookState, MacAppCacheLookState::looking);
  session.startMove();
  EXPECT_EQ(session.outcome().refusal, OutcomeRefusal::busy);
  session.model->cancel();
  EXPECT_EQ(*session.model->appCacheLookState, MacAppCacheLookState::notLooked);

  look();
  session.waitUntil([&] { return looks == 1; });
  EXPECT_EQ(*session.model->appCacheLookState, MacAppCacheLookState::looked);
  EXPECT_THAT(session.names(), ElementsAre("editor", "pages"));
  EXPECT_EQ(*session.model->selectedIDs, selected);

  // They can be cleaned up like everything else.
  session.select({"pages"});
  session.startMove();
  session.waitFor(Phase::finished);
  EXPECT_FALSE(itemExists(cache));
}

TEST(CleanerViewModel, SaysWhenTheCachesOfOtherAppsCannotBeRead) {
  const auto areClosed = std::make_shared<std::atomic<bool>>(true);
  auto runtime = TidewellRuntimeDependencies::live();
  runtime.scan = [areClosed, scan = runtime.scan](std::vector<ScanLocation> locations,
                                                  const auto& onProgress) {
    std::vector<SkippedItem> skipped;
    std::erase_if(locations, [&](const ScanLocation& location) {
      const bool isClosed = *areClosed && location.appCacheContext;
      if (isClosed) skipped.push_back({location.rootURL, "Permission denied"});
      return isClosed;
    });
    ScanReport report = scan(locations, onProgress);
    report.skippedItems.insert(report.skippedItems.end(), skipped.begin(), skipped.end());
    return report;
  };
  TestSession<> session(runtime);
  session.write("Library/Caches/editor/one");
  session.write("Library/Containers/com.example.Notes/Data/Library/Caches/pages/1");
  session.scan();
  EXPECT_EQ(*session.model->appCacheLookState, MacAppCacheLookState::couldNotLook);
  for (const SkippedItem& item : session.report().skippedItems) EXPECT_NE(item.reason, "Permission denied");

  session.model->lookAtAppCaches([] { FAIL() << "nothing could be read"; });
  session.waitUntil([&] { return *session.model->appCacheLookState == MacAppCacheLookState::couldNotLook; });
  *areClosed = false;
  session.model->lookAtAppCaches([] {});
  session.waitUntil([&] { return *session.model->appCacheLookState == MacAppCacheLookState::looked; });
  EXPECT_THAT(session.names(), ElementsAre("editor", "pages"));
}

TEST(CleanerViewModel, ScansTheFoldersThatTheUserAdded) {
  TestSession<> session;
  session.write("Projects/renders/old/film");
  session.write("Projects/notes/old/draft");
  session.write("Gone/file");
  session.home.write("Projects/notes/new");
  auto request = session.request();
  for (const char* folder : {"Projects", "Projects/renders", "Projects/notes/old", "Gone"})
    request.customFolders.push_back(CustomScanFolder::of(session.home / folder).value());
  std::filesystem::remove_all((session.home / "Gone").bytes());
  session.scan(request);
  EXPECT_THAT(session.names(), ElementsAre("draft", "renders")) << "what is offered whole counts once";
  EXPECT_THAT(
      session.report().skippedItems,
      testing::Contains(SkippedItem{session.home / "Gone", "No such file or directory", ItemCause::missing}));
  EXPECT_THAT(*session.model->selectedIDs, IsEmpty());
  EXPECT_EQ(ScopedAccess::held(), 0);
}

TEST(CleanerViewModel, ReportsNoUsualPlaceThatIsNotThere) {
  const TestSession<> session;
  session.scan();
  EXPECT_THAT(session.report().skippedItems, IsEmpty());
}

// Choosing and hiding

TEST(CleanerViewModel, ChoosesSingleThingsAndGroups) {
  TestSession<> session;
  for (const char* file : {"Library/Caches/a/1", "Library/Caches/b/1", "Library/Logs/c/1"})
    session.write(file);
  session.scan();
  const std::vector<std::string> group = {session.id("a"), session.id("b"), "userCaches:/gone"};
  auto& model = *session.model;
  model.toggleSelection(group);
  EXPECT_EQ(*model.selectedIDs, session.ids({"c"}));
  model.setSelected(session.id("a"), true);
  model.toggleSelection(group);
  EXPECT_EQ(*model.selectedIDs, session.ids({"a", "b", "c"}));
  model.setSelected("userCaches:/gone", true);
  EXPECT_THAT(*model.selectedIDs, SizeIs(3));

  // A page asks about what it shows, and about nothing else.
  model.setSelected(session.id("b"), false);
  const CleanupCandidate* shown = model.candidate(session.id("a"));
  const auto snapshot = model.selectionSnapshot({shown, model.candidate(session.id("b"))});
  EXPECT_THAT(snapshot.candidates, ElementsAre(shown));
  EXPECT_EQ(snapshot.bytes, shown->sizeBytes);
}

TEST(CleanerViewModel, ChoosesOfAGroupWhatWasChosenFromTheStart) {
  TestSession<> session;
  for (const char* file : {".cache/fontconfig/1", ".cache/mesa_shader_cache/1", ".cache/unheard-of/1"})
    session.write(file);
  session.scan();
  const auto toggled = [&](std::initializer_list<std::string_view> names) {
    std::vector<const CleanupCandidate*> group;
    for (const std::string& id : session.ids(names)) group.push_back(session.model->candidate(id));
    session.model->toggleGroup(group);
    return *session.model->selectedIDs;
  };
  const std::initializer_list<std::string_view> caches = {"fontconfig", "mesa_shader_cache"};
  EXPECT_THAT(toggled(caches), IsEmpty());
  EXPECT_EQ(toggled(caches), session.ids({"fontconfig"}));
  session.model->setSelected(session.id("mesa_shader_cache"), true);
  EXPECT_THAT(toggled(caches), IsEmpty()) << "all of it goes, whoever chose it";
  EXPECT_EQ(toggled({"unheard-of"}), session.ids({"unheard-of"})) << "nothing was chosen from the start";
}

TEST(CleanerViewModel, TellsNobodyOfAChoiceThatChangesNothing) {
  TestSession<> session;
  session.write("Library/Caches/a/1");
  session.scan();
  MainQueue::run();
  int changes = 0;
  const auto observation = session.model->observe([&] { ++changes; });
  session.model->setSelected(session.id("a"), true);
  MainQueue::run();
  EXPECT_EQ(changes, 0);
}

TEST(CleanerViewModel, HidesThingsFromThisReportAndTheNextUntilTheyAreShownAgain) {
  TestSession<> session;
  session.write("Library/Caches/a/1");
  session.write("Library/Caches/b/1");
  session.scan();
  const std::string id = session.id("a");
  session.model->ignoreCandidate(id, CleanupIgnoreDuration::oneWeek);
  for (int round = 0; round < 2; ++round) {
    EXPECT_THAT(session.names(), ElementsAre("b"));
    EXPECT_EQ(*session.model->selectedIDs, session.ids({"b"}));
    EXPECT_EQ(session.model->ignoredCandidateCount(), 1);
    EXPECT_THAT(*session.model->ignoredItems, SizeIs(1));
    session.scan();
  }
  EXPECT_TRUE(session.model->showIgnoredItemAgain(id));
  EXPECT_FALSE(session.model->showIgnoredItemAgain(id));
  EXPECT_THAT(session.names(), ElementsAre("b"));
  EXPECT_EQ(session.model->ignoredCandidateCount(), 0);
  session.scan();
  EXPECT_THAT(session.names(), ElementsAre("a", "b"));
}

TEST(CleanerViewModel, ShowsAnErrorOfTheIgnoreListUntilThatIsOver) {
  const Message full([](const TidewellCopy&) { return "disk full"; });
  const Message other([](const TidewellCopy&) { return "something else"; });
  TestSession<> session;
  auto& model = *session.model;
  session.ignoreStore->lastErrorMessage = full;
  MainQueue::run();
  EXPECT_EQ(*model.errorMessage, full);
  session.ignoreStore->lastErrorMessage = std::nullopt;
  MainQueue::run();
  EXPECT_EQ(*model.errorMessage, std::nullopt);

  // Another message isn't its to take away.
  session.ignoreStore->lastErrorMessage = full;
  MainQueue::run();
  model.errorMessage = other;
  session.ignoreStore->lastErrorMessage = std::nullopt;
  MainQueue::run();
  EXPECT_EQ(*model.errorMessage, other);
}

// Moving and putting back

TEST(CleanerViewModel, ListsAfterACancelledMoveOnlyWhatWasMoved) {
  std::weak_ptr<CleanerViewModel> model;
  TestSession<> session(cancellingBeforeItem(3, [&] { model.lock()->cancel(); }));
  model = session.model;
  const char* files[] = {"Library/Caches/a/1", "Library/Caches/b/1", "Library/Caches/c/1",
                         "Library/Caches/d/1"};
  for (const char* file : files) session.write(file);
  session.scan();
  session.startMove();
  session.waitFor(Phase::ready);

  const auto moved = itemsInTrash(*session.model);
  EXPECT_THAT(moved, SizeIs(2));
  EXPECT_THAT(session.names(), SizeIs(2));
  for (const CleanedItem& item : moved) EXPECT_FALSE(itemExists(item.candidate.url));
  for (const CleanupCandidate& left : session.report().candidates) EXPECT_TRUE(itemExists(left.url));
  EXPECT_EQ(session.outcome().kind, OutcomeKind::cancelled);
  EXPECT_EQ(session.outcome().doneCount, 2);
  EXPECT_EQ(session.outcome().leftCount, 2);
  const CleanupAuditEntry& entry = session.history->entries->at(0);
  EXPECT_EQ(entry.requestedItemCount, 4);
  EXPECT_EQ(entry.succeededItemCount, 2);
  EXPECT_TRUE(entry.wasCancelled);
}

TEST(CleanerViewModel, TouchesNothingWhenAMoveIsCancelledBeforeItsFirstStep) {
  TestSession<> session;
  const Path cache = session.write("Library/Caches/a/1");
  session.scan();
  session.startMove();
  session.model->cancel();
  session.waitFor(Phase::ready);
  EXPECT_TRUE(itemExists(cache));
  EXPECT_EQ(session.outcome().kind, OutcomeKind::cancelled);
  EXPECT_THAT(session.history->entries->at(0).requestedItemCount, 1);
  EXPECT_TRUE(session.history->entries->at(0).wasCancelled);
}

TEST(CleanerViewModel, SaysWhyItRefusesToMove) {
  TestSession<> session;
  session.write("Library/Caches/a/1");
  session.scan();
  const auto snapshot = session.selection();
  const auto refusal = [&](const SelectionSnapshot& chosen) {
    const auto phase = *session.model->phase;
    session.model->clean(CleaningMode::moveToTrash, chosen);
    EXPECT_EQ(*session.model->phase, phase);
    return session.outcome().refusal;
  };
  EXPECT_EQ(refusal({.report = snapshot.report}), OutcomeRefusal::nothingLeft);
  session.model->startScan(session.request());
  EXPECT_EQ(refusal(snapshot), OutcomeRefusal::busy);
  session.waitFor(Phase::ready);
  EXPECT_EQ(refusal(snapshot), OutcomeRefusal::outdated);

  // A move changes nothing about what the user was asked: only what is gone doesn't go again.
  const auto asked = session.selection();
  session.startMove();
  session.waitFor(Phase::finished);
  EXPECT_EQ(refusal(asked), OutcomeRefusal::nothingLeft);
}

TEST(CleanerViewModel, KeepsWhatEarlierMovesLeftToPutBack) {
  TestSession<> session;
  const Path render = session.write("Projects/render/1");
  const Path cache = session.write("Library/Caches/cache/1");
  auto request = session.request();
  request.customFolders = {CustomScanFolder::of(session.home / "Projects").value()};
  session.scan(request);
  const auto renderID = session.id("render"), cacheID = session.id("cache");
  session.select({"render"});
  session.startMove();
  session.waitFor(Phase::finished);

  // The next scan doesn't know the folder any more, but what came from it may still go back there.
  session.scan();
  session.select({"cache"});
  session.startMove();
  session.waitFor(Phase::finished);
  EXPECT_THAT(itemsInTrash(*session.model), SizeIs(2));
  session.model->resetKeepingLastResults();
  session.startRestore({renderID, cacheID});
  session.waitFor(Phase::finished);
  EXPECT_EQ(session.outcome().kind, OutcomeKind::done);
  EXPECT_TRUE(itemExists(render));
  EXPECT_TRUE(itemExists(cache));
}

TEST(CleanerViewModel, TakesBackOnlyWhatItsOwnUndoSaidOfTheTrash) {
  TestSession<> session;
  for (const char* file : {"a/1", "b/1"}) session.write("Library/Caches/" + std::string(file));
  session.scan();
  const auto both = session.ids({"a", "b"});
  session.startMove();
  session.waitFor(Phase::finished);
  const auto lose = [&](const char* name) {
    const auto before = itemsInTrash(*session.model).size();
    std::filesystem::remove_all((Trash::ofHome().folder() / name).bytes());
    session.model->lookAtTrash();
    session.waitUntil([&] { return itemsInTrash(*session.model).size() < before; });
  };
  LatestOutcome& latest = *session.shared.latestOutcome;
  latest.begin(FileWork::restore);
  latest.end(RestoreOutcome{{.kind = OutcomeKind::partial, .leftCount = 1}});
  lose("a");
  EXPECT_TRUE(std::holds_alternative<RestoreOutcome>(*latest.outcome))
      << "it was about another page's things";

  session.home.write(".local/share/Trash/files/b/new");
  session.startRestore(both);
  session.waitFor(Phase::finished);
  EXPECT_EQ(std::get<RestoreOutcome>(*latest.outcome).leftCount, 1);
  lose("b");
  EXPECT_TRUE(std::holds_alternative<std::monostate>(*latest.outcome));
}

TEST(CleanerViewModel, SaysNoLongerWhatWasInTheWay) {
  TestSession<> session;
  for (const char* file : {"a/1", "b/1"}) session.write("Library/Caches/" + std::string(file));
  session.scan();
  const auto earlier = session.ids({"a"});
  for (const char* name : {"a", "b"}) {
    session.select({name});
    session.startMove();
    session.waitFor(Phase::finished);
  }
  const Path taken = session.home.write("Library/Caches/a");
  session.startRestore(earlier);
  session.waitFor(Phase::finished);
  const auto& outcome = session.shared.latestOutcome->outcome;
  EXPECT_TRUE(std::holds_alternative<RestoreOutcome>(*outcome));
  std::filesystem::remove(taken.bytes());
  session.model->lookAtTrash();
  session.waitUntil([&] { return std::holds_alternative<std::monostate>(*outcome); });
}

TEST(CleanerViewModel, KeepsWhatCouldNotBePutBack) {
  TestSession<> session;
  session.write("Library/Caches/a/1");
  session.write("Library/Caches/b/1");
  session.scan();
  const auto both = session.ids({"a", "b"});
  const auto blocked = session.id("a");
  session.startMove();
  session.waitFor(Phase::finished);
  session.home.write("Library/Caches/a/new");
  session.startRestore(both);
  session.waitFor(Phase::finished);
  EXPECT_EQ(session.outcome().kind, OutcomeKind::done) << "its program has made it anew";
  EXPECT_EQ(std::get<RestoreOutcome>(*session.shared.latestOutcome->outcome).remadeCount, 1);
  EXPECT_THAT(session.names(), ElementsAre("b"));
  ASSERT_THAT(itemsInTrash(*session.model), SizeIs(1));
  EXPECT_EQ(itemsInTrash(*session.model)[0].candidate.id, blocked);

  std::filesystem::remove_all((session.home / "Library/Caches/a").bytes());
  session.startRestore({blocked});
  session.waitFor(Phase::finished);
  EXPECT_THAT(itemsInTrash(*session.model), IsEmpty());
  EXPECT_THAT(session.names(), ElementsAre("a", "b"));
}

TEST(CleanerViewModel, RecordsAMoveWhoseResultNobodyWants) {
  TestSession<> session;
  session.write("Library/Caches/a/1");
  session.scan();
  session.startMove();
  session.model->reset();
  session.waitUntil([&] { return !session.history->entries->empty(); });
  MainQueue::run();
  EXPECT_EQ(*session.model->phase, Phase::idle);
  EXPECT_THAT(itemsInTrash(*session.model), IsEmpty());
}

TEST(CleanerViewModel, LooksAgainByItselfAtWhatHasChangedOrGone) {
  TestSession<> session;
  const Path changed = session.write("Library/Caches/changed/1");
  const Path gone = session.write("Library/Caches/gone/1");
  const Path cache = session.write("Library/Caches/fine/1");
  session.scan();
  const std::int64_t before = session.model->candidate(session.id("changed"))->sizeBytes;
  const auto chosen = session.selection();
  std::filesystem::remove_all(gone.parent().bytes());
  session.home.write("Library/Caches/changed/2", std::string(100'000, 'x'));
  setModified(changed.parent(), Date::now() - 30 * 86'400.0);

  session.model->clean(CleaningMode::moveToTrash, chosen);
  session.waitFor(Phase::finished);
  EXPECT_FALSE(itemExists(cache));
  EXPECT_EQ(session.outcome().kind, OutcomeKind::partial);
  EXPECT_EQ(session.outcome().requestedCount, 2) << "what had gone isn't a failure";
  EXPECT_EQ(session.outcome().firstLeft[0].reason.cause, ItemCause::changed);
  EXPECT_THAT(session.names(), ElementsAre("changed"));
  EXPECT_GT(session.model->candidate(session.id("changed"))->sizeBytes, before);

  // Without another check.
  session.select({"changed"});
  session.startMove();
  session.waitFor(Phase::finished);
  EXPECT_EQ(session.outcome().kind, OutcomeKind::done);
  EXPECT_FALSE(itemExists(changed));
}

TEST(CleanerViewModel, ChoosesNothingUntilPeopleKnowThatWhatTheyHadHiddenMayBeBack) {
  TestSession<> session;
  session.write("Library/Caches/a/1");
  session.settings.set(CleanupIgnoreStore::defaultStorageKey, Data{"["});
  const auto store = std::make_shared<CleanupIgnoreStore>(session.settings);
  const auto model = std::make_shared<CleanerViewModel>(TidewellRuntimeDependencies::live(), session.shared,
                                                        store, MacAutoCleanRunGuard([](bool) {}));
  const auto scan = [&] {
    model->startScan(session.request());
    session.waitUntil([&] { return *model->phase == Phase::ready; });
  };
  scan();
  scan();
  EXPECT_THAT(*model->selectedIDs, IsEmpty());
  EXPECT_TRUE(model->errorMessage->has_value()) << "nobody has seen it yet";
  model->noteErrorWasSeen();
  scan();
  EXPECT_THAT(*model->selectedIDs, SizeIs(1));
  EXPECT_EQ(*model->errorMessage, std::nullopt);
}

TEST(CleanerViewModel, SaysThatAMoveCouldNotBeRecorded) {
  TestSession<> session;
  const Path cache = session.write("Library/Caches/a/1");
  session.scan();
  std::filesystem::remove_all((session.home / "records").bytes());
  session.home.write("records", "where a folder should be");
  session.startMove();
  session.waitFor(Phase::finished);
  EXPECT_TRUE(session.outcome().auditWriteFailed);
  EXPECT_THAT(*session.history->entries, IsEmpty());
  EXPECT_FALSE(itemExists(cache));
  EXPECT_THAT(itemsInTrash(*session.model), SizeIs(1));
}

TEST(CleanerViewModel, MissesNoRecordWhereNothingWasDone) {
  TestSession<> session;
  const Path cache = session.write("Library/Caches/a/1");
  session.scan();
  std::filesystem::remove_all((session.home / "records").bytes());
  session.home.write("records", "where a folder should be");
  session.home.write("Library/Caches/a/2", "written since the check");
  session.startMove();
  session.waitFor(Phase::finished);
  EXPECT_FALSE(session.outcome().auditWriteFailed);
  EXPECT_TRUE(itemExists(cache));
}

TEST(CleanerViewModel, LetsThoseWhoWatchSeeEvenTheQuickestMoveBegin) {
  TestSession<> session;
  session.write("Library/Caches/a/1");
  session.scan();
  std::vector<Phase> phases;
  const auto observation = session.model->phase.observe([&](Phase, Phase now) { phases.push_back(now); });
  session.startMove();
  session.waitUntil([&] { return phases.size() == 2; });
  EXPECT_THAT(phases, ElementsAre(Phase::cleaning, Phase::finished));
}

TEST(CleanerViewModel, StopsItsMoveWhenTheProgramEnds) {
  TestSession<> session;
  const Path cache = session.write("Library/Caches/a/1");
  session.scan();
  session.model->runGuard.requestStop();
  session.startMove();
  session.waitFor(Phase::ready);
  EXPECT_TRUE(itemExists(cache));
  EXPECT_EQ(session.outcome().kind, OutcomeKind::cancelled);
}

TEST(CleanerViewModel, SaysAtOnceThatAMoveStops) {
  const auto gate = std::make_shared<Gate>();
  auto runtime = TidewellRuntimeDependencies::live();
  runtime.cleanup = [gate](const auto&, const auto&, CleaningMode, const auto&) {
    gate->wait();
    return CleanResult();
  };
  TestSession<> session(runtime);
  session.write("Library/Caches/editor/one");
  session.scan();
  const auto note = [&] { return session.model->runNote({AppLanguage::english}); };
  session.startMove();
  session.waitUntil([&] { return gate->isReached.load(); });
  EXPECT_EQ(note(), std::nullopt);
  session.model->cancel();
  EXPECT_EQ(note(), "Stopping…");
  gate->open();
  session.waitUntil([&] { return !session.model->isMoving(); });
  EXPECT_EQ(note(), std::nullopt);
}
