#pragma once

#include "TidewellUI/Agents/MacNowScreenText.h"

/// Writes the cards of the agents' page, as they read at one moment.
struct MacNowShelfTexts {
  MacNowModel::Measurement measurement = {};
  Date now = {};
  TidewellCopy copy = {};

  /// `notices` are the latest ones to this agent.
  MacNowScreenText::Shelf agentShelf(
      const MacNowModel::AgentShelf& shelf,
      const std::vector<MacAgentNoticeSettingsModel::NoticeLine>& notices) const;
  MacNowScreenText::Shelf unassignedShelf(const MacNowPileList& piles, bool isSearchIncomplete) const;

  /// When something was, for use within a sentence: "yesterday" from midnight on.
  std::string timeText(Date date) const;
  /// A line that tells of this moment.
  MacNowScreenText::Line line(std::string text, Date date) const;
  std::string searchIncompleteNote() const;

 private:
  using Shelf = MacNowScreenText::Shelf;
  using Line = MacNowScreenText::Line;

  Shelf withStatus(Shelf shelf, const MacAgentNoticeSettingsModel::AgentRow& row) const;
  Shelf withNotices(Shelf shelf, const std::vector<MacAgentNoticeSettingsModel::NoticeLine>& notices) const;
  Shelf withPiles(Shelf shelf, const MacNowPileList& piles) const;
  MacNowScreenText::Pile pile(const StoragePile& pile, const std::set<AgentKind>& coworkers) const;
  Line workedLine(Date lastCalled) const;
  Line noticeLine(const MacNowNoticeSummary& summary) const;
  std::optional<std::string> detail(const MacAgentNoticeSettingsModel::NoticeLine& notice) const;
  std::vector<std::string> notes(const MacNowModel::AgentShelf& shelf) const;
  std::optional<std::string> pilesNote(const MacNowModel::AgentShelf& shelf) const;
  std::string maybeInUseNote() const;
  MacNowScreenText::ConnectionControl connectionControl(
      const MacAgentNoticeSettingsModel::AgentRow& row) const;
};
