#pragma once

#include "TidewellUI/Trash/MacTrashModel.h"
#include "views/View.h"

/// What the Trash page shows.
struct MacTrashScreenState {
  MacTrashSizeState movedByYou = {};
  MacTrashSizeState wholeTrash = {};
  std::optional<MacTrashPurgeProgress> purge = {};
  std::optional<MacTrashPurgeOutcome> purged = {};  ///< What came of the latest work, if it was that.
  std::shared_ptr<const MacTrashListProjection> list = std::make_shared<const MacTrashListProjection>();
  std::shared_ptr<const std::set<std::string>> selectedRowIDs =
      std::make_shared<const std::set<std::string>>();  ///< Always of rows in the list.
  bool canDeleteMovedByYou = false;
  bool canEmptyTrash = false;
  // What goes on while nothing can be put back or deleted
  std::optional<std::string> undoObstacle = {}, purgeObstacle = {};
  bool isListAtWork = false;                  ///< Its things are being put back or deleted.
  bool hasAutoCleanTrashItems = false;        ///< Things that the daily cleanup put there.
  std::vector<std::string> statusLines = {};  ///< What came of the last work, and what is wrong.

  bool operator==(const MacTrashScreenState&) const = default;
};

struct MacTrashScreenActions {
  /// Selects these rows, or none of them when all are selected.
  std::function<void(const std::vector<std::string>& ids)> onToggle;
  std::function<void()> onRestore;  ///< The selected rows.
  std::function<void()> onDeleteMovedByYou;
  std::function<void()> onOpenTrash;  ///< In the file manager, where people see all that is in it.
  std::function<void()> onEmptyTrash;
  std::function<void()> onStop;
  std::function<void(const Path&)> onReveal;
  /// Only where the desktop has that page, and it would help.
  std::function<void()> onOpenFullDiskAccessSettings = {};
};

/// What lies in the Trash: first what the user moved there from here, which can come back, then all of it.
struct MacTrashScreen {
  MacTrashScreenState state;
  MacTrashScreenActions actions;
  TidewellCopy copy;

  View body(ViewContext& context) const;

 private:
  bool isPurging(TrashPurgeScope scope) const { return state.purge && state.purge->scope == scope; }

  View movedByYouSection(ViewContext& context) const;
  View wholeTrashSection(ViewContext& context) const;
  /// Of what can be deleted. "0 items" would seem to be about the list below, so it's nothing then.
  MacTrashSizeState movedByYouSize() const;
  View movedByYouButtons(ViewContext& context) const;
  View stopButton() const;
  View rows(ViewContext& context) const;
  View listHead() const;
  View progress(TrashPurgeScope scope, ViewContext& context) const;
  View size(const MacTrashSizeState& measured, TrashPurgeScope scope, ViewContext& context) const;
  std::vector<std::string> movedByYouNotes() const;
  std::string wholeTrashNote() const;
  View resultLines(TrashPurgeScope scope, ViewContext& context) const;
};
