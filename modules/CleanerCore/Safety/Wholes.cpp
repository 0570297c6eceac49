#include "CleanerCore/Safety/Wholes.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <span>
#include <vector>

#include "CleanerCore/Safety/KeyNames.h"
#include "CleanerCore/Safety/Repositories.h"
#include "foundation/Files.h"
#include "foundation/HostFolders.h"
#include "foundation/Volume.h"
#include "text/Texts.h"

namespace {

/// A folder with all names of one line in it is a whole; "*" is any text. Names that people give to their own
/// things as well need others beside them.
using Marks = std::array<std::string_view, 4>;
constexpr Marks marksOfWholes[] = {
    // Backups: Borg, restic, rdiff-backup, Kopia, Duplicacy, Back In Time, rsnapshot, which deletes the
    // oldest by itself, Clonezilla, those of phones and tablets, and Time Machine's.
    {"hints.*", "index.*", "data", "config"},
    {"keys", "snapshots", "index", "data"},
    {"rdiff-backup-data"},
    {"kopia.repository.f"},
    {"chunks", "snapshots", "config"},
    {"backup", "info", "fileinfo.bz2"},
    {"hourly.0"},
    {"daily.0"},
    {"alpha.0"},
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
    // Databases: PostgreSQL, MariaDB, MongoDB, LevelDB and RocksDB, Bitcoin, Lucene, which is behind
    // Elasticsearch.
    {"PG_VERSION"},
    {"ibdata1"},
    {"WiredTiger"},
    {"CURRENT", "LOCK", "LOG"},
    {"blocks", "chainstate"},
    {"segments_*", "write.lock"},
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

// The names below are in lower case, and so is what is held against them.

/// Files that people have nowhere else, beside keys. No folder goes that holds one.
constexpr NamePatterns precious = {
    // Volumes of backups: Duplicity, which is behind GNOME's "Backups", Duplicati, dar; WhatsApp's.
    "duplicity-full*", "duplicity-inc*", "duplicity-new*", "duplicati-*.dblock.*", "duplicati-*.dindex.*",
    "duplicati-*.dlist.*", "*.dar", "*.db.crypt*",
    // VeraCrypt's containers, which keep their old date though people work in them. Mail.
    "*.hc", "*.pst", "*.olm", "*.mbox",
    // What people have noted of their photos, books and papers: digiKam, Lightroom, Capture One, Calibre,
    // Zotero.
    "digikam4.db", "*.lrcat", "*.lrcat-data", "*.cocatalogdb", "*.cosessiondb", "metadata.db",
    "zotero.sqlite"};

/// Disks and the memory of virtual machines; what puts a recording of Audacity together. Sources in some
/// languages are called like them.
constexpr NamePatterns otherPieces = {"*.vhd", "*.avhdx", "*.vmem", "*.aup"};

/// Slides and encrypted archives are called like keys, and are larger.
constexpr std::int64_t mostBytesOfKey = 64 * 1024;
/// People have a few. Where most files have no ending, and there are more, a program has called them so.
constexpr size_t mostKeysWithoutEnding = 100;

/// How disks of virtual machines, encrypted ones, mailboxes, password safes and keys begin, whatever people
/// call them.
constexpr NamePatterns beginnings = {
    // QEMU's disks, VMware's, VirtualBox's, Hyper-V's. LUKS, also the copy of its beginning.
    "QFI\xfb*", "KDMV*", "<<< * Disk Image >>>*", "vhdxfile*", "conectix*", "LUKS\xba\xbe*",
    // Mailboxes, also Outlook's. Databases of Redis. KeePass, with its keys.
    "From *", "!BDN*", "REDIS0*", "\x03\xd9\xa2\x9a*", "<?xml*<KeyFile>*",
    // Keys of OpenSSH, OpenSSL and GnuPG, and what they have locked, but no signatures; PuTTY, age,
    // WireGuard; wallets of Electrum, locked and open.
    "-----BEGIN * KEY*", "-----BEGIN PGP MESSAGE*", "PuTTY-User-Key-File-*", "AGE-SECRET-KEY-*",
    "# created: *", "[Interface]*", "QklFM*", "{*\"addr_history\"*"};
/// Only what may be anything is read, since a disk that turns needs a moment for each file: what has no
/// ending or one of these …
constexpr NamePatterns namesThatSayNothing = {"*.img", "*.raw",  "*.bak",    "*.old",
                                              "*.asc", "*.conf", "*key*.txt"};
/// … but no smaller ones in a folder that goes as a whole, since programs have thousands of them …
constexpr std::int64_t leastBytesOfWhole = 1 << 20;
/// … and what is large, unless it's of a kind of which people have hundreds.
constexpr std::int64_t leastBytesToRead = 100 << 20;
constexpr NamePatterns kindsOfMany = {"*.mp4", "*.mkv", "*.avi",  "*.mov", "*.webm", "*.m4v",
                                      "*.mpg", "*.ts",  "*.m2ts", "*.mts", "*.wmv",  "*.vob",
                                      "*.zip", "*.7z",  "*.rar",  "*.gz",  "*.xz",   "*.iso"};

/// Plain disks that people made for a virtual machine have no beginning of their own. They are of whole
/// gigabytes, and those that one downloads aren't.
constexpr std::int64_t bytesOfPlainDisks = 1 << 30;
constexpr NamePatterns imagesOnOthers = {"*.qcow2", "*.img"};

/// Environments of Python and Conda, programs of Node.js. Books as Calibre sorts them, papers of Zotero.
constexpr Marks marksOfWorkplaces[] = {{"pyvenv.cfg", "bin"},
                                       {"conda-meta"},
                                       {"node_modules"},
                                       {"metadata.opf", "cover.jpg"},
                                       {"zotero.sqlite", "storage"}};

/// One of them lies where sources do, with another one or one of those below …
constexpr NamePatterns buildFiles = {
    ".gitignore",  ".gitattributes", ".github",       "makefile",       "makefile.am",  "makefile.in",
    "makefile.pl", "gnumakefile",    "configure",     "configure.ac",   "configure.in", "cmakelists.txt",
    "meson.build", "build.xml",      "build.gradle*", "build.sbt",      "package.json", "composer.json",
    "cargo.toml",  "go.mod",         "setup.py",      "pyproject.toml", "pom.xml",      "*.sln",
    "*.csproj",    "*.cabal",        "gemfile",       "rakefile",       "description"};
constexpr NamePatterns sources = {"readme*", "license*", "copying*", "src",    "lib",  "*.py",
                                  "*.js",    "*.c",      "*.cpp",    "*.java", "*.tex"};
/// … but all of them also stray among other downloads, which are mostly of these kinds. Sources have few of
/// them, and rather pictures.
constexpr NamePatterns kindsOfDownloads = {
    "*.pdf", "*.doc*", "*.xls*", "*.ppt*", "*.odt",      "*.ods", "*.odp", "*.epub", "*.mp3",
    "*.m4a", "*.flac", "*.wav",  "*.mp4",  "*.mkv",      "*.mov", "*.avi", "*.webm", "*.exe",
    "*.msi", "*.deb",  "*.rpm",  "*.run",  "*.appimage", "*.dmg", "*.iso", "*.img",  "*.zip",
    "*.7z",  "*.rar",  "*.gz",   "*.xz",   "*.bz2",      "*.tgz"};
constexpr NamePatterns kindsOfPictures = {"*.jpg", "*.jpeg", "*.heic", "*.png", "*.gif", "*.webp", "*.svg"};

/// What programs add to a file's name to call another one beside it: the latest changes to a database, which
/// may be of today while the database itself is old; the index of a mailbox; the keys to a wallet of Monero.
constexpr std::string_view companions[] = {"-wal", "-shm", "-journal", ".msf", ".keys"};

bool isPrecious(std::string_view lowercasedName) {
  return precious.match(lowercasedName) || KeyNames::ofPeople.match(lowercasedName);
}

/// Tells whether a name, in whatever letter case, is what one of them says.
auto isOneOf(const NamePatterns& patterns) {
  return [&patterns](std::string_view name) { return patterns.match(lowercased(name)); };
}

size_t countOf(const FolderNames& names, const NamePatterns& patterns) {
  return static_cast<size_t>(std::ranges::count_if(names, isOneOf(patterns)));
}

/// Kinds of folders, each known by names of which all lie there.
class FolderKinds {
 public:
  constexpr explicit FolderKinds(std::span<const Marks> kinds) : kinds_(kinds) {
    for (const Marks& marks : kinds) firstMarks_.add(marks.front());
  }

  bool holdOneWith(const FolderNames& names) const {
    // In nearly all folders none does.
    if (std::ranges::none_of(names, [this](const char* name) { return firstMarks_.match(name); }))
      return false;
    const auto liesThere = [&](std::string_view mark) {
      return mark.empty()
             || std::ranges::any_of(names, [&](const char* name) { return matchesPattern(name, mark); });
    };
    return std::ranges::any_of(kinds_,
                               [&](const Marks& marks) { return std::ranges::all_of(marks, liesThere); });
  }

 private:
  std::span<const Marks> kinds_;
  NamePatterns firstMarks_ = {};
};
constexpr FolderKinds wholes(marksOfWholes), workplaces(marksOfWorkplaces);

/// Those from `offset` on; fewer at the file's end.
std::expected<std::string, FileError> bytesOf(const Path& path, const FileStatus& seen, std::uint64_t offset,
                                              size_t length) {
  if (const auto volume = Volume::holding(path); volume && !volume->givesPieces)
    return std::unexpected(FileError{EOPNOTSUPP, path});
  return files::readPart(path, seen, offset, length);
}

bool mayBeAnything(std::string_view name) {
  return !name.contains('.') || namesThatSayNothing.match(name);
}

/// Whether nothing tells the bytes from chance, as in VeraCrypt's containers and in the keys that KeePassXC
/// and people make for encrypted disks. Other files begin by saying what they are, or repeat themselves; only
/// gzip's soon go on like that.
bool areRandom(std::string_view bytes) {
  std::bitset<256> different;
  for (const char byte : bytes) different.set(static_cast<unsigned char>(byte));
  return bytes.size() >= 32 && 10 * different.count() > 7 * bytes.size() && !bytes.starts_with("\x1f\x8b");
}

/// What can't be read may be one as well.
bool beginsLikeOne(const FolderWalk::Entry& file) {
  const auto beginning = bytesOf(file.path(), file.status(), 0, 64);
  return !beginning || beginnings.match(*beginning)
         || (areRandom(*beginning) && mayBeAnything(lowercased(file.name())));
}

/// The image on which one of QEMU's is built. That one holds only what has changed since.
std::optional<Path> baseOf(const Path& image) {
  const auto status = FileStatus::of(image);
  const std::string header = status ? bytesOf(image, *status, 0, 20).value_or("") : "";
  if (header.size() < 20 || !header.starts_with("QFI\xfb")) return std::nullopt;
  const auto number = [&](size_t offset, size_t length) {
    std::uint64_t value = 0;
    for (const char byte : header.substr(offset, length))
      value = value << 8 | static_cast<unsigned char>(byte);
    return value;
  };
  constexpr std::uint64_t longestName = 1023;
  const auto name = bytesOf(image, *status, number(8, 8), std::min(number(16, 4), longestName));
  if (!name || name->empty()) return std::nullopt;
  return (name->starts_with('/') ? Path(*name) : image.parent() / *name).standardized();
}

/// All kinds of things lie there, whatever one of them is called.
bool isUserFolder(const Path& folder) {
  const HostFolders home;
  return std::ranges::any_of(allCases<UserFolder>(), [&](UserFolder each) { return home[each] == folder; });
}

}  // namespace

bool isWhole(const FolderNames& names) {
  return wholes.holdOneWith(names);
}

bool isWhole(const FolderWalk::Entry& file) {
  const std::int64_t size = file.status().size;
  if (!file.status().isFile() || size < leastBytesOfWhole) return false;
  const std::string name = lowercased(file.name());
  if (!mayBeAnything(name))
    return size >= leastBytesToRead && !kindsOfMany.match(name) && beginsLikeOne(file);
  return size % bytesOfPlainDisks == 0 || beginsLikeOne(file);
}

bool holdsWhole(const FolderNames& names) {
  return isWhole(names)
         || std::ranges::any_of(names, [](const char* name) { return isPrecious(lowercased(name)); });
}

bool isInWhole(const Path& folder) {
  const Path home = HostFolders().home();
  for (Path step = folder; !step.holds(home); step = step.parent())
    if (const auto names = FolderNames::in(step); names && isWhole(*names) && !isUserFolder(step))
      return true;
  return false;
}

PiecesOfWholes::PiecesOfWholes(const FolderWalk::Entry& itemAmongThem) {
  const FolderNames& names = itemAmongThem.namesAround();
  const Path folder = itemAmongThem.path().parent();
  const auto isBare = [](std::string_view name) { return !name.contains('.'); };
  const auto bare = static_cast<size_t>(std::ranges::count_if(names, isBare));
  areNamedByProgram_ = bare > mostKeysWithoutEnding && 2 * bare > names.size();
  std::vector<std::string> inLowercase;
  for (const std::string_view name : names) {
    inLowercase.push_back(lowercased(name));
    if (!imagesOnOthers.match(inLowercase.back())) continue;
    if (const auto base = baseOf(folder / name); base && base->parent() == folder)
      withCompanions_.insert(lowercased(base->name()));
  }
  std::ranges::sort(inLowercase);
  for (const std::string& name : inLowercase)
    for (const std::string_view companion : companions) {
      if (!name.ends_with(companion)) continue;
      std::string file = name.substr(0, name.size() - companion.size());
      if (!std::ranges::binary_search(inLowercase, file)) continue;
      withCompanions_.insert(std::move(file));
      withCompanions_.insert(name);
    }
}

bool PiecesOfWholes::hold(std::string_view name) const {
  const std::string lowercase = lowercased(name);
  return withCompanions_.contains(lowercase) || isPrecious(lowercase) || otherPieces.match(lowercase);
}

bool PiecesOfWholes::holdForItsContent(const FolderWalk::Entry& file) const {
  const std::int64_t size = file.status().size;
  if (size >= leastBytesOfWhole) return isWhole(file);
  if (!file.status().isFile() || size == 0) return false;
  const std::string name = lowercased(file.name());
  return (size <= mostBytesOfKey && KeyNames::ofProgramsToo.match(name))
         || (!areNamedByProgram_ && mayBeAnything(name) && beginsLikeOne(file));
}

bool isWorkplace(const FolderNames& names) {
  if (Repositories::areMarkedBy(names) || workplaces.holdOneWith(names)) return true;
  const size_t buildFilesThere = countOf(names, buildFiles);
  return buildFilesThere > 0 && buildFilesThere + countOf(names, sources) > 1
         && 4 * countOf(names, kindsOfDownloads) + 2 * countOf(names, kindsOfPictures) <= names.size();
}
