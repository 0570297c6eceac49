#pragma once

#include <functional>
#include <memory>

#include "AgentSpaceNotice/Connector/AgentHookConnector.h"
#include "AgentSpaceNotice/Notice/NoticeStorage.h"
#include "AgentSpaceNotice/Probes/FreeSpaceReading.h"
#include "foundation/LatestWork.h"
#include "foundation/Observable.h"

/// Which coding agents are connected to the notice tool, and what they are told.
///
/// An agent's settings file is changed in two steps. `connect` and `disconnect` only work out the change; it
/// waits in `pendingChange` until the user has read it and agrees.
class MacAgentNoticeSettingsModel : public Observable {
 public:
  struct Dependencies {
    AgentHookConnector connector;
    NoticeStorage storage;
    Path home;
    std::function<FreeSpaceReading(const Path&)> freeSpace = &FreeSpaceReading::ofVolumeAt;
  };
  /// Reads what the user has set; the agents only with the first `reload`.
  explicit MacAgentNoticeSettingsModel(Dependencies dependencies);
  /// The real one. Nothing where the program can't offer this.
  static std::shared_ptr<MacAgentNoticeSettingsModel> live();

  enum class DisplayStatus {
    connected,           ///< And it has called the tool within a day.
    hookAddedNotCalled,  ///< Codex may still wait for the user to approve the hook.
    hookAddedWhileNoticesOff,
    notConnected,
    broken,
    unreadable
  };
  enum class RowAction { connect, disconnect, reconnect };

  /// An agent that the user has.
  struct AgentRow {
    AgentKind agent = {};
    AgentConnectionStatus status = {};
    std::optional<Date> lastCalled = {};  ///< When it last called the tool, if within a day.
    bool isNoticeEnabled = false;         ///< Notices of any kind.
    bool isSpaceNoticeEnabled = false;

    DisplayStatus displayStatus() const;
    RowAction rowAction() const;
    bool operator==(const AgentRow&) const = default;
  };

  /// Something that an agent was told, and what became of the free space.
  struct NoticeLine {
    struct Change {
      enum class Kind { grew, shrank, same, unknown };
      Kind kind = Kind::unknown;
      std::int64_t bytes = 0;  ///< How much it grew or shrank.
      bool operator==(const Change&) const = default;
    };
    enum class Comparison {
      laterNotice,     ///< With the next notice for the same folder.
      currentReading,  ///< With the free space of now.
      notCompared
    };

    Uuid id = {};
    Date date = {};
    AgentKind agent = {};
    Change change = {};
    Comparison comparison = Comparison::notCompared;
    std::optional<MemoryPressureLevel> memoryLevel = {};  ///< Of a notice about memory.
    bool operator==(const NoticeLine&) const = default;
  };

  /// A change of an agent's settings file that waits for the user's consent.
  struct PendingChange {
    Uuid id = {};
    Uuid host = {};  ///< The page that asks for it.
    AgentHookPlan plan;
    bool isReconnect = false;
    bool isShownAgain = false;  ///< The file had changed since the user agreed.
    bool operator==(const PendingChange&) const = default;
  };

  /// Why something wasn't done.
  struct Notice {
    enum class Kind {
      manualSnippet,    ///< The user has to put `snippet` into the file.
      removeByHand,     ///< The user has to take our entries out of the file.
      handEditedEntry,  ///< Somebody has edited our entry.
      moveAppFirst,     ///< The program runs from a place that won't last.
      failed,
      settingsNotSaved
    };
    Kind kind = {};
    std::optional<AgentKind> agent = {};  ///< Whose file it is about; absent for the last three.
    std::string snippet = {};
    bool operator==(const Notice&) const = default;
  };

  Published<std::vector<AgentRow>> rows{this};
  Published<NoticeConfig> config;
  Published<std::vector<NoticeLine>> recentNotices{this};  ///< The newest five, the latest first.
  Published<std::optional<PendingChange>> pendingChange{this};
  Published<std::optional<Notice>> notice{this};

  /// Reads everything anew. The notices come a moment later, as disks are asked for their free space, and one
  /// on the network may not answer for long.
  void reload();

  /// Also connects again what is broken.
  void connect(AgentKind agent, Uuid host);
  void disconnect(AgentKind agent, Uuid host);
  /// The change that this page has to ask about.
  std::optional<PendingChange> pendingChangeOf(Uuid host) const;
  /// The user agrees. If the file has changed since, nothing is written and the new change waits instead.
  void confirmPendingChange(Uuid id);
  void cancelPendingChange(Uuid id);
  /// The page goes away, and its question with it.
  void cancelPendingChangeOf(Uuid host);

  /// What people may put into the instructions of an agent that has no hooks.
  std::optional<std::string> agentInstructionText();

  void setSpaceNoticeEnabled(bool isEnabled);
  void setMemoryNoticeEnabled(bool isEnabled);
  /// Below which free space agents are told. A caution level below the low one is raised to it.
  void setThresholds(std::int64_t cautionGigabytes, std::int64_t lowGigabytes);
  std::int64_t cautionGigabytes() const;
  std::int64_t lowGigabytes() const;

  /// The levels that people can choose, in gigabytes.
  struct Range {
    int least;
    int most;
  };
  static constexpr Range cautionRange = {5, 200}, lowRange = {1, 100};

 private:
  /// A change that a page asks for.
  struct Request {
    AgentHookPlan::Action action;
    AgentKind agent;
    Uuid host;
    bool isRepeated = false;  ///< The file has changed since the user agreed.
  };
  void prepare(const Request& request);
  Notice explanation(AgentHookConnectorError error, const Request& request) const;
  static Notice explanation(AgentHookConnectorError error);
  void save(const NoticeConfig& changed);
  void readConfig();
  void showNotices();

  const Dependencies dependencies_;
  bool hasNewNotices_ = false;  ///< Since a comparison began that still goes on.
  LatestWork comparing_{TaskPriority::utility};
};
