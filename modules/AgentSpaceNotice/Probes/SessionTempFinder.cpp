#include "AgentSpaceNotice/Probes/SessionTempFinder.h"

#include "AgentSpaceNotice/Probes/DisplayablePath.h"
#include "AgentSpaceNotice/Probes/LargeItems.h"
#include "foundation/FolderNames.h"

namespace {

constexpr double neededToBegin = 0.3;  ///< Seconds.
constexpr size_t mostProjects = 200;

/// A UUID as the agent writes it, and nothing that leads out of a folder.
bool isSessionIdentifier(std::string_view text) {
  constexpr std::string_view form = "xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx";
  return std::ranges::equal(text, form, [](char byte, char expected) {
    if (expected == '-') return byte == '-';
    return (byte >= '0' && byte <= '9') || (byte >= 'a' && byte <= 'f');
  });
}

/// Nothing when the folder can't be read.
std::optional<std::vector<std::string>> sortedNamesIn(const Path& folder) {
  const auto names = FolderNames::in(folder);
  if (!names) return std::nullopt;
  std::vector<std::string> sorted(names->begin(), names->end());
  std::ranges::sort(sorted);
  return sorted;
}

/// Whether nobody but the user can have put things into the folder.
bool isPrivateFolder(const Path& path, std::uint32_t userID) {
  const auto status = FileStatus::of(path);
  return status && status->isFolder() && status->owner == userID && (status->permissions & 0022) == 0;
}

/// The scratchpad of the session, which one of the user's projects holds.
std::optional<Path> findScratchpad(const SessionTempFinder& finder, std::string_view sessionID,
                                   Date deadline) {
  const Path user = finder.root / ("claude-" + std::to_string(finder.userID));
  if (!isPrivateFolder(user, finder.userID)) return std::nullopt;
  const auto projects = sortedNamesIn(user);
  if (!projects || projects->size() > mostProjects) return std::nullopt;
  std::optional<Path> project;
  for (const std::string& name : *projects) {
    if (finder.now() >= deadline) return std::nullopt;
    if (!FileStatus::of(user / name / sessionID)) continue;
    if (project) return std::nullopt;  // Which one is the session's can't be told.
    project = user / name;
  }
  if (!project) return std::nullopt;
  const Path session = *project / sessionID, scratchpad = session / "scratchpad";
  for (const Path& folder : {*project, session, scratchpad})
    if (!isPrivateFolder(folder, finder.userID)) return std::nullopt;
  return scratchpad;
}

}  // namespace

SessionTempSearch SessionTempFinder::search(std::string_view sessionID, const Path& workingFolder,
                                            Date deadline) const {
  if (!isSessionIdentifier(sessionID) || deadline - now() < neededToBegin) return {};
  const auto scratchpad = findScratchpad(*this, sessionID, deadline);
  if (!scratchpad) return {};
  const auto place = FileStatus::of(*scratchpad), work = FileStatus::followingLinks(workingFolder);
  if (!place || !work || place->device != work->device) return {};

  LargeItems<SessionTempEntry, &SessionTempEntry::path> large(minimumBytes);
  for (const std::string& name : sortedNamesIn(*scratchpad).value_or(std::vector<std::string>())) {
    if (now() >= deadline) {
      large.stopEarly();
      break;
    }
    const Path path = *scratchpad / name;
    if (!isDisplayablePath(path.bytes())) continue;
    const auto status = FileStatus::of(path);
    if (!status || status->owner != userID || !status->isOnVolumeOf(*place)) continue;
    FolderMeasurement measured;
    if (status->isFolder()) {
      measured = FolderMeasurement::measure(path, deadline, now);
    } else {
      measured.add(*status);
    }
    large.add(path.bytes(), measured);
  }
  const bool isComplete = large.isComplete();
  return {std::move(large).largest(limit), isComplete};
}
