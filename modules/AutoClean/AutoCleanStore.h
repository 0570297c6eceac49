#pragma once

#include <functional>
#include <string>

#include "AutoClean/AutoCleanState.h"
#include "foundation/FileError.h"
#include "foundation/FileLock.h"

/// Why settings or state were not written. What was stored before stays as it is.
struct AutoCleanStoreError {
  enum class Kind {
    unreadableFileInPlace,  ///< Something is there that this program can't read, so it isn't replaced.
    stateLockUnavailable,   ///< Another one held the lock for too long.
    refused,                ///< The change didn't want to be written.
    failed,                 ///< The system refused; see `cause`.
  };
  using enum Kind;

  Kind kind;
  FileError cause = {};

  /// For the log, without paths: "AutoCleanStoreError 1".
  std::string text() const;

  bool operator==(const AutoCleanStoreError&) const = default;
};

/// Logs that the state could not be written in a step of automatic cleanup, and what follows from it.
void logStateWriteFailure(std::string_view step, std::string_view consequence,
                          const AutoCleanStoreError& error);

/// Keeps the settings and the state of automatic cleanup, each in a file of its own.
///
/// Every call reads the disk anew and may come from any thread and process. Files are replaced whole, so
/// readers need no lock. One that can't be read is never overwritten, moved or mended: automatic cleanup
/// rests until somebody has seen to it.
struct AutoCleanStore {
  Path directory;

  /// "~/.local/share/Tidewell/AutoClean"; nothing for a user without a home folder.
  static std::optional<AutoCleanStore> applicationSupport();

  Path configFile() const { return directory / "config.json"; }
  Path stateFile() const { return directory / "state.json"; }

  /// The settings, or the defaults when there are none. Nothing when they can't be read.
  std::optional<AutoCleanConfig> loadConfig() const;
  /// The state, or an empty one. Nothing when it can't be read.
  std::optional<AutoCleanState> loadState() const;
  bool hasUnreadableFile() const { return !loadConfig() || !loadState(); }

  /// Keeps settings beside the new ones that were damaged or of a later version: they may name folders that
  /// the user wants left alone. Only one thread changes settings, so there is no lock for them.
  std::expected<void, AutoCleanStoreError> saveConfig(const AutoCleanConfig& config) const;

  /// Reads the state under its lock, lets `change` work on it, and writes it when that returns true.
  std::expected<void, AutoCleanStoreError> updateState(
      const std::function<bool(AutoCleanState&)>& change) const;

  /// The right to run a cleanup, which only one at a time has. Waits for it at most `seconds`.
  /// Whoever holds it may update the state; never ask for it within an update.
  std::expected<FileLock, FileError> takeRunLock(double seconds) const;
};
