#pragma once

#include "TidewellUI/Agents/MacAgentNoticeSettingsModel.h"
#include "TidewellUI/Agents/MacNowPileList.h"

/// What the coding agents have been doing to the disk.
class MacNowModel : public Observable {
 public:
  /// One agent, with what was found in the folders where it worked.
  struct AgentShelf {
    MacAgentNoticeSettingsModel::AgentRow row = {};
    std::vector<NoticeRecord> noticeRecords = {};
    std::optional<MacNowPileList> piles = {};  ///< Nothing until a measurement has ended.
    bool hasSearchedFolders = false;
    bool isSearchIncomplete = false;
    bool operator==(const AgentShelf&) const = default;
  };

  struct Measurement {
    enum class Kind { notMeasured, measuring, measured };
    Kind kind = Kind::notMeasured;
    /// When the piles were measured that are shown; while measuring, those of the time before.
    std::optional<Date> date = {};
    bool operator==(const Measurement&) const = default;
  };

  Published<std::vector<AgentShelf>> shelves{this};
  Published<std::optional<MacNowPileList>> unassigned{this};  ///< What belongs to no agent.
  Published<Measurement> measurement{this};
  Published<bool> isFolderListTruncated{this, false};

  /// Whether more may be there that belongs to no agent.
  bool isUnassignedSearchIncomplete() const;

  /// Reads the agents and their notices anew, and measures in the background when that is due.
  void refresh();
  /// The agents' settings have changed.
  void updateRows(const std::vector<MacAgentNoticeSettingsModel::AgentRow>& rows);
};
