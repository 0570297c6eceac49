/*
 * Builds an insights view model on a home folder and takes it through a whole run: scan, select by
 * file name, move to the Trash, read the outcome. The constructor returns once the cleanup history
 * is loaded; scan() and move() start the work and run the main queue until the model reaches the
 * phase they wait for. Stores, settings and shared models are members, so a test can also look at
 * what a move left in them.
 */
#pragma once

#include <gmock/gmock.h>

#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "testsupport/TestHome.h"

/// Insights into a home folder of their own, with real files that are small for what they are.
class TestInsights {
 public:
  using Phase = MacInsightsViewModel::Phase;

  explicit TestInsights(TidewellRuntimeDependencies runtime = TidewellRuntimeDependencies::live())
      : model(std::make_shared<MacInsightsViewModel>(
            std::move(runtime), shared, MacAutoCleanRunGuard([](bool) {}), settings,
            InsightScan::Limits{.minimumLargeFileBytes = 1000, .minimumDuplicateFileBytes = 100})) {
    waitUntil([&] { return *history->isLoaded; });
  }

  /// Writes a file that was last changed long ago.
  Path write(std::string_view name, const std::string& content) const {
    const Path file = home.write(name, content);
    // The time is set after writing, because writing would renew it. 86,400 seconds are a day, so
    // the file looks 40 days old.
    setModified(file, Date::now() - 40 * 86'400.0);
    return file;
  }

  // ASSERT_TRUE leaves only this function: if the wait fails, the failure is noted and the caller
  // goes on.
  static void waitUntil(const std::function<bool()>& done) { ASSERT_TRUE(MainQueue::runUntil(done)); }
  void waitFor(Phase phase) const {
    waitUntil([&] { return *model->phase == phase; });
  }
  void scan() const {
    model->startScan(std::nullopt);
    waitFor(Phase::ready);
  }

  // Needs a review in the model, so scan() has to come first.
  const InsightReview& review() const { return **model->review; }
  std::vector<std::string> names(MacInsightFileSection section) const {
    std::vector<std::string> names;
    for (const FileInsight* file : review().files(section)) names.push_back(file->displayName);
    return names;
  }
  std::string id(MacInsightFileSection section, std::string_view name) const {
    for (const FileInsight* file : review().files(section))
      if (file->displayName == name) return file->id;
    // The empty id lets the test run on after the failure is noted.
    ADD_FAILURE() << name << " isn't on the page";
    return {};
  }
  void select(MacInsightFileSection section, std::string_view name) const {
    model->toggleSelection({id(section, name)});
  }
  // Returns without waiting, for tests that look at the model during a move; move() adds the wait.
  void startMove(MacInsightFileSection section) const { model->moveSelectedToTrash(section); }
  void move(MacInsightFileSection section) const {
    startMove(section);
    waitFor(Phase::finished);
  }

  /// What the last move took there and is still there.
  const std::vector<CleanedItem>& itemsInTrash() const { return (*model->moves)->latest()->items; }
  /// Of the last move.
  MoveOutcome outcome() const { return std::get<MoveOutcome>(*shared.latestOutcome->outcome); }

  // Stands before the members that take their paths from it. Members are destroyed in reverse
  // order, so it also outlives them.
  TestHome home;
  Settings settings{home / "settings.json"};
  const CleanupAuditStore auditStore{home / "records/history.json"};
  const ManualTrashLedgerStore ledgerStore{home / "ledger"};
  const std::shared_ptr<CleanupHistory> history =
      std::make_shared<CleanupHistory>(auditStore, ManualTrashLedgerRecorder(ledgerStore));
  const ManualCleanupModel::Shared shared = {
      history, std::make_shared<OngoingFileWork>(),
      std::make_shared<LatestOutcome>(std::make_shared<MacDashboardCoordinator>(settings))};
  // Stays last: its initializer uses shared and settings, and members are built in the order in
  // which they are declared.
  std::shared_ptr<MacInsightsViewModel> model;
};
