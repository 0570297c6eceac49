#pragma once

#include <gmock/gmock.h>
#include <ranges>

#include "TidewellUI/Session/CleanerViewModel.h"
#include "testsupport/TestClock.h"
#include "testsupport/TestHome.h"

/// What came of the latest move or restore; fails the test when there is nothing.
inline CleanupOutcome outcomeOf(const LatestOutcome& latest) {
  if (const auto* move = std::get_if<MoveOutcome>(&*latest.outcome)) return *move;
  if (const auto* restore = std::get_if<RestoreOutcome>(&*latest.outcome)) return *restore;
  ADD_FAILURE() << "nothing came of it";
  return {};
}

/// What it has moved to the Trash and not put back yet.
inline std::vector<CleanedItem> itemsInTrash(const ManualCleanupModel& model) {
  std::vector<CleanedItem> items;
  for (const MacTrashBatch::Shared& batch : (*model.moves)->batches)
    items.insert(items.end(), batch->items.begin(), batch->items.end());
  return items;
}

/// A session that works on a home folder of its own, with real files.
template <class Home = TestHome>
class TestSession {
 public:
  explicit TestSession(TidewellRuntimeDependencies runtime = TidewellRuntimeDependencies::live())
      : model(std::make_shared<CleanerViewModel>(watched(std::move(runtime)), shared, ignoreStore,
                                                 MacAutoCleanRunGuard([](bool) {}))) {
    waitUntil([&] { return *history->isLoaded; });
  }
  ~TestSession() {
    // Work that nobody waits for any more goes on in the home for a moment.
    model.reset();
    EXPECT_TRUE(MainQueue::runUntil([&] { return isIdle_.load(); }));
  }

  static void waitUntil(const std::function<bool()>& done) { ASSERT_TRUE(MainQueue::runUntil(done)); }
  void waitFor(CleanerViewModel::Phase phase) const {
    waitUntil([&] { return *model->phase == phase; });
  }

  CleanerViewModel::ScanRequest request() const { return {.homeDirectory = home.path()}; }
  void scan() const { scan(request()); }
  void scan(CleanerViewModel::ScanRequest request) const {
    model->startScan(std::move(request));
    waitFor(CleanerViewModel::Phase::ready);
  }
  /// Writes a file that was last changed long ago.
  Path write(std::string_view name) const {
    const Path file = home.write(name);
    setModified(home.path(), Date::now() - 40 * 86'400.0);
    return file;
  }

  const ScanReport& report() const { return **model->report; }
  /// The names of what the report offers.
  std::set<std::string> names() const {
    std::set<std::string> names;
    for (const CleanupCandidate& candidate : report().candidates) names.insert(candidate.displayName);
    return names;
  }
  std::string id(std::string_view name) const {
    for (const CleanupCandidate& candidate : report().candidates)
      if (candidate.displayName == name) return candidate.id;
    ADD_FAILURE() << name << " isn't in the report";
    return {};
  }
  std::set<std::string> ids(std::initializer_list<std::string_view> names) const {
    std::set<std::string> ids;
    for (const std::string_view name : names) ids.insert(id(name));
    return ids;
  }

  void select(std::initializer_list<std::string_view> names) const {
    const auto wanted = ids(names);
    for (const CleanupCandidate& candidate : report().candidates)
      model->setSelected(candidate.id, wanted.contains(candidate.id));
  }
  SelectionSnapshot selection() const {
    std::vector<const CleanupCandidate*> all;
    for (const CleanupCandidate& candidate : report().candidates) all.push_back(&candidate);
    return model->selectionSnapshot(all);
  }
  void startMove() const {
    waitUntil([&] { return !shared.ongoingWork->isGoingOn(FileWork::restore); });
    model->clean(CleaningMode::moveToTrash, selection());
  }
  /// Of what lies in the Trash, the latest first.
  void startRestore(const std::set<std::string>& ids) const {
    std::vector<CleanedItem> items;
    for (const CleanedItem& item : itemsInTrash(*model) | std::views::reverse)
      if (ids.contains(item.candidate.id)) items.push_back(item);
    model->restore(MacTrashBatch::itemsOf(MacTrashBatch::of(items)));
  }

  /// Of the last move or restore.
  CleanupOutcome outcome() const { return outcomeOf(*shared.latestOutcome); }

  Home home;
  Settings settings{home / "settings.json"};
  const CleanupAuditStore auditStore{home / "records/history.json"};
  const std::shared_ptr<CleanupIgnoreStore> ignoreStore = std::make_shared<CleanupIgnoreStore>(settings);
  const ManualTrashLedgerStore ledgerStore{home / "ledger"};
  const std::shared_ptr<CleanupHistory> history =
      std::make_shared<CleanupHistory>(auditStore, ManualTrashLedgerRecorder(ledgerStore));
  const ManualCleanupModel::Shared shared = {
      history, std::make_shared<OngoingFileWork>(),
      std::make_shared<LatestOutcome>(std::make_shared<MacDashboardCoordinator>(settings))};
  std::shared_ptr<CleanerViewModel> model;

 private:
  /// The same functions, which say when nobody holds them any more.
  TidewellRuntimeDependencies watched(TidewellRuntimeDependencies runtime) {
    const std::shared_ptr<void> use(nullptr, [this](void*) { isIdle_ = true; });
    runtime.scan = [use, scan = std::move(runtime.scan)](const auto& locations, const auto& onProgress) {
      return scan(locations, onProgress);
    };
    return runtime;
  }

  std::atomic<bool> isIdle_ = false;
};
