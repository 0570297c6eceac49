#include "TidewellUI/Check/MacCheckResultView.h"

#include <algorithm>
#include <span>

#include "TidewellUI/Check/MacCheckBundleEmptyState.h"
#include "TidewellUI/Check/MacCheckResultBundleRow.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/FoldButton.h"
#include "TidewellUI/Page/GroupTitle.h"
#include "TidewellUI/Page/MacCleanCard.h"
#include "TidewellUI/Page/OffBecause.h"
#include "TidewellUI/Page/OpenableRow.h"
#include "TidewellUI/Page/SizeText.h"
#include "TidewellUI/Wording/MacCheckDetailPage.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "views/Views.h"

namespace {

TidewellSymbol symbolOf(MacInsightFileSection section) {
  switch (section) {
    case MacInsightFileSection::largeFiles:
      return TidewellSymbol::doc;
    case MacInsightFileSection::downloads:
      return TidewellSymbol::arrowDownCircle;
    case MacInsightFileSection::duplicates:
      return TidewellSymbol::docOnDoc;
    case MacInsightFileSection::security:
      return TidewellSymbol::shippingbox;
  }
  return TidewellSymbol::folder;
}

TidewellSymbol symbolOf(MacDeviceFileKind kind) {
  return kind == MacDeviceFileKind::backups ? TidewellSymbol::iphone : TidewellSymbol::squareAndArrowDown;
}

/// A grey line above the rows.
struct Caption {
  std::string words;

  View body(ViewContext& context) const {
    return text(words) | tidewellFont({12}) | equalWidthDigits()
           | foreground(TidewellDesign::palette(context).secondaryText) | idealHeight()
           | padding({.horizontal = 18});
  }
};

/// What people would miss. Where there is much to say, the rest shows once they want it.
struct LeftOutLines {
  std::vector<std::string> lines;
  TidewellCopy copy;

  View body(ViewContext& context) const {
    if (lines.empty()) return {};
    constexpr size_t mostAtOnce = 5;
    const auto isOpen = context.state(false);
    const auto note = [](const std::string& line) { return MacCleanCardNote{line}; };
    const size_t shown = lines.size() > mostAtOnce ? mostAtOnce - 1 : lines.size();
    const std::span first = std::span(lines).first(shown), rest = std::span(lines).subspan(shown);
    return vstack({.alignment = Alignment::leading, .spacing = 8}, forEach(first, note),
                  when(!rest.empty(),
                       [&] {
                         return FoldButton{copy.text("그 밖에 {}개", "And {} more", std::ssize(rest)),
                                           isOpen.binding()};
                       }),
                  when(*isOpen, [&] { return forEach(rest, note); }));
  }
};

/// The check once more, from the result.
struct CheckAgainButton {
  std::string title;
  std::function<void()> action;

  View body(ViewContext& context) const {
    return button(hstack({.spacing = 6}, symbol(TidewellSymbol::arrowClockwise), text(title))
                      | tidewellFont({14}) | foreground(TidewellDesign::palette(context).secondaryText),
                  action)
           | buttonStyle(PlainButtonStyle());
  }
};

View section(std::string title, View rows) {
  return vstack({.alignment = Alignment::leading, .spacing = 8}, GroupTitle{std::move(title)},
                vstack({.spacing = 8}, std::move(rows)));
}

}  // namespace

MacCleanColumn MacCheckResultView::column() const {
  const MacCheckBundleProjection& found = facts.projection;
  const bool canMove = found.checkedBytes > 0;
  MacCleanColumn column = {
      .stage = hasReadyBundle() && facts.news.empty() ? MacCleanStage::result : MacCleanStage::quiet,
      .card = {.ring = MacCleanRingSlice::slices(found.bundleRows),
               .centre = centre(),
               .statusLine = hasReadyBundle() ? movesToTrashText(copy) : foundText(),
               .isPrimaryEnabled = canMove,
               .primaryObstacle = facts.obstacle,
               .primaryPurpose = canMove || facts.obstacle ? "move" : "choose first",
               .inheritsFocusAtPrimary = canMove,
               .onPrimary = actions.onMove,
               .notes = notes()},
      .copy = copy};
  if (hasReadyBundle())
    column.card.primaryTitle =
        moveToTrashTitle(formattedByteCount(found.checkedBytes, copy), found.isCheckedBytesLowerBound, copy);
  if (isEmpty()) {
    column.card.actions = checkAgainButton();
  } else {
    column.below = list();
  }
  return column;
}

bool MacCheckResultView::isEmpty() const {
  const MacCheckBundleProjection& found = facts.projection;
  return found.bundleRows.empty() && found.fileRows.empty() && found.deviceRows.empty()
         && !found.customFolderRow;
}

bool MacCheckResultView::hasReadyBundle() const {
  return std::ranges::any_of(facts.projection.bundleRows, isReadyToChoose);
}

std::string MacCheckResultView::foundText() const {
  const MacCheckBundleProjection& found = facts.projection;
  if (found.foundBytes > 0)
    return canMoveText(formattedByteCount(found.foundBytes, copy), found.isFoundBytesLowerBound, copy);
  if (found.isFoundBytesLowerBound) return emptyStateText(MacCheckBundleEmptyState::nothingInReadScope, copy);
  return copy.text("지금 비울 것이 없어요", "Nothing is ready to clear right now");
}

std::optional<std::string> MacCheckResultView::foundOfText() const {
  const MacCheckBundleProjection& found = facts.projection;
  if (found.foundBytes <= 0 && found.isFoundBytesLowerBound) return std::nullopt;
  return ofSizeText(formattedByteCount(found.foundBytes, copy), found.isFoundBytesLowerBound, copy);
}

MacCleanRingCentre MacCheckResultView::centre() const {
  const MacCheckBundleProjection& found = facts.projection;
  const std::string title = copy.text("고른 것", "Selected");
  const std::string size = boundedSize(found.checkedBytes, boundOfSize(found.isCheckedBytesLowerBound), copy);
  const std::optional<std::string> total = foundOfText();
  std::vector<std::string> more;
  if (total) more.push_back(*total);
  return {.top = title,
          .value = size,
          .emphasis = formattedByteCount(found.checkedBytes, copy),
          .bottom = total,
          .accessibilityLabel = joinedCheckLine(title, size, more, copy)};
}

View MacCheckResultView::notes() const {
  const auto note = [](const std::string& words) { return MacCleanCardNote{words}; };
  const View access = when(facts.accessNote, [&](const std::string& words) {
    if (!actions.onOpenAccessSettings) return View(note(words));
    return View(
        MacCleanCardLinkedNote{words, copy.text("설정 열기", "Open Settings"), actions.onOpenAccessSettings});
  });
  return group(forEach(facts.news, note), access,
               when(isEmpty(), [&] { return LeftOutLines{facts.leftOut, copy}; }),
               when(facts.checkedAt, [&](Date date) { return note(lastCheckText(date, copy)); }));
}

View MacCheckResultView::list() const {
  const bool needsCaption = hasReadyBundle() && !foundOfText();
  const View bundles = bundleRows(), choices = choiceRows();
  return vstack({.alignment = Alignment::leading, .spacing = 20},
                when(needsCaption, [&] { return Caption{foundText()}; }),
                when(!bundles.isNothing(),
                     [&] { return section(copy.text("바로 고를 수 있어요", "Ready to choose"), bundles); }),
                when(!choices.isNothing(),
                     [&] { return section(copy.text("열어 보고 골라요", "Open to choose"), choices); }),
                LeftOutLines{facts.leftOut, copy} | padding({.horizontal = 18}),
                checkAgainButton() | fillWidth(Alignment::trailing));
}

View MacCheckResultView::bundleRows() const {
  const auto& rows = facts.projection.bundleRows;
  if (rows.empty()) return {};
  return forEach(rows, &MacCheckBundleRow::id, [&](const MacCheckBundleRow& row) {
    const MacCheckBundle bundle = row.id;
    const auto& returned = facts.returnedBundles;
    return MacCheckResultBundleRow{.row = row,
                                   .copy = copy,
                                   .lookObstacle = facts.checkObstacle,
                                   .isBack = returned.contains(bundle),
                                   .wantsFocus = !returned.empty() && *returned.begin() == bundle,
                                   .onToggle = [=, toggle = actions.onToggleBundle] { toggle(bundle); },
                                   .onLook = actions.onLookAtAppCaches,
                                   .onOpen = [=, open = actions.onOpenDetail] { open(bundle); }};
  });
}

View MacCheckResultView::choiceRows() const {
  std::vector<View> rows;
  const auto add = [&](MacCheckDetailRoute route, TidewellSymbol symbol, std::string title, View value,
                       bool isOpenable = true) {
    std::function<void()> open;
    if (isOpenable) open = [=, open = actions.onOpenDetail] { open(route); };
    rows.push_back(
        OpenableRow{.symbol = symbol, .text = {.title = std::move(title), .value = value}, .action = open});
  };
  for (const MacCheckRow& row : facts.projection.fileRows) {
    const std::string title = row.id == MacInsightFileSection::security ? copy.text("설치 파일", "Installers")
                                                                        : copy.checkTitle(row.id);
    add(row.id, symbolOf(row.id), title,
        row.bytes
            ? SizeText{boundedSize(*row.bytes, row.bound, copy)}
            : SizeText{.text = emptyStateText(MacCheckBundleEmptyState::notLooked, copy), .isNumber = false});
  }
  for (const MacCheckDeviceFileRow& row : facts.projection.deviceRows) {
    const std::string title = copy.categoryName(categoryOf(row.id));
    if (row.bytes) {
      add(row.id, symbolOf(row.id), title, SizeText{boundedSize(*row.bytes, row.bound, copy)});
    } else {
      const std::string unread = candidateNoteText(MacCheckCandidateNoteKind::partlyUnread, copy);
      add(row.id, symbolOf(row.id), title, SizeText{.text = unread, .isNumber = false}, false);
    }
  }
  if (const auto& row = facts.projection.customFolderRow)
    add(MacCheckDetailPage::customFolders, TidewellSymbol::folder,
        copy.categoryName(CleanupCategory::customFolder),
        SizeText{boundedSize(row->bytes, row->bound, copy)});
  return rows.empty() ? View() : View(std::move(rows));
}

View MacCheckResultView::checkAgainButton() const {
  const std::string title = copy.text("다시 점검", "Check again");
  return CheckAgainButton{title, actions.onCheckAgain} | offBecause(facts.checkObstacle) | idealSize();
}
