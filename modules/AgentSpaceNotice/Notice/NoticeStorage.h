#pragma once

#include <expected>
#include <functional>
#include <optional>
#include <vector>

#include "AgentSpaceNotice/Notice/NoticeConfig.h"
#include "AgentSpaceNotice/Notice/NoticeRecord.h"
#include "AgentSpaceNotice/Notice/SessionTrace.h"
#include "foundation/FileError.h"

/// An entry of the state file that this version doesn't understand. It is kept as it stands.
struct PreservedStateElement {
  Json json;
  std::optional<Date> date;

  bool operator==(const PreservedStateElement&) const = default;
};

/// What `state.json` holds.
struct NoticeState {
  std::vector<SessionTrace> traces = {};
  std::vector<NoticeRecord> records = {};
  std::vector<PreservedStateElement> preservedSessions = {};
  std::vector<PreservedStateElement> preservedNotices = {};

  /// Nothing when the text is no state document.
  static std::optional<NoticeState> parse(std::string_view text);
  Json toJson() const;

  /// Drops sessions not seen for a day, notices older than thirty days, and all but the newest 200 notices.
  void dropOutdated(Date now);

  bool operator==(const NoticeState&) const = default;
};

/// The folder that the notice tool and the app share. The app writes the settings in it, the tool the state,
/// and both read both. Readers need no lock, since files are replaced whole.
///
/// Agents must be told of a full disk, and are told nothing that can't be recorded. So a reserve lies beside
/// the state, which is given up for a record when there is no other room.
struct NoticeStorage {
  Path directory;
  /// Whether an update may start afresh where `state.json` is a file that can't be read.
  bool replacesUnreadableState = false;

  /// "~/.local/share/Tidewell/AgentNotice"; nothing for a user without a home folder.
  static std::optional<Path> defaultDirectory();

  /// The settings; the defaults when there are none or they can't be read.
  NoticeConfig loadConfig() const;
  /// The settings, or the defaults when there are none. Nothing when they can't be read.
  std::optional<NoticeConfig> loadConfigIfReadable() const;
  /// Fails when something other than a regular file lies in the way.
  std::expected<void, FileError> saveConfig(const NoticeConfig& config) const;

  enum class Unusable { missing, unreadable, notRegularFile };
  std::expected<NoticeState, Unusable> loadState() const;
  std::vector<SessionTrace> loadTraces() const { return loadState().value_or(NoticeState()).traces; }
  std::vector<NoticeRecord> loadRecords() const { return loadState().value_or(NoticeState()).records; }

  /// Whether an update could start from what `loadState` gave.
  bool mayUpdate(const std::expected<NoticeState, Unusable>& state) const;

  /// Whether a state could be written just now: not on a full disk, nor where the user may not write. Costs
  /// little beside a search that would be in vain.
  bool hasRoom() const;

  /// Reads the state under the lock, lets `step` change it, and writes it. True when it was written.
  ///
  /// Waits at most `lockTimeout` seconds for the lock, and calls `step` only with it. Where the state may not
  /// be replaced, not even the folder is made.
  bool updateState(
      Date now, double lockTimeout,
      const std::function<void(std::vector<SessionTrace>&, std::vector<NoticeRecord>&)>& step) const;

 private:
  Path stateFile() const { return directory / "state.json"; }
  Path reserveFile() const { return directory / "reserve"; }
  bool writeState(std::string_view text) const;
  /// Makes the reserve larger than `needed`, if it isn't and there is room.
  void keepReserve(std::int64_t needed) const;
  void giveUpReserve(std::int64_t bytes) const;
};
