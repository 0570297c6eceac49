#include "TidewellUI/Trash/MacTrashScreen.h"

#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellCheckboxMark.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellGroupedList.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MessageLines.h"
#include "TidewellUI/Page/OffBecause.h"
#include "TidewellUI/Page/PageHead.h"
#include "TidewellUI/Page/RevealButton.h"
#include "TidewellUI/Page/SelectAllHead.h"
#include "TidewellUI/Trash/MacTrashResultLines.h"
#include "TidewellUI/Trash/MacTrashTexts.h"
#include "TidewellUI/Wording/MacCheckDetailPage.h"
#include "views/Views.h"

namespace {

View smallText(const std::string& words, ViewContext& context) {
  return text(words) | tidewellFont({12}) | foreground(TidewellDesign::palette(context).secondaryText)
         | idealHeight();
}

View action(const std::string& title, std::function<void()> press, bool isEnabled,
            TidewellButtonKind kind = TidewellButtonKind::bordered) {
  return button(title, std::move(press)) | buttonStyle(TidewellButtonStyle{kind}) | disabled(!isEnabled);
}

/// Two buttons, below each other where there is no room.
View buttonPair(const View& first, const View& second) {
  return firstThatFits(Axis::horizontal, hstack({.spacing = 8}, first | idealSize(), second | idealSize()),
                       vstack({.alignment = Alignment::leading, .spacing = 8}, first, second));
}

/// Title, size and buttons of a section; what doesn't fit goes below.
View sectionHead(const std::string& title, const View& size, const View& buttons, ViewContext& context) {
  const View heading = text(title) | tidewellFont({16, Weight::bold})
                       | foreground(TidewellDesign::palette(context).ink) | accessibility({.isHeader = true});
  return firstThatFits(
      Axis::horizontal,
      hstack({.spacing = 12}, heading | idealSize(), size | idealSize(), spacer(12), buttons | idealSize()),
      vstack(
          {.alignment = Alignment::leading},
          firstThatFits(Axis::horizontal, hstack({.spacing = 12}, heading | idealSize(), size | idealSize()),
                        vstack({.alignment = Alignment::leading}, heading | idealHeight(), size)),
          buttons));
}

View withSizeAtEnd(const View& name, const std::string& size, ViewContext& context) {
  return hstack({.spacing = 8}, name, spacer(8), text(size) | equalWidthDigits() | idealSize())
         | tidewellFont({14}) | foreground(TidewellDesign::palette(context).ink);
}

struct Row {
  MacTrashListRow row;
  bool isSelected;
  bool isEnabled;
  MacTrashScreenActions actions;
  TidewellCopy copy;

  View body(ViewContext& context) const {
    const std::string name = row.displayName(copy);
    const std::string note = trashedStateText(row.state, row.place, row.disk, copy);
    // The button reaches into the row's own, as far as the line around it in focus leaves room.
    const double margin = note.empty() ? 4 : 0;
    const View label =
        hstack({.spacing = 12}, TidewellCheckboxMark{.isOn = isSelected, .isEnabled = isEnabled},
               withSizeAtEnd(text(name) | lineLimit(1, Truncation::middle),
                             trashSizeText(row.bytes, row.isLowerBound, copy), context))
        | frame({.minHeight = 28}) | padding({.vertical = margin});
    const View line = hstack(
        {.spacing = 6},
        button(label, [toggle = actions.onToggle, id = row.id] { toggle({id}); })
            | buttonStyle(PlainButtonStyle()) | disabled(!isEnabled)
            | accessibility({.value = row.place,
                             .hint = note.empty() ? std::nullopt : std::optional(note),
                             .isSelected = isSelected})
            | tooltip(row.place),
        RevealButton{copy.revealTrashTitle(), name,
                     [reveal = actions.onReveal, item = *row.item.destinationURL] { reveal(item); }, 14});
    // Outside of the button, which is pale where the note says why it's off.
    const View explanation = when(!note.empty(), [&] {
      return smallText(note, context) | accessibilityHidden()
             | padding({.leading = scaledFontSize(20, context) + 12});
    });
    return vstack({.alignment = Alignment::leading, .spacing = 2}, line, explanation)
           | padding({.horizontal = 14, .vertical = 8 - margin}) | fillWidth(Alignment::leading);
  }
  bool showsSameAs(const Row& other) const {
    return isSelected == other.isSelected && isEnabled == other.isEnabled && row == other.row
           && copy.language == other.copy.language;
  }
};

}  // namespace

View MacTrashScreen::body(ViewContext& context) const {
  return vstack({.alignment = Alignment::leading, .spacing = 28},
                PageHead{.title = copy.checkTitle(MacCheckDetailPage::trash), .titleSize = 28},
                movedByYouSection(context), wholeTrashSection(context));
}

View MacTrashScreen::movedByYouSection(ViewContext& context) const {
  using enum TrashPurgeScope;
  return vstack(
      {.alignment = Alignment::leading},
      sectionHead(copy.text("직접 옮긴 것", "Moved by you"),
                  size(movedByYouSize(), itemsMovedFromApp, context), movedByYouButtons(context), context),
      progress(itemsMovedFromApp, context),
      // Beside the buttons, since that is where one looks after a press.
      MessageLines{state.statusLines}, resultLines(itemsMovedFromApp, context), listHead(), rows(context),
      forEach(movedByYouNotes(), [&](const std::string& note) { return smallText(note, context); }));
}

MacTrashSizeState MacTrashScreen::movedByYouSize() const {
  const bool hasList = !state.list->thisRunRows.empty() || state.list->earlier;
  const bool isNothing =
      state.movedByYou.kind == MacTrashSizeState::measured && state.movedByYou.itemCount == 0;
  return hasList && isNothing ? MacTrashSizeState() : state.movedByYou;
}

View MacTrashScreen::movedByYouButtons(ViewContext& context) const {
  struct Local {
    bool hadStop;
  };
  const auto local = context.state<Local>({state.purge.has_value()});
  const std::string deleteAll = copy.text("모두 지우기", "Delete All");
  std::string spoken = deleteAll;
  if (const auto measured = movedByYouSize(); measured.kind == MacTrashSizeState::measured) {
    spoken += ", " + copy.itemCountText(measured.itemCount);
    const std::string size = trashSizeText(measured.bytes, measured.isLowerBound, copy);
    if (!size.empty()) spoken += ", " + size;
  }
  const View undo = action(copy.text("되돌리기", "Undo"), actions.onRestore, !state.selectedRowIDs->empty())
                    | offBecause(state.undoObstacle)
                    // From "Stop", behind which stand buttons that delete.
                    | inheritsFocus(local->hadStop && !state.purge);
  return buttonPair(isPurging(TrashPurgeScope::itemsMovedFromApp) ? stopButton() : undo,
                    action(deleteAll, actions.onDeleteMovedByYou, state.canDeleteMovedByYou)
                        | offBecause(state.purgeObstacle) | accessibility({.label = spoken}))
         | onChange<bool>(state.purge.has_value(),
                          [=](bool, bool hasStop) { local.set(&Local::hadStop, hasStop); });
}

/// Beside the button that was pressed, which keeps the focus while it's off: a second press doesn't stop what
/// the first one began.
View MacTrashScreen::stopButton() const {
  return action(copy.text("멈추기", "Stop"), actions.onStop, true, TidewellButtonKind::quiet) | id("stop");
}

View MacTrashScreen::listHead() const {
  const std::int64_t restorable = state.list->restorableCount;
  if (restorable == 0) return {};
  const std::int64_t count = std::ssize(*state.selectedRowIDs);
  const auto toggleAll = [list = state.list, toggle = actions.onToggle] {
    std::vector<std::string> ids;
    for (const MacTrashListRow& row : list->thisRunRows)
      if (canBePutBack(row.state)) ids.push_back(row.id);
    toggle(ids);
  };
  // While things leave the Trash, the number holds for none of them.
  const std::string summary =
      state.isListAtWork ? ""
                         : copy.text("되돌릴 수 있는 것 {}개",
                                     {"{} item can be put back", "{} items can be put back"}, restorable);
  return SelectAllHead{.summary = summary,
                       .selection = count == 0            ? MacCheckRowSelection::none
                                    : count == restorable ? MacCheckRowSelection::all
                                                          : MacCheckRowSelection::some,
                       .onToggle = toggleAll,
                       .isEnabled = !state.isListAtWork};
}

View MacTrashScreen::rows(ViewContext& context) const {
  const MacTrashListProjection& list = *state.list;
  if (list.thisRunRows.empty() && !list.earlier) return {};
  const View earlier = when(list.earlier, [&](const MacTrashEarlierSummary& summary) {
    const std::string total = trashSizeText(summary.bytes, summary.isLowerBound, copy);
    // The size ends where those of the rows do, which have a button behind them.
    const View name = text(earlierMovedText(summary.count, copy));
    return firstThatFits(Axis::horizontal, withSizeAtEnd(name, total, context),
                         vstack({.alignment = Alignment::leading}, name, text(total) | equalWidthDigits())
                             | tidewellFont({14}) | foreground(TidewellDesign::palette(context).ink))
           | accessibility({.children = Accessibility::Children::combined})
           | padding({.leading = 14, .trailing = 48, .top = 10, .bottom = 10})
           | fillWidth(Alignment::leading);
  });
  const std::shared_ptr<const std::vector<MacTrashListRow>> rows(state.list, &list.thisRunRows);
  return TidewellGroupedList{
      .isLazy = true,
      .rows = group(forEachInView(rows, &MacTrashListRow::id,
                                  [selected = state.selectedRowIDs, isEnabled = !state.isListAtWork,
                                   actions = actions, copy = copy](const MacTrashListRow& row) {
                                    return Row{row, selected->contains(row.id),
                                               isEnabled && canBePutBack(row.state), actions, copy};
                                  }),
                    earlier)};
}

/// On a line of its own: it gets longer, and "Stop" has to stay where it is.
View MacTrashScreen::progress(TrashPurgeScope scope, ViewContext& context) const {
  return when(isPurging(scope), [&] {
    return text(purgeProgressText(*state.purge, copy)) | tidewellFont({14}) | equalWidthDigits()
           | foreground(TidewellDesign::palette(context).secondaryText) | idealHeight();
  });
}

View MacTrashScreen::size(const MacTrashSizeState& measured, TrashPurgeScope scope,
                          ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const auto word = [&](const std::string& words) {
    return text(words) | tidewellFont({14}) | equalWidthDigits() | foreground(palette.secondaryText);
  };
  if (isPurging(scope)) return {};
  switch (measured.kind) {
    case MacTrashSizeState::notMeasured:
      return {};
    case MacTrashSizeState::measuring:
      return word(copy.measuringText());
    case MacTrashSizeState::unreadable:
      return word(copy.couldNotReadText());
    case MacTrashSizeState::measured:
      break;
  }
  const std::string bytes = trashSizeText(measured.bytes, measured.isLowerBound, copy);
  return hstack({.spacing = 12},
                when(scope == TrashPurgeScope::itemsMovedFromApp,
                     [&] { return word(copy.itemCountText(measured.itemCount)); }),
                when(!bytes.empty(), [&] {
                  return text(bytes) | tidewellFont({14}) | equalWidthDigits() | foreground(palette.ink);
                }));
}

std::vector<std::string> MacTrashScreen::movedByYouNotes() const {
  std::vector<std::string> notes;
  for (const MacTrashEarlierNote& note : state.list->earlierNotes)
    notes.push_back(earlierMovedText(note.count, copy) + " – "
                    + trashedStateText(note.state, "", note.disk, copy));
  if (state.hasAutoCleanTrashItems) {
    notes.push_back(copy.text("자동 비우기가 옮긴 것은 여기 들지 않아요.",
                              "Items moved by automatic cleanup aren't included here."));
  } else if (state.list->earlier) {
    notes.push_back(copy.text(
        "Pebblo를 연 뒤에 옮긴 것만 되돌릴 수 있어요. 나머지는 파일 관리자의 휴지통에서 복구하세요.",
        "Pebblo can put back what was moved since it was opened. For the rest, use Restore in the Trash of "
        "the file manager."));
  }
  return notes;
}

View MacTrashScreen::wholeTrashSection(ViewContext& context) const {
  using enum TrashPurgeScope;
  const View buttons = buttonPair(
      isPurging(wholeTrash) ? stopButton() : action(openTrashTitle(copy), actions.onOpenTrash, true),
      action(copy.text("휴지통 비우기", "Empty Trash"), actions.onEmptyTrash, state.canEmptyTrash)
          | offBecause(state.purgeObstacle));
  const bool isUnreadable = state.wholeTrash.kind == MacTrashSizeState::unreadable;
  return vstack(
      {.alignment = Alignment::leading},
      sectionHead(copy.text("휴지통 전체", "Whole Trash"), size(state.wholeTrash, wholeTrash, context),
                  buttons, context),
      progress(wholeTrash, context), smallText(wholeTrashNote(), context),
      when(isUnreadable && actions.onOpenFullDiskAccessSettings,
           [&] { return action(openFullDiskAccessTitle(copy), actions.onOpenFullDiskAccessSettings, true); }),
      resultLines(wholeTrash, context));
}

std::string MacTrashScreen::wholeTrashNote() const {
  if (state.wholeTrash.kind != MacTrashSizeState::unreadable)
    return copy.text("홈 폴더가 있는 디스크의 휴지통이에요. 다른 디스크에는 따로 있어요.",
                     "This is the Trash of your home folder's disk. Other disks have their own.");
  if (state.wholeTrash.isAdministrators)
    return copy.skipReasonText(StorageScannerSkipReason::trashOfAdministrator);
  return actions.onOpenFullDiskAccessSettings ? lockedTrashText(copy) : unreadableTrashText(copy);
}

View MacTrashScreen::resultLines(TrashPurgeScope scope, ViewContext& context) const {
  if (!state.purged || state.purged->scope != scope) return {};
  const auto result = MacTrashResultLines::of(*state.purged, copy);
  if (result.lines().empty()) return {};
  return vstack({.alignment = Alignment::leading, .spacing = 4},
                forEach(result.lines(),
                        [&](const std::string& line) {
                          if (line != result.deleted) return smallText(line, context);
                          return text(line) | tidewellFont({14})
                                 | foreground(TidewellDesign::palette(context).ink) | idealHeight();
                        }))
         | accessibility({.children = Accessibility::Children::combined});
}
