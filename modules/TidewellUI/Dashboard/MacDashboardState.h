#pragma once

#include "TidewellUI/Insights/InsightReview.h"
#include "TidewellUI/Records/MacRecordsScreenText.h"
#include "TidewellUI/Session/DiskCapacitySnapshot.h"
#include "TidewellUI/Session/FinderRevealNotice.h"
#include "TidewellUI/Session/MacFullDiskAccessProbe.h"
#include "TidewellUI/Session/SelectionSnapshot.h"
#include "TidewellUI/Settings/MacSettingsCategory.h"
#include "TidewellUI/Trash/MacTrashFollowUp.h"
#include "TidewellUI/Wording/MacInsightFileSection.h"
#include "foundation/Observable.h"
#include "views/Binding.h"

/// What the dashboard remembers beside its models, for as long as its window lives, hidden or not.
///
/// The units of this folder change it; pages read it. What a page needs for itself alone is its own state.
class MacDashboardState : public Observable {
 public:
  /// Complete from the first picture on, with the free space that was read at launch.
  explicit MacDashboardState(DiskCapacitySnapshot disk) : diskSnapshot(this, std::move(disk)) {}

  // The check
  Published<DiskCapacitySnapshot> diskSnapshot;
  Published<MacFullDiskAccessStatus> fullDiskAccessStatus{this, MacFullDiskAccessStatus::probePassed};

  // A move that waits for the user's answer
  Published<std::optional<SelectionSnapshot>> pendingCleanSelection{this};
  Published<std::string> pendingCleanMessage{this};
  Published<std::optional<MacInsightFileSection>> pendingInsightSection{this};
  Published<InsightChoice> pendingInsightChoice{this};  ///< As it was when they were asked.
  Published<std::optional<MacInsightFileSection>> insightMoveSection{this};  ///< Of the last one that began.

  // What became of the last one
  Published<std::optional<MacTrashFollowUp>> trashFollowUp{this};
  /// Where the things of an undo came back to, for the moment in which the result points there.
  Published<std::set<MacCheckBundle>> returnedBundles{this};

  Published<std::optional<FinderRevealAlert>> finderRevealAlert{this};
  Published<std::optional<FinderRevealNotice>> finderRevealNotice{this};

  // Where the user was on pages that come and go
  Published<std::set<std::string>> trashSelectedRowIDs{this};
  Published<std::optional<MacRecordsScreenText::CalendarSelection>> recordsCalendarSelection{this};
  Published<std::set<Uuid>> expandedAuditEntryIDs{this};
  Published<bool> isShowingRecordsExportSheet{this, false};
  Published<std::optional<MacSettingsCategory>> settingsCategorySelection{this};

  /// What came up on a page stays there: it isn't shown on the next one, nor when people come back.
  void leavePage() {
    finderRevealNotice = std::nullopt;
    isShowingRecordsExportSheet = false;
  }
  /// Nothing while the disk didn't say how large it is.
  std::optional<DiskCapacitySnapshot> knownDiskSnapshot() const {
    return diskSnapshot->totalBytes > 0 ? std::optional(*diskSnapshot) : std::nullopt;
  }
};

/// Something that the window remembers, as a page shows and changes it.
template <class Value>
Binding<Value> stateBinding(const std::shared_ptr<MacDashboardState>& state,
                            Published<Value> MacDashboardState::* value) {
  return {[=] { return *((*state).*value); }, [=](Value changed) { (*state).*value = std::move(changed); }};
}
