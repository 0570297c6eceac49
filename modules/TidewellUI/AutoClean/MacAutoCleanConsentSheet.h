#pragma once

#include "TidewellUI/AutoClean/MacAutoCleanSettingsModel.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// Tells what the daily cleanup would do with these settings, and asks whether to turn it on.
struct MacAutoCleanConsentSheet {
  MacAutoCleanEnableContent asked;
  TidewellCopy copy;
  std::function<void()> onConfirm;
  std::function<void()> onCancel;

  View body(ViewContext& context) const;
};
