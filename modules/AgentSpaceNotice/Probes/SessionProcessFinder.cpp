#include "AgentSpaceNotice/Probes/SessionProcessFinder.h"

#include <algorithm>
#include <array>
#include <tuple>
#include <unordered_map>
#include <unordered_set>

namespace {

bool isShell(const RunningProcess& process) {
  constexpr std::array<std::string_view, 5> names = {"sh", "bash", "zsh", "dash", "fish"};
  return std::ranges::find(names, process.name) != names.end();
}

/// A process may call itself anything, an instruction to the agent included.
std::string plainName(std::string_view name) {
  constexpr size_t longest = 32;
  std::string plain;
  for (const char letter : name) {
    const bool isPlain = (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z')
                         || (letter >= '0' && letter <= '9') || std::string_view("._-+").contains(letter);
    if (isPlain && plain.size() < longest) plain += letter;
  }
  return plain.empty() ? "(unnamed)" : plain;
}

}  // namespace

std::optional<std::int32_t> SessionProcessFinder::agentProcessID(
    std::int32_t toolID, const std::function<std::optional<RunningProcess>(std::int32_t)>& entry) {
  const auto parentOf = [&](const RunningProcess& process) {
    return process.parentId > 1 ? entry(process.parentId) : std::nullopt;
  };
  const auto tool = entry(toolID);
  auto agent = tool ? parentOf(*tool) : std::nullopt;
  if (agent && isShell(*agent)) agent = parentOf(*agent);
  // Which of several shells the agent started can't be told.
  if (!agent || isShell(*agent)) return std::nullopt;
  return agent->id;
}

std::vector<RunningProcess> SessionProcessFinder::sessionProcesses(std::int32_t agentID, std::int32_t toolID,
                                                                   const std::vector<RunningProcess>& table) {
  std::unordered_map<std::int32_t, std::int32_t> parents;
  std::unordered_map<std::int32_t, std::vector<const RunningProcess*>> children;
  for (const RunningProcess& process : table) {
    parents.emplace(process.id, process.parentId);
    children[process.parentId].push_back(&process);
  }

  // The tool and the shells that lead to it. The table was read piece by piece, so it may hold a loop.
  std::unordered_set<std::int32_t> ownChain;
  for (std::int32_t id = toolID; id != agentID && id > 1 && ownChain.insert(id).second;) {
    const auto parent = parents.find(id);
    if (parent == parents.end()) break;
    id = parent->second;
  }

  std::vector<const RunningProcess*> open;
  std::ranges::copy_if(children[agentID], std::back_inserter(open),
                       [](const RunningProcess* child) { return isShell(*child); });
  std::unordered_set<std::int32_t> visited = {agentID, toolID};
  std::vector<RunningProcess> found;
  while (!open.empty()) {
    const RunningProcess& process = *open.back();
    open.pop_back();
    if (!visited.insert(process.id).second) continue;
    const auto& below = children[process.id];
    open.insert(open.end(), below.begin(), below.end());
    if (!ownChain.contains(process.id)) found.push_back(process);
  }
  return found;
}

SessionProcessSurvey SessionProcessFinder::measure(
    const std::vector<RunningProcess>& processes,
    const std::function<std::optional<std::int64_t>(std::int32_t)>& footprint) {
  SessionProcessSurvey survey;
  for (const RunningProcess& process : processes) {
    if (const auto bytes = footprint(process.id)) {
      survey.measuredProcesses.push_back({process.id, plainName(process.name), *bytes});
    } else {
      ++survey.unmeasuredCount;
    }
  }
  std::ranges::sort(survey.measuredProcesses, [](const MeasuredProcess& left, const MeasuredProcess& right) {
    return std::tie(right.bytes, left.pid) < std::tie(left.bytes, right.pid);
  });
  return survey;
}
