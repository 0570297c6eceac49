#include "AgentSpaceNotice/Connector/AgentHookFileSnapshot.h"

#include "foundation/FileStatus.h"
#include "foundation/Files.h"

namespace {

constexpr std::uint32_t ownerMayWrite = 0200, permissionBits = 0777;

/// Nothing has this name. A path that runs through a file is another matter.
bool isMissing(const Path& path) {
  const auto status = FileStatus::of(path);
  return !status && status.error().code == ENOENT;
}

/// The folder that a missing settings file would lie in. Only Grok's, which is our own, may be
/// missing too.
std::optional<Path> resolvedFolder(const AgentHookTarget& target) {
  const Path folder = target.settingsFile.parent();
  if (auto real = files::realPath(folder)) return *real;
  if (!isMissing(folder) || folder.parent().standardized() != target.configDirectory.standardized())
    return std::nullopt;
  const auto real = files::realPath(target.configDirectory);
  if (!real) return std::nullopt;
  return *real / folder.name();
}

std::optional<AgentHookFileSnapshot> readSnapshot(const AgentHookTarget& target) {
  if (isMissing(target.settingsFile)) {
    const auto folder = resolvedFolder(target);
    if (!folder) return std::nullopt;
    return AgentHookFileSnapshot{*folder / target.settingsFile.name()};
  }
  auto file = files::realPath(target.settingsFile);
  if (!file) return std::nullopt;
  const auto opened = files::openToRead(*file);
  if (!opened) return std::nullopt;
  const auto status = FileStatus::ofDescriptor(opened->get());
  auto contents = files::readToEnd(*opened, maximumSettingsSize);
  if (!status || !contents) return std::nullopt;
  return AgentHookFileSnapshot{
      .resolvedFile = *std::move(file),
      .contents = *std::move(contents),
      .permissions = status->permissions & permissionBits,
      .isRewritable = (status->permissions & ownerMayWrite) && status->linkCount == 1 && status->isOwn(),
  };
}

}  // namespace

std::expected<AgentHookFileSnapshot, AgentHookConnectorError> AgentHookFileSnapshot::of(
    const AgentHookTarget& target) {
  auto snapshot = readSnapshot(target);
  if (!snapshot) return std::unexpected(AgentHookConnectorError::unparsable);
  return *std::move(snapshot);
}
