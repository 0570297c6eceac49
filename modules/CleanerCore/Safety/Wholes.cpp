#include "CleanerCore/Safety/Wholes.h"

#include <algorithm>
#include <array>

#include "CleanerCore/Safety/NamePattern.h"
#include "foundation/HostFolders.h"

namespace {

/// A folder with all names of one line in it is a whole; "*" is any text.
using Marks = std::array<std::string_view, 3>;
constexpr Marks marksOfWholes[] = {
    // Backups: Borg, restic, rdiff-backup, Kopia, Duplicacy, and those of phones and tablets.
    {"hints.*", "data", "config"},
    {"keys", "snapshots", "index"},
    {"rdiff-backup-data"},
    {"kopia.repository.f"},
    {"chunks", "snapshots", "config"},
    {"Manifest.plist", "Status.plist"},
    // Encrypted folders: gocryptfs, Cryptomator, CryFS, EncFS.
    {"gocryptfs.conf"},
    {"vault.cryptomator"},
    {"masterkey.cryptomator"},
    {"cryfs.config"},
    {".encfs6.xml"},
    // Repositories that people push to: git, Subversion.
    {"HEAD", "objects", "refs"},
    {"db", "hooks", "locks"},
    // Databases: PostgreSQL, MariaDB, MongoDB, LevelDB and RocksDB.
    {"PG_VERSION"},
    {"ibdata1"},
    {"WiredTiger"},
    {"CURRENT", "LOCK", "LOG"},
    // Profiles of Firefox, Thunderbird, Chromium and what is built on them; mail.
    {"prefs.js", "compatibility.ini"},
    {"Preferences", "Login Data"},
    {"cur", "new", "tmp"},
    // Virtual machines: VirtualBox, VMware.
    {"*.vbox"},
    {"*.vmx"}};

constexpr std::string_view piecesByName[] = {
    // Backups: Duplicity, which is behind GNOME's "Backups", and Duplicati.
    "duplicity-full*", "duplicity-inc*", "duplicity-new*", "duplicati-*.dblock.*", "duplicati-*.dindex.*",
    "duplicati-*.dlist.*",
    // The passwords of Firefox and their key.
    "logins.json", "key4.db",
    // Mail, and the memory of virtual machines.
    "*.pst", "*.mbox", "*.vmem"};

/// What programs add to a file's name to call another one beside it: the latest changes to a database, which
/// may be of today while the database itself is old, and the index of a mailbox.
constexpr std::string_view companions[] = {"-wal", "-shm", "-journal", ".msf"};

}  // namespace

bool isWhole(const FolderNames& names) {
  const auto liesThere = [&](std::string_view mark) {
    return mark.empty()
           || std::ranges::any_of(names, [&](const char* name) { return matchesPattern(name, mark); });
  };
  return std::ranges::any_of(marksOfWholes,
                             [&](const Marks& marks) { return std::ranges::all_of(marks, liesThere); });
}

bool isInWhole(const Path& folder) {
  const Path home = HostFolders().home();
  for (Path step = folder; !step.holds(home); step = step.parent())
    if (const auto names = FolderNames::in(step); names && isWhole(*names)) return true;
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
  const auto isCalledLike = [&](std::string_view pattern) { return matchesPattern(name, pattern); };
  return withCompanions_.contains(name) || std::ranges::any_of(piecesByName, isCalledLike);
}
