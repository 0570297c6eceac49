#pragma once

#include <set>

#include "CleanerCore/Model/CleanupOutcome.h"
#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "TidewellUI/Session/MacTrashPurgeOutcome.h"
#include "TidewellUI/Wording/FileWork.h"

/// What came of the latest work that people began on their files, whichever model did it, and where they read
/// it.
///
/// Whatever they begin next clears it. What begins by itself, as the daily cleanup does, neither clears nor
/// fills it: people would lose what they haven't read. An undo that begins while another goes on joins it,
/// and their sum is told when the last of them has ended.
class LatestOutcome : public Observable {
 public:
  explicit LatestOutcome(std::shared_ptr<const MacDashboardCoordinator> coordinator)
      : coordinator_(std::move(coordinator)) {}

  using Outcome =
      std::variant<std::monostate, MoveOutcome, RestoreOutcome, MacTrashPurgeOutcome, MacTrashPurgeRefusal>;
  Published<Outcome> outcome{this};

  /// The Clean page itself, or what covers it.
  using Page = std::optional<MacCheckDetailRoute>;
  /// What this page tells: that of the buttons that were pressed there. The Trash page tells of every undo
  /// and every deletion.
  const Outcome& on(const Page& page) const;
  /// People are taken there.
  void showOn(const Page& page) { pages_.edit().insert(page); }

  // For whoever does the work, on the main thread

  /// Somebody has pressed a button for it on the page that is open.
  void begin(FileWork work);
  void end(Outcome came);
  /// What is told isn't so any more.
  void clear();

 private:
  const std::shared_ptr<const MacDashboardCoordinator> coordinator_;
  Published<std::set<Page>> pages_{this};
  int undoCount_ = 0;                     ///< Of those that go on.
  std::optional<RestoreOutcome> undone_;  ///< By those of them that have ended.
};
