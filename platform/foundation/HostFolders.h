#pragma once

#include <array>
#include <optional>
#include <string>

#include "foundation/Enumeration.h"
#include "foundation/Path.h"

enum class UserFolder { desktop, documents, downloads, movies, music, pictures };
constexpr auto enumNames(UserFolder) {
  return caseNames("Desktop", "Documents", "Downloads", "Videos", "Music", "Pictures");
}

/// Where this host keeps a user's things. Asking creates nothing.
class HostFolders {
 public:
  /// Those of whoever runs the program: the home is HOME, as tests set it, else that of the user
  /// database.
  HostFolders();
  /// Those in a home folder, be it this user's or another.
  explicit HostFolders(const Path& home);

  /// The home of whoever runs the program, as it's called. Asks no disk.
  static Path namedHome();
  /// With all links resolved, so that what lies below it can be compared with it.
  const Path& home() const { return home_; }

  /// The folder for what Pebblo remembers, "~/.local/share/Tidewell", and the file with its settings,
  /// "~/.config/com.veltmark.Tidewell.json". Agents start the hook in other environments than the desktop's,
  /// so no XDG variable counts here. Nothing when the home folder isn't there.
  std::optional<Path> ownData() const;
  Path ownSettings() const;

  /// Where the desktop looks for settings ("~/.config", with the autostart entries) and for data
  /// ("~/.local/share", with the Trash), and where its programs keep their caches ("~/.cache"; where that is
  /// a link to a larger disk, the folder it leads to).
  const Path& desktopSettings() const { return desktopSettings_; }
  const Path& desktopData() const { return desktopData_; }
  const Path& desktopCaches() const { return desktopCaches_; }

  /// Where something is that usually lies at this place below the home: ".cache/pip" is elsewhere once the
  /// user has moved the desktop's folders.
  Path actualPlace(std::string_view usualPlace) const;
  /// The other way round: the path as it would be had nobody moved them.
  Path usualPlace(const Path& path) const;

  /// The folder under the name the desktop gives it ("~/Bilder"), else under its English one. Where that is a
  /// link to a larger disk, the folder it leads to.
  Path operator[](UserFolder folder) const;

  /// The path as people read it, with "~" for the home folder: "~/notes.txt".
  std::string abbreviated(const Path& path) const;

  /// Whether `path` lies on a disk that comes and goes, or where temporary things are cleared away, so that
  /// nobody should count on it. What is in the home stays, wherever that lies.
  bool isPassing(const Path& path) const;

  /// For files that need not outlive the program.
  static Path temporary();

 private:
  struct DesktopFolder {
    Path usual;
    Path actual;
  };
  std::array<DesktopFolder, 3> desktopFolders() const;
  Path ownPlace(std::string_view place, std::string_view earlierPlace) const;
  Path namedFolder(UserFolder folder) const;

  Path home_;
  Path desktopSettings_;
  Path desktopData_;
  Path desktopCaches_;
};
