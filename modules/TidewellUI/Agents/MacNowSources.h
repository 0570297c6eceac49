#pragma once

#include <functional>

#include "AgentSpaceNotice/Notice/NoticeStorage.h"
#include "AgentSpaceNotice/Probes/SessionTempFinder.h"
#include "AutoClean/AutoCleanStore.h"
#include "TidewellUI/Agents/MacNowPileList.h"

/// What lies in the folders where agents worked.
struct MeasuredPiles {
  struct OfAgent {
    MacNowPileList piles = {};
    bool hasSearchedFolders = false;
    bool isSearchIncomplete = false;
  };
  std::map<AgentKind, OfAgent> byAgent = {};  ///< Every agent is in it.
  MacNowPileList unassigned = {};
  bool isUnassignedIncomplete = false;
  bool isFolderListTruncated = false;
};

/// Where the agents' page looks for piles.
struct MacNowSources {
  /// Only the last ones of more folders are measured.
  static constexpr std::int64_t folderLimit = 30;

  std::optional<AutoCleanStore> autoClean;  ///< Knows folders from long ago.
  std::function<BuildOutputSurvey(const std::vector<Path>&)> surveyBuildOutputs;
  SessionTempFinder sessionTemp;

  static MacNowSources live();

  /// Walks folders and asks git, which takes its time: not for the main thread.
  MeasuredPiles measure(const NoticeState& remembered, const std::set<AgentKind>& agentsWithCards,
                        Date now) const;

 private:
  std::vector<StoragePile> scratchFolders(const std::vector<SessionTrace>& traces, Date now) const;
};
