#include "CleanerCore/Safety/Wholes.h"

#include <algorithm>
#include <array>
#include <span>

#include "CleanerCore/Safety/NamePattern.h"
#include "foundation/HostFolders.h"

namespace {

/// A folder with all names of one line in it is a whole; "*" is any text. Names that people give to their own
/// things as well need others beside them.
using Marks = std::array<std::string_view, 4>;
constexpr Marks marksOfWholes[] = {
    // Backups: Borg, restic, rdiff-backup, Kopia, Duplicacy, Back In Time, Clonezilla, those of phones and
    // tablets, and Time Machine's.
    {"hints.*", "index.*", "data", "config"},
    {"keys", "snapshots", "index", "data"},
    {"rdiff-backup-data"},
    {"kopia.repository.f"},
    {"chunks", "snapshots", "config"},
    {"backup", "info", "fileinfo.bz2"},
    {"clonezilla-img"},
    {"Manifest.plist", "Status.plist"},
    {"bands", "Info.plist"},
    // Encrypted folders: gocryptfs, Cryptomator, CryFS, EncFS. People are told to keep a copy of the first
    // two's settings elsewhere.
    {"gocryptfs.conf", "gocryptfs.diriv"},
    {"vault.cryptomator", "d"},
    {"masterkey.cryptomator", "d"},
    {"cryfs.config"},
    {".encfs6.xml"},
    // Repositories that people push to: git, Subversion.
    {"HEAD", "objects", "refs"},
    {"format", "db", "hooks", "locks"},
    // Databases: PostgreSQL, MariaDB, MongoDB, LevelDB and RocksDB, Bitcoin.
    {"PG_VERSION"},
    {"ibdata1"},
    {"WiredTiger"},
    {"CURRENT", "LOCK", "LOG"},
    {"blocks", "chainstate"},
    // Profiles of Firefox, Thunderbird, Chromium and what is built on them; mail.
    {"prefs.js", "compatibility.ini"},
    {"Preferences", "Login Data"},
    {"cur", "new", "tmp"},
    // Virtual machines that have run: VirtualBox, VMware.
    {"*.vbox", "Logs"},
    {"*.vmx", "*.vmdk"},
    // Recordings: Ardour, Audacity before its third version. Worlds of Minecraft.
    {"*.ardour", "interchange"},
    {"d00"},
    {"level.dat", "session.lock"}};

/// Of backups: Duplicity, which is behind GNOME's "Backups", and Duplicati.
constexpr std::string_view volumes[] = {"duplicity-full*",      "duplicity-inc*",
                                        "duplicity-new*",       "duplicati-*.dblock.*",
                                        "duplicati-*.dindex.*", "duplicati-*.dlist.*"};

constexpr std::string_view otherPieces[] = {
    // Keys to other machines, to encrypted folders and to money; the passwords of Firefox and their key.
    "*.pem", "*.ppk", "id_rsa", "id_ed25519", "gocryptfs.conf", "masterkey.cryptomator*", "wallet.dat",
    "logins.json", "key4.db",
    // VeraCrypt's containers, which keep their old date though people work in them.
    "*.hc",
    // Mail; disks and the memory of virtual machines; what puts a recording of Audacity together.
    "*.pst", "*.mbox", "*.vhd", "*.avhdx", "*.vmem", "*.aup"};

/// What programs add to a file's name to call another one beside it: the latest changes to a database, which
/// may be of today while the database itself is old, and the index of a mailbox.
constexpr std::string_view companions[] = {"-wal", "-shm", "-journal", ".msf"};

bool fitsAny(std::string_view name, std::span<const std::string_view> patterns) {
  return std::ranges::any_of(patterns,
                             [&](std::string_view pattern) { return matchesPattern(name, pattern); });
}

/// All kinds of things lie there, whatever one of them is called.
bool isUserFolder(const Path& folder) {
  const HostFolders home;
  return std::ranges::any_of(allCases<UserFolder>(), [&](UserFolder each) { return home[each] == folder; });
}

}  // namespace

bool isWhole(const FolderNames& names) {
  const auto liesThere = [&](std::string_view mark) {
    return mark.empty()
           || std::ranges::any_of(names, [&](const char* name) { return matchesPattern(name, mark); });
  };
  return std::ranges::any_of(marksOfWholes,
                             [&](const Marks& marks) { return std::ranges::all_of(marks, liesThere); });
}

bool holdsWhole(const FolderNames& names) {
  return isWhole(names)
         || std::ranges::any_of(names, [](std::string_view name) { return fitsAny(name, volumes); });
}

bool isInWhole(const Path& folder) {
  const Path home = HostFolders().home();
  for (Path step = folder; !step.holds(home); step = step.parent())
    if (const auto names = FolderNames::in(step); names && isWhole(*names) && !isUserFolder(step))
      return true;
  return false;
}

PiecesOfWholes::PiecesOfWholes(const FolderNames& names) {
  for (const std::string_view name : names)
    for (const std::string_view companion : companions) {
      if (!name.ends_with(companion)) continue;
      const std::string_view file = name.substr(0, name.size() - companion.size());
      if (std::ranges::find(names, file) == names.end()) continue;
      withCompanions_.emplace(file);
      withCompanions_.emplace(name);
    }
}

bool PiecesOfWholes::hold(std::string_view name) const {
  return withCompanions_.contains(name) || fitsAny(name, volumes) || fitsAny(name, otherPieces);
}
