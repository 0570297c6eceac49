#pragma once

#include "TidewellUI/MenuBar/TidewellMenuBarStatusModel.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// Switches the reminders of a full disk on and off.
struct MacSettingsReminderRows {
  TidewellMenuBarStatusModel* model;
  TidewellCopy copy;

  View body(ViewContext& context) const;

 private:
  View blockedNote(const std::string& note, const ViewContext& context) const;
};
