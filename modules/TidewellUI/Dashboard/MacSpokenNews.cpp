#include "TidewellUI/Dashboard/MacSpokenNews.h"

#include "TidewellUI/Dashboard/OutcomeNews.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/LatestOutcome.h"
#include "TidewellUI/Session/StoredCopy.h"
#include "views/Accessibility.h"

MacSpokenNews::MacSpokenNews(const MacCleanerDashboardDependencies& models) {
  follow(*models.cleanerViewModel,
         [](const TidewellCopy& copy) { return copy.text("스캔 완료", "Scan complete"); });
  follow(*models.insightsViewModel,
         [](const TidewellCopy& copy) { return copy.text("분석 완료", "Analysis complete"); });
  observations_.push_back(models.latestOutcome->outcome.observe([](const auto&, const auto& now) {
    if (const auto news = spokenNews(now, storedCopy(Settings::standard()))) announce(*news);
  }));
}

void MacSpokenNews::follow(const ManualCleanupModel& model,
                           std::function<std::string(const TidewellCopy&)> scanEnded) {
  using Phase = ManualCleanupModel::Phase;
  observations_.push_back(
      model.phase.observe([&model, scanEnded = std::move(scanEnded)](Phase before, Phase now) {
        if (before == Phase::scanning && now == Phase::ready && !*model.lastScanWasCancelled)
          announce(scanEnded(storedCopy(Settings::standard())));
      }));
  observations_.push_back(model.errorMessage.observe([](const auto&, const auto& now) {
    if (now) announce(now->in(storedCopy(Settings::standard())));
  }));
}
