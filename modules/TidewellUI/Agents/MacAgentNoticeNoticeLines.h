#pragma once

#include "TidewellUI/Agents/MacNowCardAgentControls.h"
#include "views/View.h"

/// Where on a page a message stands: close to what it is about.
struct MacAgentNoticePlacement {
  enum class Kind { card, otherAgents, noticeSettings };
  Kind kind = {};
  std::optional<AgentKind> agent = {};  ///< Whose card it is.

  /// The one place for this message.
  static MacAgentNoticePlacement of(const MacAgentNoticeSettingsModel::Notice& notice,
                                    const MacNowCardAgentControls& controls);
  bool operator==(const MacAgentNoticePlacement&) const = default;
};

/// Why something wasn't done, if this is the place to say so.
struct MacAgentNoticeNoticeLines {
  MacNowCardAgentControls controls;
  MacAgentNoticePlacement placement;

  View body(ViewContext& context) const;
};
