/*
 * Builds ten samples of the Trash page, from empty and measuring to deleting, deleted and
 * unreadable. Most states are copies of an earlier one with a few fields changed, so the order in
 * which they are made matters. A small page around the screen keeps the selection, so rows can be
 * selected and deselected in a sample, while the other actions do nothing.
 */
#include "samples/Trash/TrashSamples.h"

#include "TidewellUI/Session/Choosing.h"
#include "TidewellUI/Trash/MacTrashScreen.h"
#include "TidewellUI/Wording/OutcomeTexts.h"
#include "views/Views.h"

namespace {

// In 64 bits, so that products such as 7310 * megabyte don't overflow.
constexpr std::int64_t megabyte = 1'000'000;

// The name serves as the id, as the last part of both paths and in the place shown. Names must
// therefore differ within a list, or selecting one row would select its namesake.
MacTrashListRow row(const std::string& name, std::int64_t bytes, CleanupCategory category = {},
                    TrashedState state = {}) {
  return {.id = name,
          .item = {.candidate = CleanupCandidate::make(
                       {.url = Path("/home/anna/.cache") / name, .category = category}),
                   .destinationURL = Path("/home/anna/.local/share/Trash/files") / name},
          .state = state,
          .bytes = bytes,
          .place = "~/.cache/" + name};
}

TrashItem item(std::int64_t bytes) {
  return {.sizeBytes = bytes};
}

/// The page as it is after a cleanup.
MacTrashScreenState filled() {
  // The restorable count is written by hand: seven rows, less the three that have a state of their
  // own, leaves 4. Adjust it when rows are added or their states change. The list is const and
  // shared by the copies of this state, so a state with other rows needs a new list.
  return {
      .movedByYou = {.kind = MacTrashSizeState::measured, .itemCount = 7, .bytes = 2871 * megabyte},
      .wholeTrash = {.kind = MacTrashSizeState::measured, .itemCount = 41, .bytes = 7310 * megabyte},
      .list = std::make_shared<const MacTrashListProjection>(MacTrashListProjection{
          .thisRunRows = {row("thumbnails", 412 * megabyte), row("pip", 1280 * megabyte),
                          row("00008110-000A45D20C31801E", 640 * megabyte, CleanupCategory::deviceBackups),
                          row("a folder with quite a long name that nobody would type by hand",
                              96 * megabyte),
                          row("mozilla", 96 * megabyte, {}, TrashedState::changed),
                          row("fontconfig", 2 * megabyte, {}, TrashedState::blocked),
                          row("mipmaps", 31 * megabyte, {}, TrashedState::folderMissing)},
          .restorableCount = 4,
          .earlier = MacTrashEarlierSummary{2, 412 * megabyte, true},
          .earlierNotes = {{TrashedState::partlyDeleted, "", 1}}}),
      .canDeleteMovedByYou = true,
      .canEmptyTrash = true};
}

RestoreOutcome partialUndo() {
  const LeftItem models = {"hub", {.cause = ItemCause::nameTaken}, Path("/home/anna/.cache/huggingface/hub")};
  // The counts belong together: 4 requested, of which 3 are done and 1 is left. The item that is
  // left is the one described above, whose name was taken.
  return {{.kind = OutcomeKind::partial,
           .requestedCount = 4,
           .doneCount = 3,
           .leftCount = 1,
           .leftBytes = 412 * megabyte,
           .failedCount = 1,
           .firstLeft = {models}},
          2};
}

/// With `restored`, some items have been put back and some couldn't be.
Sample sample(const std::string& name, const MacTrashScreenState& shown, bool restored = false) {
  return {name, [shown, restored](AppLanguage language) {
            MacTrashScreenState state = shown;
            // Made here and not in the given state, because the lines depend on the language.
            if (restored) state.statusLines = restoreResultLines(partialUndo(), TidewellCopy{language});
            struct Selection {
              // Matches the id of a row in filled(), so that page opens with one row selected.
              std::set<std::string> ids = {"pip"};
            };
            struct Page {
              MacTrashScreenState state;
              AppLanguage language;

              View body(ViewContext& context) const {
                const auto selection = context.state<Selection>();
                const auto toggle = [=](const std::vector<std::string>& ids) {
                  // Works on a copy and stores it with set, so the state is changed through the
                  // context and not behind its back.
                  std::set<std::string> selected = selection->ids;
                  toggleAll(selected, ids);
                  selection.set(&Selection::ids, std::move(selected));
                };
                const auto nothing = [] {};
                MacTrashScreenState shown = state;
                // The selection is passed on only if something can be restored. The list is read
                // for each state, so a state must have one, be it its own or the default.
                if (shown.list->restorableCount > 0)
                  shown.selectedRowIDs = std::make_shared<const std::set<std::string>>(selection->ids);
                return MacTrashScreen{
                    .state = shown,
                    .actions = {toggle, nothing, nothing, nothing, nothing, nothing, [](const Path&) {}},
                    .copy = {language}};
              }
            };
            return Page{state, language} | frame({.maxWidth = 640});
          }};
}

}  // namespace

std::vector<Sample> trashSamples() {
  // Measured, with counts and sizes left at their defaults, which is different from still
  // measuring or unreadable.
  const MacTrashScreenState empty = {.movedByYou = {.kind = MacTrashSizeState::measured},
                                     .wholeTrash = {.kind = MacTrashSizeState::measured}};
  MacTrashScreenState measuring = {.movedByYou = {.kind = MacTrashSizeState::measuring},
                                   .wholeTrash = {.kind = MacTrashSizeState::measuring}};
  MacTrashScreenState away = empty;
  MacTrashListRow film = row("Wedding.mov", 620 * megabyte, {}, TrashedState::outOfReach);
  // The disk is set on the row after it is made, since row() has no parameter for it.
  film.disk = "Films";
  away.list = std::make_shared<const MacTrashListProjection>(MacTrashListProjection{.thisRunRows = {film}});
  MacTrashScreenState deleting = filled();
  deleting.purge = MacTrashPurgeProgress{
      .scope = TrashPurgeScope::itemsMovedFromApp, .done = 3, .total = 6, .fileCount = 5'120};
  // Restoring and deleting are both held up by the same work, so they get the same text.
  deleting.purgeObstacle = deleting.undoObstacle = "Deleting from the Trash…";
  deleting.isListAtWork = true;
  // Copied once the progress is set, because the next line changes the scope inside it and needs
  // it to be there.
  MacTrashScreenState emptying = deleting;
  emptying.purge->scope = TrashPurgeScope::wholeTrash;
  MacTrashScreenState deleted = empty;
  // Three items were requested: two were deleted, together 500 MB, and the third was interrupted
  // when the work was stopped. The scope and the disk space are filled in afterwards, on the
  // outcome that now exists.
  deleted.purged = MacTrashPurgeOutcome::of(
      {.requested = {item(300 * megabyte), item(200 * megabyte), item(0)},
       .purged = {item(300 * megabyte), item(200 * megabyte)},
       .failed = {{.item = item(0), .interruption = TrashRemovalInterruption::stopped}},
       .wasStopped = true});
  deleted.purged->scope = TrashPurgeScope::wholeTrash;
  deleted.purged->freeBytesBefore = 40'000 * megabyte;
  // Free space grows by 480 MB although 500 MB were deleted, so the two figures can be told apart
  // on the page.
  deleted.purged->diskAfter.freeBytes = 40'480 * megabyte;
  // Shown with restored set to true, so the result of an undo and the text about the running
  // cleanup appear in one sample.
  MacTrashScreenState refused = filled();
  refused.undoObstacle = refused.purgeObstacle = "Automatic cleanup is running…";
  const MacTrashScreenState unreadable = {.movedByYou = {.kind = MacTrashSizeState::unreadable},
                                          .wholeTrash = {.kind = MacTrashSizeState::unreadable}};
  // Differs from the unreadable state only in the flag of the whole Trash; what was moved from the
  // app stays as it was.
  MacTrashScreenState administrators = unreadable;
  administrators.wholeTrash.isAdministrators = true;
  return {sample("Trash", filled()),
          sample("Trash empty", empty),
          sample("Trash of a missing disk", away),
          sample("Trash measuring", measuring),
          sample("Trash deleting", deleting),
          sample("Trash emptying", emptying),
          sample("Trash deleted", deleted),
          sample("Trash busy", refused, true),
          sample("Trash unreadable", unreadable),
          sample("Trash of the administrator", administrators)};
}
