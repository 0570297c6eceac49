#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "CleanerCore/Model/CleanupCategory.h"
#include "foundation/HostFolders.h"
#include "foundation/RunningProcess.h"

/// Where a program keeps something that can be had again.
struct StoragePlace {
  /// The item as it usually lies below the home folder: ".cache/mozilla". In its last name "*" stands for any
  /// text, so ".npm/_logs/*" is each item in a folder.
  std::string_view place;
  std::string_view program;       ///< As people call it.
  std::string_view command = {};  ///< With which the program clears the place itself.
  /// The processes that have the place open, with "*" for any text. Of a long name the system knows 15 bytes.
  std::array<std::string_view, 2> processes = {};
  /// What the place is called, if not after the program. People don't read it: rows show the file's own name
  /// and `program`.
  std::string_view name = {};
  /// Its parts may go one by one. They do when one of them is protected: a place is never offered with such a
  /// thing in it.
  bool isDivisible = false;
  bool isChosenByHand = false;  ///< Never from the start, whatever its category.
  bool isOfSession = false;     ///< The desktop session writes to it for as long as it lasts.

  /// Whether one of the user's processes has it open.
  bool isOpenIn(const std::vector<RunningProcess>& running) const;
};

/// The tables of such places. To add one, find the table of its kind and say in its line why it may go: the
/// program's own documentation does, or the program was tried without it.
namespace StoragePlaces {

/// The places of a category; none for those that have rules of their own.
std::span<const StoragePlace> of(CleanupCategory category);

/// The caches of programs that are built on a browser, such as chats and editors. They lie in the program's
/// own folder below "~/.config", beside its settings and logins, and the folder is called after the program.
/// The first of them tells such a folder from all others.
inline constexpr std::string_view browserCaches[] = {"Code Cache", "Cache", "GPUCache", "CachedData",
                                                     "CachedExtensionVSIXs"};
inline constexpr std::string_view gameCaches[] = {"shadercache"};

/// Caches that sandboxed apps have among their data, where the same programs have them without a sandbox. All
/// else there is protected.
struct AmongAppData {
  std::string_view folder;  ///< As it lies in the app's own folder; "*" is any name.
  std::span<const std::string_view> caches;
};
inline constexpr AmongAppData flatpakData[] = {{"config/*", browserCaches},
                                               {"data/Steam/steamapps", gameCaches},
                                               {".local/share/Steam/steamapps", gameCaches}};
inline constexpr AmongAppData snapData[] = {{"common/.config/*", browserCaches},
                                            {"*/.config/*", browserCaches},  // By revision.
                                            {"common/.local/share/Steam/steamapps", gameCaches}};

/// Whose the item is that a scan found: "pip" for "~/.cache/pip" and for what lies directly in
/// "~/Library/Caches/pip", "~/.cache" for what nobody is known to own there. With a category, only its own
/// places count.
std::optional<std::string> programOf(const Path& item, std::optional<CleanupCategory> category = {});

/// Whether a log of this very name lies directly in the home folder. Nothing else there may be cleaned up.
bool isLogInHome(std::string_view name);

/// Whether it's one of the logs to which the desktop session writes for as long as it lasts.
bool isLogOfSession(const Path& item);

/// Whether a program runs now that has the item open.
bool isOpenNow(const Path& item);

/// The place behind a folder of developers' tools, if its program has a command to clear it. The folder is
/// called as measurements call it: "~/.cache/pip".
std::optional<StoragePlace> clearedByCommand(std::string_view folder);

/// Whether it is, or lies in, one of the folders where sandboxed apps keep all that is theirs.
bool isInAppContainers(const Path& path, const HostFolders& folders = HostFolders());

}  // namespace StoragePlaces
