/*
 * Builds the page on which the candidates of one group are chosen one by one. Two factories, one
 * for the sorted findings of a check and one for the device files in a scan report, boil their
 * source down to the same facts, so the view draws both alike. Its body sets the totals with the
 * toggle for all above the list, and the move footer below. The view holds no choice of its own:
 * taps leave through the actions, and what is shown as chosen comes from the facts it was made
 * with.
 */
#include "TidewellUI/Check/MacCheckBundleDetailView.h"

#include "TidewellUI/Design/MacCheckBundlePressableStyle.h"
#include "TidewellUI/Design/TidewellCheckboxMark.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellGroupedList.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MacCheckDetailView.h"
#include "TidewellUI/Page/MoveFooter.h"
#include "TidewellUI/Page/SelectAllButton.h"
#include "TidewellUI/SystemData/SystemDataTexts.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "views/Views.h"

namespace {

/// The same files, as the page of what else takes up space knows them.
SystemDataPieceKind pieceOf(MacDeviceFileKind kind) {
  return kind == MacDeviceFileKind::backups ? SystemDataPieceKind::deviceBackups
                                            : SystemDataPieceKind::deviceSoftwareUpdates;
}

}  // namespace

// `findings` must not be null. Ids in `selection` that belong to other groups have no effect here,
// since the choice goes through this group's candidates alone.
MacCheckBundleDetailFacts MacCheckBundleDetailFacts::of(
    const std::shared_ptr<const MacCheckFindings>& findings, MacCheckBundle bundle,
    const std::set<std::string>& selection, const TidewellCopy& copy) {
  MacCheckBundleDetailFacts facts = {
      .title = bundleTitle(bundle, copy),
      .summary = bundleNote(bundle, copy),
      .lines = MacCheckBundleCandidateLines::of(findings, bundle, selection, copy),
      .choice = MacCheckChoice::of(findings->candidates(bundle), selection, findings->report())};
  // The row is absent when the group has neither candidates nor unread places, and has no bytes
  // before the app caches were looked at. In both cases there is no total to show.
  const auto row = findings->row(bundle);
  // The leading colons are needed: inside this struct the plain name finds the field of the same
  // name, which hides the function.
  facts.emptyState = ::emptyState(row);
  if (row && row->bytes) facts.totalText = boundedSize(*row->bytes, row->bound, copy);
  return facts;
}

MacCheckBundleDetailFacts MacCheckBundleDetailFacts::of(
    const ScanReport& report, MacDeviceFileKind kind,
    const std::map<std::string, DeviceBackupDescription>& descriptions,
    const std::set<std::string>& selection, const TidewellCopy& copy) {
  // Device files belong to none of the groups, so their candidates and bound come from the report
  // itself.
  MacCheckBundleDetailFacts facts = {
      .title = copy.categoryName(categoryOf(kind)),
      .summary = SystemDataPieceText::of(pieceOf(kind), copy).summary,
      .lines = MacCheckBundleCandidateLines::of(deviceFileLines(kind, report, descriptions, selection, copy)),
      .choice = MacCheckChoice::of(deviceFileCandidates(kind, report), selection, report)};
  if (const std::int64_t hidden = recentlyModifiedDeviceFileSkipCount(kind, report); hidden > 0)
    facts.footnote = recentlyChangedHiddenText(hidden, copy);

  // Without a row the empty state keeps its first value, nothingFound. With candidates it may be
  // set too, but the list reads it just when there are no lines.
  const auto row = MacCheckDeviceFileRow::of(kind, report);
  if (row && row->bytes) facts.totalText = boundedSize(*row->bytes, row->bound, copy);
  if (row && row->bound == MacCheckBound::lowerBound)
    facts.emptyState = MacCheckBundleEmptyState::nothingInReadScope;
  return facts;
}

View MacCheckBundleDetailView::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const View footnote = when(facts.footnote, [&](const std::string& words) {
    return text(words) | tidewellFont({12}) | foreground(palette.secondaryText) | idealHeight();
  });
  // The title of the move button and whether it is enabled come from the same choice, so at least
  // one candidate of this page has to be chosen first.
  return MacCheckDetailView{
      .title = facts.title,
      .summary = facts.summary,
      .control = totals(context),
      .copy = copy,
      .onBack = actions.onBack,
      .content = vstack({.alignment = Alignment::leading, .spacing = 14}, list(context), footnote),
      .footer = MoveFooter{.status = status,
                           .moveTitle = moveToTrashTitle(formattedByteCount(facts.choice.bytes, copy),
                                                         facts.choice.isLowerBound, copy),
                           .onMove = actions.onMove,
                           .isEnabled = facts.choice.selection != MacCheckRowSelection::none,
                           .obstacle = facts.obstacle}};
}

View MacCheckBundleDetailView::totals(ViewContext& context) const {
  const Color ink = TidewellDesign::palette(context).ink;
  const MacCheckRowSelection selection = facts.choice.selection;
  // With no lines there is nothing to toggle, so mark and button are both disabled.
  const bool isEmpty = facts.lines.count == 0;
  const View mark = TidewellCheckboxMark{.isOn = selection == MacCheckRowSelection::all,
                                         .isMixed = selection == MacCheckRowSelection::some,
                                         .isEnabled = !isEmpty};
  const View all = button(hstack({.spacing = 6}, mark, text(copy.text("전부", "All"))), actions.onToggleAll)
                   | buttonStyle(MacCheckBundlePressableStyle()) | withoutFocusRing() | disabled(isEmpty);
  const View total =
      when(facts.totalText, [](const std::string& size) { return text(size) | equalWidthDigits(); });
  return hstack({.spacing = 14}, SelectAllButton{all, selection}, total) | tidewellFont({14})
         | foreground(ink) | idealSize();
}

View MacCheckBundleDetailView::list(ViewContext& context) const {
  if (facts.lines.count == 0)
    return hstack({}, when(facts.emptyState == MacCheckBundleEmptyState::looking, [] { return spinner(); }),
                  text(emptyStateText(facts.emptyState, copy)) | idealHeight())
           | tidewellFont({12}) | foreground(TidewellDesign::palette(context).secondaryText);

  // Copies are captured instead of the view itself, so the closure doesn't depend on how long this
  // view lives.
  const auto row = [lines = facts.lines, actions = actions.candidate, copy = copy](size_t index) {
    return MacCheckBundleCandidateRow{lines.lineAt(index), actions, copy};
  };
  return TidewellGroupedList{.isLazy = true, .rows = forEachInView(facts.lines.count, facts.lines.idAt, row)};
}
