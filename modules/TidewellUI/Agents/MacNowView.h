#pragma once

#include "TidewellUI/Agents/MacNowPage.h"

/// The agents' page over its models, both of which must outlive it. It keeps itself up to date.
struct MacNowView {
  MacNowModel* model;
  MacAgentNoticeSettingsModel* agentNotice;
  std::optional<DiskCapacitySnapshot> snapshot = {};
  std::optional<MacNowAutoCleanState> autoClean = {};  ///< Nothing where there is no daily cleanup.
  std::optional<Date> lastCheckDate = {};
  std::optional<std::string> notice = {};
  MacNowActions actions;
  TidewellCopy copy;

  View body(ViewContext& context) const;

 private:
  MacNowScreenText screenText() const;
};
