#include "Pages.h"
#include "Section.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellGroupedList.h"
#include "TidewellUI/Design/TidewellGroupedRow.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Language/Translation.h"
#include "TidewellUI/Page/MacCleanBar.h"
#include "TidewellUI/Page/MacCleanCard.h"
#include "TidewellUI/Page/MacCleanColumn.h"
#include "TidewellUI/Page/MacCleanStageView.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "views/Views.h"

namespace {

const std::vector<MacCheckBundleRow> found = {{MacCheckBundle::cachesAndLogs, 5'100'000'000, 5'100'000'000},
                                              {MacCheckBundle::developerCaches, 8'600'000'000, 6'000'000'000},
                                              {MacCheckBundle::otherDeveloperFiles, 900'000'000, 0},
                                              {MacCheckBundle::appCaches, 2'400'000'000, 1'200'000'000}};

View action(std::string title) {
  return button(std::move(title), [] {}) | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered});
}

/// The column as a person sees it before, during and after a check.
MacCleanColumn column(MacCleanStage stage, AppLanguage language) {
  const std::string size = "11.5 GB";
  MacCleanColumn column = {.stage = stage,
                           .ring = MacCleanRingUsage{0.72, {}},
                           .centre = {},
                           .onOpenTrash = [] {},
                           .onOpenSystemData = [] {},
                           .copy = {language}};
  switch (stage) {
    case MacCleanStage::checking:
      column.ring = MacCleanRingPlaceholder::scanning;
      column.centre = {.value = copyText("스캔 준비 중", "Preparing scan", language),
                       .accessibilityLabel = copyText("스캔 준비 중", "Preparing scan", language)};
      column.actions = action(copyText("취소", "Cancel", language));
      break;
    case MacCleanStage::result:
      column.ring = MacCleanRingSlice::slices(found);
      column.centre = {.top = copyText("선택됨", "Selected", language),
                       .value = size,
                       .bottom = ofSizeText("15.8 GB", false, {language}),
                       .accessibilityLabel = canMoveText(size, false, {language})};
      column.statusLine = canMoveText(size, false, {language});
      column.primaryTitle = moveToTrashTitle(size, false, {language});
      column.actions = action(copyText("다시 스캔", "Scan Again", language));
      column.trashLinkNote = "2.1 GB";
      column.notes =
          MacCleanCardLinkedNote{recentlyChangedHiddenText(12, {language}),
                                 copyText("건너뛴 항목 검토", "Review Skipped Items", language), [] {}};
      column.below = TidewellGroupedList{
          .rows = forEach(found, &MacCheckBundleRow::id, [&](const MacCheckBundleRow& row) {
            return button(TidewellGroupedRow{.title = bundleTitle(row.id, {language}),
                                             .detail = bundleNote(row.id, {language}),
                                             .accessory = TidewellRowAccessory::chevron()},
                          [] {});
          })};
      column.belowMinimumHeight = 200;
      break;
    default:
      column.centre = {.top = copyText("여유 공간", "Free space", language),
                       .value = "143 GB",
                       .bottom = usageText("357 GB", "500 GB", {language}),
                       .accessibilityLabel = usageText("357 GB", "500 GB", {language})};
      column.primaryTitle = copyText("다시 스캔", "Scan Again", language);
      column.statusLine = trendText(-2'100'000'000, {language});
      column.notes = MacCleanCardNote{freeSpaceStillText("143 GB", {language})};
  }
  return column;
}

/// The column in a room that grows with its texts, but not for its animals and margins.
struct Example {
  MacCleanStage stage;
  AppLanguage language;
  double textHeight;

  View body(ViewContext& context) const {
    return column(stage, language) | frame({.height = 200 + scaledFontSize(textHeight, context)});
  }
};

}  // namespace

View checkPage(AppLanguage language) {
  const auto bar = [](MacCleanRingContent content) { return MacCleanBarView{std::move(content), 18}; };
  const std::vector<MacSystemDataReducerSlice> shares = {{MacSystemDataReducer::thisApp, 0.2},
                                                         {MacSystemDataReducer::user, 0.35},
                                                         {MacSystemDataReducer::macOS, 0.25}};
  return vstack({.alignment = Alignment::leading},
                section("Before a check", Example{MacCleanStage::beforeCheck, language, 380}),
                section("During a check", Example{MacCleanStage::checking, language, 200}),
                section("After a check", Example{MacCleanStage::result, language, 600}),
                section("The stage", vstack({}, forEach(allCases<MacCleanStage>(),
                                                        [&](MacCleanStage stage) {
                                                          return MacCleanStageView{stage, {language}};
                                                        }))
                                         | frame({.maxWidth = 700})),
                section("The bar", vstack({.spacing = 12}, bar(MacCleanRingUsage{0.6, 0.1}), bar(shares),
                                          bar(MacCleanRingSlice::slices(found)),
                                          bar(MacCleanRingPlaceholder::scanning))));
}
