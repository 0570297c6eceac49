#pragma once

#include "TidewellUI/AutoClean/AutoCleanTexts.h"
#include "TidewellUI/AutoClean/MacLoginItemModel.h"
#include "views/Presentation.h"
#include "views/View.h"

/// The settings of the daily cleanup, what it did last, and the questions it asks first.
///
/// Where only what has to be in sight is wanted (`macCleanColumnPart`), it's the switch alone.
struct MacAutoCleanSettingsSection {
  MacAutoCleanSettingsModel* model;
  MacLoginItemModel* loginItem;
  TidewellCopy copy;

  View body(ViewContext& context) const;

 private:
  View enableGroup(const Uuid& host) const;
  View notes() const;
  View whatToClean() const;
  View staleDaysRow() const;
  View schedule() const;
  View checkTimeRow() const;
  View howToClean(const Uuid& host) const;
  View currentStatus(const ViewContext& context) const;
  View folderRow(const std::string& path) const;
  std::optional<Dialog> deleteImmediatelyDialog(const Uuid& host) const;
};
