#pragma once

#include "TidewellUI/Agents/MacNowScreenText.h"
#include "views/View.h"

/// The agents' page: what each of them has left behind and was told, and how to connect it.
struct MacNowView {
  MacNowModel* model;
  MacAgentNoticeSettingsModel* agentNotice;

  std::optional<DiskCapacitySnapshot> snapshot = {};
  std::optional<MacNowAutoCleanState> autoClean = {};  ///< Nothing where there is no daily cleanup.
  std::optional<Date> lastCheckDate = {};
  std::optional<std::string> notice = {};

  std::function<void()> onStartCheck;
  std::function<void()> onOpenSettings;  ///< Those of the daily cleanup.
  std::function<void(const Path&)> onReveal;
  std::function<void()> onShowCheckResult = {};  ///< Only while there is one.
  TidewellCopy copy;

  /// The cards whose lists are open when the page comes up.
  std::set<std::string> initiallyExpandedShelfIDs = {}, initiallyExpandedNoticeShelfIDs = {};

  View body(ViewContext& context) const;

 private:
  MacNowScreenText screenText() const;
};
