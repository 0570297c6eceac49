#include "Pages.h"
#include "Section.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Page/MacCleanBar.h"
#include "TidewellUI/Page/MacCleanColumn.h"
#include "TidewellUI/Page/MacCleanStageView.h"
#include "views/Views.h"

namespace {

const std::vector<MacCheckBundleRow> found = {{MacCheckBundle::cachesAndLogs, 5'100'000'000, 5'100'000'000},
                                              {MacCheckBundle::developerCaches, 8'600'000'000, 6'000'000'000},
                                              {MacCheckBundle::otherDeveloperFiles, 900'000'000, 0},
                                              {MacCheckBundle::appCaches, 2'400'000'000, 1'200'000'000}};

/// The column while a check goes on.
MacCleanColumn checking(const TidewellCopy& copy) {
  const std::string title = copy.text("점검하는 중", "Checking");
  return {.stage = MacCleanStage::checking,
          .card = {.ring = MacCleanRingPlaceholder::scanning,
                   .centre = {.value = title, .accessibilityLabel = title},
                   .actions = button(copy.cancelTitle(), [] {})
                              | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered})},
          .copy = copy,
          .onOpenTrash = [] {},
          .onOpenSystemData = [] {}};
}

}  // namespace

View checkPage(AppLanguage language) {
  const auto bar = [](MacCleanRingContent content) { return MacCleanBarView{std::move(content), 18}; };
  const std::vector<MacSystemDataReducerSlice> shares = {{MacSystemDataReducer::thisApp, 0.2},
                                                         {MacSystemDataReducer::user, 0.35},
                                                         {MacSystemDataReducer::macOS, 0.25}};
  return vstack(
      {.alignment = Alignment::leading},
      section("During a check", checking({language}) | padding({.horizontal = 24}) | frame({.height = 400})),
      section("The stage",
              vstack({}, forEach(allCases<MacCleanStage>(),
                                 [&](MacCleanStage stage) { return MacCleanStageView{stage, {language}}; }))
                  | frame({.maxWidth = 700})),
      section("The bar",
              vstack({.spacing = 12}, bar(MacCleanRingUsage{0.6, 0.1}), bar(shares),
                     bar(MacCleanRingSlice::slices(found)), bar(MacCleanRingPlaceholder::scanning))));
}
