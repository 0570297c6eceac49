#pragma once

#include <set>

#include "TidewellUI/Agents/MacNowModel.h"
#include "TidewellUI/Agents/MacNowNoticeSummary.h"
#include "TidewellUI/Session/DiskCapacitySnapshot.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// Whether the daily cleanup is on.
struct MacNowAutoCleanState {
  bool isOn = false;
  std::optional<Date> nextCheck = {};

  bool operator==(const MacNowAutoCleanState&) const = default;
};

/// All that the agents' page says, in the words of the user's language. Its views only lay it out.
struct MacNowScreenText {
  /// A line that may tell of a moment in round words.
  struct Line {
    std::string text = {};
    std::optional<std::string> exactTime = {};
    bool operator==(const Line&) const = default;
  };

  /// How an agent is connected.
  struct StatusPill {
    enum class Kind { connected, waiting, needsAttention };
    std::string text = {};
    Kind kind = {};
    bool operator==(const StatusPill&) const = default;
  };

  /// An earlier notice.
  struct NoticeRow {
    Uuid id = {};
    std::string time = {};
    std::optional<std::string> detail = {};
    bool operator==(const NoticeRow&) const = default;
  };

  /// The button that connects an agent, or ends that.
  struct ConnectionControl {
    MacAgentNoticeSettingsModel::RowAction action = {};
    std::string title = {};
    std::string accessibilityLabel = {};
    bool operator==(const ConnectionControl&) const = default;
  };

  struct Pile {
    Path path = {};
    std::string name = {};
    std::string detail = {};  ///< What it is, when it last changed and who else worked there.
    std::string size = {};
    bool isSizeMeasured = false;  ///< Else it's the word for why not.
    std::optional<std::string> exactTime = {};
    std::string accessibilityLabel = {};
    std::string accessibilityValue = {};
    bool operator==(const Pile&) const = default;
  };

  /// The card of an agent, or that of what belongs to none.
  struct Shelf {
    std::string id = {};
    std::string title = {};
    std::optional<AgentKind> agent = {};

    std::optional<StatusPill> statusPill = {};
    std::optional<Line> statusDetail = {};
    std::vector<Line> statusHints = {};

    std::optional<std::string> headlineLabel = {};
    std::optional<std::string> headline = {};
    bool isHeadlineNumber = false;
    std::vector<Line> remeasuringLines = {};

    std::optional<Line> notice = {};
    std::optional<MacNowNoticeSummary> noticeSummary = {};  ///< That the line was made from.
    std::optional<std::string> lastNoticeDetail = {};
    std::vector<NoticeRow> recentNoticeRows = {};
    std::optional<std::string> recentNoticesToggle = {};

    std::vector<std::string> notes = {};
    std::optional<std::string> folderCount = {};
    std::optional<ConnectionControl> connectionControl = {};
    std::vector<Pile> piles = {};
    std::optional<std::string> morePlaces = {};

    bool operator==(const Shelf&) const = default;
  };

  std::string title = {};
  std::optional<std::string> freeSpace = {};
  std::vector<std::string> intro = {};

  std::vector<Shelf> shelves = {};  ///< One for each agent that the user has.
  std::optional<Shelf> unassigned = {};

  std::vector<std::string> unplacedNotices = {};  ///< To agents without a card.
  std::optional<std::string> noticeLimit = {};
  std::optional<std::string> truncationNote = {};
  std::optional<std::string> searchIncompleteNote = {};

  std::optional<Line> autoCleanLine = {};
  std::optional<Line> lastCheckLine = {};
  std::optional<std::string> footerNotice = {};
  std::string checkButtonTitle = {};
  std::optional<std::string> checkResultButtonTitle = {};

  struct Facts {
    std::vector<MacNowModel::AgentShelf> shelves = {};
    std::optional<MacNowPileList> unassigned = {};
    MacNowModel::Measurement measurement = {};
    bool isFolderListTruncated = false;
    bool isUnassignedSearchIncomplete = false;
    std::vector<MacAgentNoticeSettingsModel::NoticeLine> recentNotices = {};

    std::optional<DiskCapacitySnapshot> disk = {};
    std::optional<MacNowAutoCleanState> autoClean = {};
    std::optional<Date> lastCheckDate = {};
    std::optional<std::string> notice = {};
    bool hasCheckResult = false;
    Date now = {};
  };
  static MacNowScreenText of(const Facts& facts, const TidewellCopy& copy);

  /// In the order of the page.
  std::vector<Shelf> allShelves() const;
  std::set<AgentKind> agentsWithCards() const;

  bool operator==(const MacNowScreenText&) const = default;
};
