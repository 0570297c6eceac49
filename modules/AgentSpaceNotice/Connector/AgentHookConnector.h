#pragma once

#include <expected>
#include <string>
#include <vector>

#include "AgentSpaceNotice/Connector/AgentConnectionStatus.h"
#include "AgentSpaceNotice/Connector/AgentHookConnectorError.h"
#include "AgentSpaceNotice/Connector/AgentHookPlan.h"
#include "AgentSpaceNotice/Connector/HookAddition.h"
#include "AgentSpaceNotice/Connector/HookChange.h"

/// Connects the notice tool to AI coding agents through their own settings files.
///
/// Changing one takes two steps, so that its owner sees the exact change first:
///
///     auto plan = connector.planConnect(AgentHookTarget(AgentKind::codex, home));
///     if (plan && plan->writesFile() && ownerAgrees(*plan)) connector.apply(*plan);
///
/// What isn't ours in such a file stays as it was. A file that can't be understood is never touched.
class AgentHookConnector {
 public:
  /// `toolPath` is where the agents will find the notice tool.
  explicit AgentHookConnector(Path toolPath) : toolPath_(std::move(toolPath)) {}

  AgentConnectionStatus status(const AgentHookTarget& target) const;

  /// A plan to put our entries in, in place of old ones.
  std::expected<AgentHookPlan, AgentHookConnectorError> planConnect(const AgentHookTarget& target) const;
  /// A plan to take our entries out, from wherever the app runs.
  std::expected<AgentHookPlan, AgentHookConnectorError> planDisconnect(const AgentHookTarget& target) const;

  /// Carries a plan out, after copying the old file. Fails with `changedSincePlanned`, and writes
  /// nothing, when the settings file is no longer what it was.
  static std::expected<void, AgentHookConnectorError> apply(const AgentHookPlan& plan);

  /// The entries as JSON, for people who add them by hand.
  std::expected<std::string, AgentHookConnectorError> manualSnippet(AgentKind agent) const;
  /// A sentence for an agent's own instructions that tells it about the tool.
  std::expected<std::string, AgentHookConnectorError> agentInstructionText() const;

  /// The entries that connect `agent`.
  std::expected<std::vector<HookAddition>, AgentHookConnectorError> additions(AgentKind agent) const;

 private:
  bool isSuitableAppLocation() const;
  bool isSafeToolPath() const;
  AgentConnectionStatus statusOfEntries(const std::vector<OurHookEntry>& entries, AgentKind agent) const;

  Path toolPath_;
};
