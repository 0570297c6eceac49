#pragma once

#include "TidewellUI/Agents/MacAgentNoticeSettingsModel.h"
#include "TidewellUI/Agents/MacNowSources.h"
#include "foundation/LatestWork.h"

/// What the coding agents have been doing to the disk. Nothing is read before a page asks for it.
class MacNowModel : public Observable {
 public:
  MacNowModel(std::shared_ptr<MacAgentNoticeSettingsModel> agentNotice, NoticeStorage storage,
              MacNowSources sources);
  /// The real one. Nothing without the agents' settings.
  static std::shared_ptr<MacNowModel> live(std::shared_ptr<MacAgentNoticeSettingsModel> agentNotice);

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

  /// For so many seconds a measurement is good for those who stay on the page.
  static constexpr double goodFor = 600;
  /// Reads the agents and their notices anew. Measures in the background, too, when the last time began so
  /// many seconds ago. Whoever comes back to the page may have cleared what it names, and an agent may have
  /// worked.
  void refresh(double measurementAge = 1);
  /// The agents' settings have changed.
  void updateRows(const std::vector<MacAgentNoticeSettingsModel::AgentRow>& rows);

 private:
  void show(const std::vector<MacAgentNoticeSettingsModel::AgentRow>& rows,
            const std::vector<NoticeRecord>& records);
  void show(MeasuredPiles found, Date date);
  AgentShelf withPiles(AgentShelf shelf) const;
  void measure(const NoticeState& remembered, Date now);

  const std::shared_ptr<MacAgentNoticeSettingsModel> agentNotice_;
  const NoticeStorage storage_;
  const MacNowSources sources_;
  std::optional<MeasuredPiles> found_;
  std::optional<Date> startedMeasuringAt_;
  bool isDueAgain_ = false;  ///< Once the measurement has ended that goes on.
  LatestWork measuring_{TaskPriority::utility};
};
