#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Path.h"

/// One line of the machine's process table.
struct RunningProcess {
  int id = 0;
  int parentId = 0;
  std::string name;  ///< The program's short name: bytes of any kind.

  /// More of a name the system doesn't know.
  static constexpr std::size_t longestName = 15;

  static std::optional<RunningProcess> find(int id);
  /// All of them, by number. Nothing when the table can't be read.
  static std::optional<std::vector<RunningProcess>> all();
  /// Those of this user.
  static std::vector<RunningProcess> own();
  /// Reads the text of "/proc/<id>/stat". One that has ended and only waits for its parent to notice is
  /// running no more.
  static std::optional<RunningProcess> parse(std::string_view text);

  bool operator==(const RunningProcess&) const = default;
};

/// The bytes of memory that are the process's own, those in swap included: what would come free with
/// its end. Files and memory that it shares with others don't count.
std::optional<std::int64_t> memoryFootprint(int processId);
/// Reads the text of "/proc/<id>/status".
std::optional<std::int64_t> parseMemoryFootprint(std::string_view text);

/// Where this user's processes are at work.
struct PlacesInUse {
  /// The folders they are in, what they run, have open and have mapped, and whatever their command lines
  /// could name, since that alone tells which script an interpreter runs.
  std::set<Path> places;
  /// The folders of those that wait for connections.
  std::set<Path> foldersOfServers;

  static PlacesInUse now();
};

/// A desktop application of this user that is running.
struct RunningApplication {
  int processId = 0;
  std::string name;        ///< That of its first process.
  std::string identifier;  ///< As in the name of its desktop file: "org.gnome.TextEditor".

  /// By process number. Knows what the desktop has started as an application of its own, which GNOME,
  /// KDE and Flatpak do; it can't tell which one is in front.
  static std::vector<RunningApplication> all();

  bool operator==(const RunningApplication&) const = default;
};

/// The application's identifier in the text of "/proc/<id>/cgroup".
std::optional<std::string> parseApplicationIdentifier(std::string_view text);
