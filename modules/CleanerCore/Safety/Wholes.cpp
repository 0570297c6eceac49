#include "CleanerCore/Safety/Wholes.h"

#include <algorithm>
#include <array>
#include <span>

#include "CleanerCore/Safety/NamePattern.h"
#include "CleanerCore/Safety/Repositories.h"
#include "foundation/Files.h"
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

/// Files that people have nowhere else. No folder goes that holds one.
constexpr std::string_view precious[] = {
    // Volumes of backups: Duplicity, which is behind GNOME's "Backups", Duplicati, dar; WhatsApp's.
    "duplicity-full*", "duplicity-inc*", "duplicity-new*", "duplicati-*.dblock.*", "duplicati-*.dindex.*",
    "duplicati-*.dlist.*", "*.dar", "*.db.crypt*",
    // Keys to encrypted folders and to money; the passwords of Firefox and their key.
    "gocryptfs.conf", "masterkey.cryptomator*", "wallet.dat", "logins.json", "key4.db",
    // VeraCrypt's containers, which keep their old date though people work in them. Mail.
    "*.hc", "*.pst", "*.mbox",
    // What people have noted of their photos and papers: digiKam, Lightroom, Zotero.
    "digikam4.db", "*.lrcat", "zotero.sqlite"};

/// Disks and the memory of virtual machines; what puts a recording of Audacity together. Sources in some
/// languages are called like them.
constexpr std::string_view otherPieces[] = {"*.vhd", "*.avhdx", "*.vmem", "*.aup"};

/// What opens machines, letters, password safes and accounts, or takes a key back; at the end codes for those
/// who have lost their phone. Programs bring many keys along, to try themselves out.
constexpr std::string_view keys[] = {"id_rsa*",
                                     "id_dsa*",
                                     "id_ecdsa*",
                                     "id_ed25519*",
                                     "*.key",
                                     "*.keyx",
                                     "*.pem",
                                     "*.ppk",
                                     "*.p8",
                                     "*.p12",
                                     "*.pfx",
                                     "*.jks",
                                     "*.age",
                                     "*.asc",
                                     "*.gpg",
                                     "*.rev",
                                     "*.ovpn",
                                     "wg*.conf",
                                     "*recovery-codes*",
                                     "*backup_codes*",
                                     "Backup-codes-*"};
/// Slides and encrypted archives are called like keys, and are larger.
constexpr std::int64_t mostBytesOfKey = 64 * 1024;

/// QEMU's disks, LUKS, and mailboxes of one file.
constexpr std::string_view beginningsOfWholes[] = {"QFI\xfb", "LUKS\xba\xbe", "From "};
/// Only such large files are read, and of those only what may be anything, going by the name: a disk that
/// turns needs a moment for each.
constexpr std::int64_t leastBytesToRead = 100 << 20;
constexpr std::string_view namesThatSayNothing[] = {"*.img", "*.raw"};

/// One of them is enough. None of these is a file that people get by itself, and that then lies among their
/// other downloads.
constexpr std::string_view marksOfWorkplaces[] = {
    // Sources, by what builds them.
    "Makefile*", "configure", "CMakeLists.txt", "meson.build", "package.json", "composer.json", "Cargo.toml",
    "go.mod", "setup.py", "pyproject.toml", "pom.xml", "build.gradle*", "*.sln",
    // Environments of Python. Books of Calibre, papers of Zotero.
    "pyvenv.cfg", "metadata.opf", "zotero.sqlite"};

/// What programs add to a file's name to call another one beside it: the latest changes to a database, which
/// may be of today while the database itself is old, and the index of a mailbox.
constexpr std::string_view companions[] = {"-wal", "-shm", "-journal", ".msf"};

bool holdAny(const FolderNames& names, std::span<const std::string_view> patterns) {
  return std::ranges::any_of(names, [&](std::string_view name) { return matchesAny(name, patterns); });
}

bool holdAllOfOne(const FolderNames& names, std::span<const Marks> lines) {
  const auto liesThere = [&](std::string_view mark) {
    return mark.empty()
           || std::ranges::any_of(names, [&](const char* name) { return matchesPattern(name, mark); });
  };
  return std::ranges::any_of(lines,
                             [&](const Marks& marks) { return std::ranges::all_of(marks, liesThere); });
}

std::string firstBytes(const Path& path, const FileStatus& seen) {
  std::array<char, 16> bytes;
  const auto file = files::openUnchanged(path, seen);
  const auto count = file ? files::readAt(*file, 0, bytes) : std::unexpected(file.error());
  return {bytes.data(), count.value_or(0)};
}

/// All kinds of things lie there, whatever one of them is called.
bool isUserFolder(const Path& folder) {
  const HostFolders home;
  return std::ranges::any_of(allCases<UserFolder>(), [&](UserFolder each) { return home[each] == folder; });
}

}  // namespace

bool isWhole(const FolderNames& names) {
  return holdAllOfOne(names, marksOfWholes);
}

bool isWhole(const FolderWalk::Entry& file) {
  const std::string_view name = file.name();
  const bool mayBeAnything = !name.contains('.') || matchesAny(name, namesThatSayNothing);
  if (!mayBeAnything || !file.status().isFile() || file.status().size < leastBytesToRead) return false;
  const std::string bytes = firstBytes(file.path(), file.status());
  return std::ranges::any_of(beginningsOfWholes,
                             [&](std::string_view beginning) { return bytes.starts_with(beginning); });
}

bool holdsWhole(const FolderNames& names) {
  return isWhole(names) || holdAny(names, precious);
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

bool PiecesOfWholes::hold(const FolderWalk::Entry& item) const {
  const std::string_view name = item.name();
  return withCompanions_.contains(name) || matchesAny(name, precious) || matchesAny(name, otherPieces)
         || (item.status().isFile() && item.status().size <= mostBytesOfKey && matchesAny(name, keys))
         || isWhole(item);
}

bool isWorkplace(const FolderNames& names) {
  return Repositories::areMarkedBy(names) || holdAny(names, marksOfWorkplaces);
}
