/*
 * Shows the building blocks of the window's pages with made-up content: heads, cards, rows, things
 * around lists, a consent sheet and an empty state. Rows::body fetches one Local state and hands
 * it to the parts that react to presses; the other parts depend on the language alone. A press
 * writes to that state through a binding or a set, and the parts read their looks from it. Other
 * buttons have empty actions, so nothing outside the page is touched.
 */
#include "Pages.h"
#include "Section.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/BesideOrBelow.h"
#include "TidewellUI/Page/ConsentSheet.h"
#include "TidewellUI/Page/EmptyStateCard.h"
#include "TidewellUI/Page/ExpandableRow.h"
#include "TidewellUI/Page/FoldButton.h"
#include "TidewellUI/Page/MessageLines.h"
#include "TidewellUI/Page/MoveFooter.h"
#include "TidewellUI/Page/OpenableRow.h"
#include "TidewellUI/Page/PageHead.h"
#include "TidewellUI/Page/RevealButton.h"
#include "TidewellUI/Page/SelectAllHead.h"
#include "TidewellUI/Page/SizeText.h"
#include "TidewellUI/Page/TextBox.h"
#include "TidewellUI/Page/TimedText.h"
#include "TidewellUI/Wording/OutcomeTexts.h"
#include "views/Views.h"

namespace {

// The action is empty, as these buttons are only there to be looked at. Without a kind they are
// bordered, which leaves primary for the one that should stand out.
View plainButton(std::string title, TidewellButtonKind kind = TidewellButtonKind::bordered) {
  return button(std::move(title), [] {}) | buttonStyle(TidewellButtonStyle{kind});
}

/// What the pages of the window are made of.
struct Rows {
  // The only member, so the inner braces of Rows{{language}} in rowsPage make the copy from the
  // language.
  TidewellCopy copy;

  // What the page shows before anything is pressed. One expandable row starts open and the other
  // closed, so both looks are visible at once.
  struct Local {
    bool isFoldOpen = true;
    bool isRowOpen = true;
    bool isClosedRowOpen = false;
    // Starts between all and none, so the head shows its mixed state and the footer is enabled.
    MacCheckRowSelection selection = MacCheckRowSelection::some;
  };

  View body(ViewContext& context) const {
    // A handle to the state, not the values themselves: each part gets the same one, so what one
    // part sets the others can read.
    const auto local = context.state<Local>();
    return vstack({.alignment = Alignment::leading, .spacing = 20}, heads(), cards(local), rows(local),
                  lists(local), section("Consent", consent()), section("Nothing to list", emptyStates()));
  }

  View heads() const {
    return section(
        "Heads of pages",
        vstack({.alignment = Alignment::leading, .spacing = 16},
               PageHead{.title = copy.cleanupHistoryTitle(), .control = plainButton(copy.scanAgainTitle())},
               PageHead{.title = copy.cleanupCandidatesTitle(), .note = "143 GB"},
               PageHead{.title = copy.text("휴지통", "Trash"), .titleSize = 28}));
  }

  // FoldButton changes isFoldOpen through its binding, and the `when` after it reads the same
  // field to show or drop the note. Both have to name the same field, or the button would turn
  // without anything unfolding.
  View cards(const State<Local>& local) const {
    return section(
        "Cards",
        vstack({.alignment = Alignment::leading, .spacing = 12},
               vstack({.alignment = Alignment::leading, .spacing = 8}, TotalText{"11.5 GB"},
                      TotalText{copy.text("재는 중", "Measuring…"), false},
                      FoldButton{copy.recordIntegrityLimitTitle(), local.binding(&Local::isFoldOpen)},
                      when(local->isFoldOpen,
                           [&] { return text(copy.recordIntegrityLimitNote()) | tidewellFont({14}); }),
                      OpenableRow{.text = {"node_modules", "~/Projects/site", SizeText{"1.2 GB"}},
                                  .action = [] {},
                                  .card = {.ground = TidewellSurfaceLevel::base}})
                   | largeCard(),
               besideOrBelow({}, text(copy.trashFirstNote()) | tidewellFont({14}),
                             plainButton(copy.grantAccessTitle()))
                   | noteBox({.horizontal = 16, .vertical = 10})));
  }

  View rows(const State<Local>& local) const {
    // Used three times: as the content of both expandable rows and, with padding, as the note of
    // the closed one. It is therefore copied into them and not moved.
    const View details = text(copy.skipDefaultsNote()) | tidewellFont({14});
    // The two expandable rows are bound to separate fields, so opening one leaves the other as it
    // is. Of the two openable rows, downloads has an empty action and duplicates has none at all,
    // which shows a row with nothing to open.
    return section(
        "Rows",
        vstack(
            {.alignment = Alignment::leading},
            ExpandableRow{
                .label = RowText{copy.ignoreListTitle(), copy.text("펼침", "Expanded"), SizeText{"8.6 GB"}},
                .isExpanded = local.binding(&Local::isRowOpen),
                .content = details}
                | rowCard(),
            ExpandableRow{
                .label =
                    RowText{copy.languageTitle(), {}, SizeText{copy.text("재는 중", "Measuring…"), false}},
                .isExpanded = local.binding(&Local::isClosedRowOpen),
                .content = details,
                .note = details | padding({.bottom = 6})}
                | rowCard(),
            OpenableRow{.symbol = TidewellSymbol::arrowDownCircle,
                        .text = {copy.checkTitle(MacInsightFileSection::downloads), {}, SizeText{"2.4 GB"}},
                        .action = [] {}},
            OpenableRow{.symbol = TidewellSymbol::docOnDoc,
                        .text = {copy.checkTitle(MacInsightFileSection::duplicates),
                                 {},
                                 SizeText{copy.text("없음", "None"), false}}}));
  }

  View lists(const State<Local>& local) const {
    // Copies the state's handle, since the head calls this long after `lists` has returned.
    const auto toggle = [=] {
      // Anything but all leads to all: from some the presses give all, none, all. The state never
      // returns to some, as only the starting value sets it.
      const bool isAll = local->selection == MacCheckRowSelection::all;
      local.set(&Local::selection, isAll ? MacCheckRowSelection::none : MacCheckRowSelection::all);
    };
    // The head and the footer read the same selection, so choosing none in the head also disables
    // the move button. The texts don't follow it: 12 items, 3 items and 1.2 GB are fixed. The
    // message lines come from a made-up outcome, cancelled and with a failed audit write, so that
    // there is something to report.
    return section(
        "Around lists",
        vstack(
            {.alignment = Alignment::leading},
            SelectAllHead{
                .summary = copy.foundAcrossItemsText(12), .selection = local->selection, .onToggle = toggle},
            hstack({}, timedText("notes.pdf", "2026-12-31, 18:05") | tidewellFont({14}), spacer(),
                   RevealButton{"Show", "notes.pdf", [] {}}),
            EmptyListNote{copy.text("표시할 항목 없음", "No items to show"), copy.skipDefaultsNote()},
            MessageLines{
                outcomeLines(MoveOutcome{{.kind = OutcomeKind::cancelled, .auditWriteFailed = true}}, copy)},
            MoveFooter{.summary = copy.itemsWillMoveToTrash(3) + " · 1.2 GB",
                       .moveTitle = copy.moveSelectedToTrashTitle(),
                       .onMove = [] {},
                       .isEnabled = local->selection != MacCheckRowSelection::none}));
  }

  // The sheet stands in the page as an ordinary view, so it gets a fixed size here. Its text box
  // holds five indented lines, to show that line breaks and leading spaces are kept.
  View consent() const {
    return ConsentSheet{
               .title = copy.moveSelectionConfirmationTitle(),
               .content = group(text(copy.trashFirstNote()), text(copy.fullExportNote()),
                                ConsentSection{copy.recordIntegrityLimitTitle(),
                                               TextBox{"{\n  \"hooks\": {\n    \"Stop\": []\n  }\n}"}}),
               .confirmTitle = copy.text("훅 넣기", "Add Hook"),
               .onConfirm = [] {},
               .onCancel = [] {}}
           | frame({.width = 560, .height = 480});
  }

  View emptyStates() const {
    return EmptyStateCard{.glyph = TidewellGlyph::check,
                          .title = copy.text("정리할 항목 없음", "No cleanup candidates"),
                          .message = copy.skipDefaultsNote(),
                          .actions = group(plainButton(copy.scanAgainTitle()),
                                           plainButton(copy.grantAccessTitle(), TidewellButtonKind::primary))}
           | idealHeight();
  }
};

}  // namespace

// Only an upper limit: in a narrower window the rows shrink with it.
View rowsPage(AppLanguage language) {
  return Rows{{language}} | frame({.maxWidth = 700});
}
