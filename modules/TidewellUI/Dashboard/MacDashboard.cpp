#include "TidewellUI/Dashboard/MacDashboard.h"

std::shared_ptr<const MacCheckFindings> MacDashboard::findings() {
  const auto& report = *models.cleanerViewModel->report;
  const auto& insights = *models.insightsViewModel->report;
  const MacAppCacheLookState look = *models.cleanerViewModel->appCacheLookState;
  const bool isCurrent = findings_ && &findings_->report() == report.get() && insightsOfFindings_ == insights
                         && lookOfFindings_ == look;
  if (!isCurrent) {
    findings_ = std::make_shared<const MacCheckFindings>(report, insights.get(), look);
    insightsOfFindings_ = insights;
    lookOfFindings_ = look;
  }
  return findings_;
}
