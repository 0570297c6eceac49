#pragma once

#include <map>
#include <set>

#include "AgentSpaceNotice/Notice/AgentKind.h"
#include "AutoClean/BuildOutputSurvey.h"

/// What a card shows of the piles that were found: the first few, and the sum of all that can be cleared.
/// Nothing counts in it that may hold people's own files.
struct MacNowPileList {
  std::vector<StoragePile> visible = {};
  std::int64_t hiddenCount = 0;
  std::int64_t placeCount = 0;                         ///< The visible and the hidden ones.
  std::optional<std::int64_t> minimumTotalBytes = {};  ///< Nothing when no size is known.
  bool hasOnlyExactSizes = true;
  bool hasWorkspaceBuildOutput = false;
  /// By the path of a pile of this list: which other agents worked there.
  std::map<std::string, std::set<AgentKind>> sharedWith = {};
  /// On whose cards the piles stand that this agent worked on as well.
  std::set<AgentKind> handedOffTo = {};

  /// The largest ones are visible.
  static MacNowPileList of(std::vector<StoragePile> piles,
                           const std::map<std::string, std::set<AgentKind>>& sharedWith = {},
                           std::set<AgentKind> handedOffTo = {});

  bool operator==(const MacNowPileList&) const = default;
};
