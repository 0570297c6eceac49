#include "AutoClean/AutoCleanStore.h"

#include <fmt/format.h>

#include "foundation/HostFolders.h"
#include "foundation/Log.h"
#include "foundation/RecordFile.h"

namespace {

constexpr std::int64_t currentSchemaVersion = 1;
constexpr double stateLockTimeout = 5;

/// Keeps what lies there at `aside`, if that is given.
std::expected<void, AutoCleanStoreError> write(const Path& file, Json value,
                                               const std::optional<Path>& aside = std::nullopt) {
  const auto failure = [](const FileError& error) {
    return std::unexpected(AutoCleanStoreError{AutoCleanStoreError::failed, error});
  };
  (*value.object())["schemaVersion"] = currentSchemaVersion;
  const auto text = value.write({.pretty = true});
  if (!text) return failure({EINVAL, file});
  if (const auto made = files::makeFolders(file.parent()); !made) return failure(made.error());
  const auto written = aside ? files::writeSettingAside(file, *text, *aside) : files::write(file, *text);
  if (!written) return failure(written.error());
  return {};
}

}  // namespace

std::string AutoCleanStoreError::text() const {
  if (kind == failed) return "NSPOSIXErrorDomain " + std::to_string(cause.code);
  return "AutoCleanStoreError " + std::to_string(std::to_underlying(kind));
}

void logStateWriteFailure(std::string_view step, std::string_view consequence,
                          const AutoCleanStoreError& error) {
  Log("AutoClean")
      .error(fmt::format("auto-clean state write failed at {} ({}); {}", step, error.text(), consequence));
}

std::optional<AutoCleanStore> AutoCleanStore::applicationSupport() {
  const auto ownData = HostFolders().ownData();
  if (!ownData) return std::nullopt;
  return AutoCleanStore{*ownData / "AutoClean"};
}

std::optional<AutoCleanConfig> AutoCleanStore::loadConfig() const {
  // Settings of a later version are read as turned off.
  return loadRecord<AutoCleanConfig>(configFile());
}

std::optional<AutoCleanState> AutoCleanStore::loadState() const {
  return loadRecord<AutoCleanState>(stateFile());
}

std::expected<void, AutoCleanStoreError> AutoCleanStore::saveConfig(const AutoCleanConfig& config) const {
  const auto stored = loadConfig();
  if (!stored) return std::unexpected(AutoCleanStoreError{AutoCleanStoreError::unreadableFileInPlace});
  const Path aside(configFile().bytes() + ".partly-unreadable-" + Date::now().fileStamp());
  return write(configFile(), toJson(config.normalized()),
               stored->wasPartlyUnreadable ? std::optional(aside) : std::nullopt);
}

std::expected<void, AutoCleanStoreError> AutoCleanStore::updateState(
    const std::function<bool(AutoCleanState&)>& change) const {
  const auto failure = [](AutoCleanStoreError::Kind kind, const FileError& cause = {}) {
    return std::unexpected(AutoCleanStoreError{kind, cause});
  };
  const auto text = files::read(stateFile());
  auto state = recordIn<AutoCleanState>(text);
  if (!state) return failure(AutoCleanStoreError::unreadableFileInPlace);
  if (const auto made = files::makeFolders(directory); !made)
    return failure(AutoCleanStoreError::failed, made.error());
  const auto lock = FileLock::take(directory / "lock", stateLockTimeout);
  if (!lock) return failure(AutoCleanStoreError::stateLockUnavailable, lock.error());

  // Others may have written since. It can be long, and to take it apart takes most of the time.
  if (const auto latest = files::read(stateFile()); latest != text) state = recordIn<AutoCleanState>(latest);
  if (!state) return failure(AutoCleanStoreError::unreadableFileInPlace);
  if (!change(*state)) return failure(AutoCleanStoreError::refused);
  return write(stateFile(), toJson(*state));
}

std::expected<FileLock, FileError> AutoCleanStore::takeRunLock(double seconds) const {
  return FileLock::take(directory / "run-lock", seconds);
}
