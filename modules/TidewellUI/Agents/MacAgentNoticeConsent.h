#pragma once

#include "TidewellUI/Agents/MacAgentNoticeSettingsModel.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// What people read before an agent's settings file is changed.
struct MacAgentNoticeConsentContent {
  std::string title = {};
  std::string filePath = {};
  std::vector<std::string> notes = {};
  std::vector<std::string> backupPaths = {};  ///< None when there is no file yet.
  std::string changeLabel = {};
  std::string changedText = {};  ///< The lines that come and go.
  std::string confirmTitle = {};

  static MacAgentNoticeConsentContent of(const MacAgentNoticeSettingsModel::PendingChange& change,
                                         const TidewellCopy& copy);
  bool operator==(const MacAgentNoticeConsentContent&) const = default;
};

struct MacAgentNoticeConsentSheet {
  MacAgentNoticeConsentContent content;
  std::function<void()> onConfirm;
  std::function<void()> onCancel;
  TidewellCopy copy;

  View body(ViewContext& context) const;
};

/// Makes a page ask for consent to the changes that its own controls prepare. `host` tells it from other
/// pages. When it goes away, so does its question.
Modifier agentNoticeConsentHost(MacAgentNoticeSettingsModel* model, Uuid host, const TidewellCopy& copy);
