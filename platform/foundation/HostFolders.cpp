/*
 * Works out where a user's folders are: the home, the desktop's folders for settings, data and
 * caches, our own files, and folders such as the one for documents. The constructor fixes the home
 * and the desktop's three, and the other members build on these. What depends on files, such as
 * `ownPlace` and `namedFolder`, is looked up on the disk at each call.
 */
#include "foundation/HostFolders.h"

#include <algorithm>
#include <cstdlib>
#include <unistd.h>
#include <vector>

#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/Parts.h"
#include "foundation/UserEntry.h"

namespace {

/// The value of a variable that must be an absolute path to count.
std::optional<Path> pathFromEnvironment(const char* name) {
  const char* value = std::getenv(name);
  if (!value || *value != '/') return std::nullopt;
  return Path(value).standardized();
}

std::string_view settingName(UserFolder folder) {
  // In the order of `UserFolder`, whose value is the index; a new one there needs its name at the
  // same position here.
  constexpr std::string_view names[] = {"XDG_DESKTOP_DIR", "XDG_DOCUMENTS_DIR", "XDG_DOWNLOAD_DIR",
                                        "XDG_VIDEOS_DIR",  "XDG_MUSIC_DIR",     "XDG_PICTURES_DIR"};
  return names[static_cast<size_t>(folder)];
}

/// The text between the quotes of `name="text"`, if `line` is such a line.
std::optional<std::string> quotedValue(std::string_view line, std::string_view name) {
  // In a blank line nothing is found, and the huge position that this gives must be cut to the
  // length before it is removed.
  line.remove_prefix(std::min(line.find_first_not_of(" \t"), line.size()));
  if (!line.starts_with(name)) return std::nullopt;
  line.remove_prefix(name.size());
  if (!line.starts_with("=\"")) return std::nullopt;
  std::string value;
  // Starts after `="`. A backslash gives way to the character after it, so `a\"b"` yields `a"b`;
  // without a closing quote the value goes to the end of the line.
  for (size_t at = 2; at < line.size() && line[at] != '"'; ++at) {
    if (line[at] == '\\' && at + 1 < line.size()) ++at;
    value += line[at];
  }
  return value;
}

/// The place that `path`, which `before` holds, has in `after`.
Path movedBetween(const Path& before, const Path& after, const Path& path) {
  const auto below = before.relativeName(path);
  return below ? after / *below : after;
}

}  // namespace

Path HostFolders::namedHome() {
  if (auto home = pathFromEnvironment("HOME")) return *std::move(home);
  const auto home = userEntry(getuid(), &passwd::pw_dir);
  // The name that Debian gives to the home of users without one.
  return Path(home && home->starts_with('/') ? *home : "/nonexistent").standardized();
}

HostFolders::HostFolders() : HostFolders(namedHome()) {}

HostFolders::HostFolders(const Path& home)
    : home_(files::resolvingLinks(home)),
      desktopSettings_(home_ / ".config"),
      desktopData_(home_ / ".local/share"),
      desktopCaches_(files::resolvingLinks(home_ / ".cache")) {
  // The variables speak of the home that this process was given, so for any other home the usual
  // places stay. Both sides have their links resolved, or one home spelled in two ways would count
  // as two.
  if (home_ != files::resolvingLinks(namedHome())) return;
  if (auto folder = pathFromEnvironment("XDG_CONFIG_HOME")) desktopSettings_ = *std::move(folder);
  if (auto folder = pathFromEnvironment("XDG_DATA_HOME")) desktopData_ = *std::move(folder);
  if (auto folder = pathFromEnvironment("XDG_CACHE_HOME")) desktopCaches_ = files::resolvingLinks(*folder);
}

std::array<HostFolders::DesktopFolder, 3> HostFolders::desktopFolders() const {
  return {{{home_ / ".config", desktopSettings_},
           {home_ / ".local/share", desktopData_},
           {home_ / ".cache", desktopCaches_}}};
}

// With XDG_CONFIG_HOME set to "/cfg", ".config/app" gives "/cfg/app"; `usualPlace` leads from
// there back to ".config/app" in the home.
Path HostFolders::actualPlace(std::string_view usualPlace) const {
  const Path path = home_ / usualPlace;
  for (const auto& [usual, actual] : desktopFolders())
    if (usual.holds(path)) return movedBetween(usual, actual, path);
  return path;
}

Path HostFolders::usualPlace(const Path& path) const {
  for (const auto& [usual, actual] : desktopFolders())
    if (actual.holds(path)) return movedBetween(actual, usual, path);
  return path;
}

/// The first versions put everything below "~/Library". What lies there stays in use.
Path HostFolders::ownPlace(std::string_view place, std::string_view earlierPlace) const {
  const Path earlier = home_ / earlierPlace;
  return itemExists(earlier) ? earlier : home_ / place;
}

std::optional<Path> HostFolders::ownData() const {
  // Without a home there is no answer, so that callers don't create one by making folders in it.
  if (!folderExists(home_)) return std::nullopt;
  return ownPlace(".local/share/Tidewell", "Library/Application Support/Tidewell");
}

Path HostFolders::ownSettings() const {
  return ownPlace(".config/com.veltmark.Tidewell.json", "Library/Preferences/com.veltmark.Tidewell.json");
}

Path HostFolders::operator[](UserFolder folder) const {
  const Path named = namedFolder(folder);
  Path actual = files::resolvingLinks(named);
  // A link may lead to the home itself or to a folder above it. Then the name is kept, as
  // otherwise the whole home would count as this one folder.
  return actual.holds(home_) ? named : actual;
}

Path HostFolders::namedFolder(UserFolder folder) const {
  const Path usual = home_ / rawValue(folder);
  const Path file = files::resolvingLinks(desktopSettings_ / "user-dirs.dirs");
  const auto settings = files::read(file, 1024 * 1024);
  if (!settings) return usual;

  std::optional<std::string> value;
  // Goes through all lines, so the last setting of a name wins.
  for (const std::string_view line : partsOf(*settings, "\n"))
    if (auto found = quotedValue(line, settingName(folder))) value = std::move(found);
  if (!value) return usual;
  // Only this form is expanded. A bare "$HOME" is no absolute path and ends as the usual folder,
  // and so does "$HOME/", which comes out as the home itself.
  constexpr std::string_view home = "$HOME/";
  const Path set =
      (value->starts_with(home) ? home_ / value->substr(home.size()) : Path(*value)).standardized();
  // For "no such folder" the desktop writes the home folder itself.
  return set.isAbsolute() && !set.holds(home_) ? set : usual;
}

std::string HostFolders::abbreviated(const Path& path) const {
  if (path == home_) return "~";
  if (const auto below = home_.relativeName(path)) return "~/" + Path(std::string(*below)).display();
  return path.display();
}

bool HostFolders::isPassing(const Path& path) const {
  constexpr const char* places[] = {"/media", "/mnt", "/run", "/tmp", "/var/tmp", "/dev/shm"};
  const Path standardized = path.standardized();
  // What lies in the home is never passing, even when the home is "/mnt/me"; that folder itself
  // is, since `strictlyHolds` leaves it out.
  return !home_.strictlyHolds(standardized)
         && std::ranges::any_of(places, [&](const char* place) { return Path(place).holds(standardized); });
}

Path HostFolders::temporary() {
  return pathFromEnvironment("TMPDIR").value_or(Path("/tmp"));
}
