#include "CleanerCore/Safety/SystemDataRootState.h"

#include "foundation/FileStatus.h"

std::optional<SystemDataRootState> SystemDataPaths::rootState(const Path& root,
                                                              const std::vector<Path>& trustedBases) {
  const Path end = root.standardized();
  Path step("/");
  for (const Path& each : trustedBases) {
    const Path base = each.standardized();
    if (base.holds(end) && base.bytes().size() > step.bytes().size()) step = base;
  }

  const auto way = step.relativeName(end);
  if (!way) return std::nullopt;
  const Path names((std::string(*way)));
  for (const std::string_view name : names.components()) {
    step = step / name;
    const auto status = FileStatus::of(step);
    if (!status)
      return status.error().isMissing() ? SystemDataRootState::missing : SystemDataRootState::unreadable;
    if (status->isLink()) return SystemDataRootState::symlinked;
  }
  return std::nullopt;
}
