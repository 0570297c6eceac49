#include "foundation/Volume.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <linux/btrfs.h>
#include <linux/magic.h>
#include <map>
#include <memory>
#include <mntent.h>
#include <mutex>
#include <optional>
#include <poll.h>
#include <set>
#include <sys/ioctl.h>
#include <sys/stat.h>
#include <sys/statfs.h>
#include <sys/statvfs.h>
#include <sys/sysmacros.h>
#include <unistd.h>
#include <vector>

#include "foundation/Descriptor.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/Parallel.h"
#include "foundation/Parts.h"
#include "foundation/SilentFolders.h"
#include "foundation/SystemText.h"

namespace {

/// File systems whose files lie on another machine, whatever their source looks like.
constexpr std::array<std::string_view, 14> remoteTypes = {
    "nfs",  "nfs4",  "cifs",      "smb3",           "smbfs",      "afs",        "ceph",
    "coda", "davfs", "glusterfs", "fuse.glusterfs", "fuse.sshfs", "fuse.davfs", "fuse.gvfsd-fuse"};

/// File systems that take names in any letter case.
constexpr std::array<std::string_view, 9> caseFoldingTypes = {"vfat", "msdos", "exfat", "hfs", "hfsplus",
                                                              "cifs", "smb3",  "smbfs", "affs"};

/// File systems with a single date for a file's content and for the file itself, which programs can set. So
/// do some of the programs behind "fuseblk".
constexpr std::array<std::string_view, 6> datelessTypes = {"vfat", "msdos", "exfat",
                                                           "hfs",  "affs",  "fuseblk"};

/// One line of the mount table.
struct Mount {
  std::string root = "/";  ///< The folder of the file system that is shown here.
  Path point = Path("/");
  std::string type = {};
  std::string source = {};
  std::string number = {};
  std::string device = {};   ///< "8:1".
  std::string options = {};  ///< Of the file system.

  bool isLocal() const {
    if (std::ranges::find(remoteTypes, type) != remoteTypes.end()) return false;
    // "user@host:folder": what such a file system is called is up to whoever wrote it.
    return !isProgram() || !source.contains(':');
  }
  bool isAutomatic() const { return type == "autofs"; }
  /// Whether each name in it is a disk of its own, which comes to be when somebody asks for it.
  bool holdsDisks() const {
    return type == "fuse.gvfsd-fuse" || (isAutomatic() && options.contains(",indirect"));
  }
  /// Whether a program answers for it, and not the system.
  bool isProgram() const { return type == "fuse" || type.starts_with("fuse."); }
  bool isDisk() const {
    return !isProgram() && (source.starts_with("/dev/") || type == "zfs" || type == "tmpfs");
  }
  /// Of Windows, or of Samba.
  bool isShare() const { return type == "cifs" || type == "smb3"; }
  bool tellsFilesApart() const {
    // Without that option the system makes up a number for each name on a share.
    return !isProgram() && (!isShare() || options.contains(",serverino"));
  }
  /// What lies behind a server is unknown.
  bool keepsChangeDates() const {
    return isDisk() && std::ranges::find(datelessTypes, type) == datelessTypes.end();
  }
  /// On disks of Windows, mounting says whose all of it is. The system's own driver keeps whom `chown` names,
  /// and for all other files does the same.
  bool keepsOwners() const { return !isDisk() || (keepsChangeDates() && type != "ntfs3"); }
  /// What shows a web address as a folder fetches a file before it opens it, and keeps it on the disk of this
  /// machine meanwhile.
  bool givesPieces() const { return !source.starts_with("http"); }
  bool mayNeverAnswer() const {
    // Not "fuseblk": that is a disk of this machine, which may have to start turning before it answers.
    return !isLocal() || isProgram() || (isAutomatic() && !holdsDisks());
  }
  bool isCaseSensitive() const { return std::ranges::find(caseFoldingTypes, type) == caseFoldingTypes.end(); }
};

/// 64-bit FNV-1a. Its results are stored in files: it can never change.
std::uint64_t stableHash(std::string_view text) {
  std::uint64_t hash = 0xcbf29ce484222325;
  for (const char byte : text) hash = (hash ^ static_cast<unsigned char>(byte)) * 0x100000001b3;
  return hash;
}

/// A line of the mount table: "36 35 98:0 /root /mount/point rw,noatime shared:1 - ext4 /dev/sda1 rw".
std::optional<Mount> readMount(std::string_view line) {
  const auto fields = partsOf(line, " ");
  const auto dash = std::find(fields.begin(), fields.end(), "-");
  if (fields.size() < 5 || fields.end() - dash < 3) return std::nullopt;
  return Mount{.root = unescaped(fields[3]),
               .point = Path(unescaped(fields[4])),
               .type = std::string(dash[1]),
               .source = unescaped(dash[2]),
               .number = std::string(fields[0]),
               .device = std::string(fields[2]),
               .options = std::string(fields.back())};
}

using Mounts = std::vector<Mount>;

/// The mount table, read anew whenever the system says that it has changed.
class MountTable {
 public:
  /// The same pointer for as long as nothing has changed.
  std::shared_ptr<const Mounts> now() {
    const std::lock_guard lock(mutex_);
    if (hasChanged()) {
      Mounts mounts;
      std::ifstream table(path);
      for (std::string line; std::getline(table, line);)
        if (auto mount = readMount(line)) mounts.push_back(*std::move(mount));
      mounts_ = std::make_shared<const Mounts>(std::move(mounts));
    }
    return mounts_;
  }

 private:
  static constexpr const char* path = "/proc/self/mountinfo";

  bool hasChanged() {
    // After a fork both processes would share the open table, and one would take the news from the other.
    if (!table_.isOpen() || owner_ != getpid()) {
      // As an entry: a path would have to be looked up here first.
      table_ = Descriptor::openEntry(path, AT_FDCWD, O_RDONLY).value_or(Descriptor());
      owner_ = getpid();
      return true;
    }
    pollfd change = {table_.get(), POLLPRI, 0};
    return poll(&change, 1, 0) != 0;
  }

  std::mutex mutex_;
  Descriptor table_;
  pid_t owner_ = 0;
  std::shared_ptr<const Mounts> mounts_;
};

std::shared_ptr<const Mounts> currentMounts() {
  static MountTable& table = *new MountTable;
  return table.now();
}

/// As the system writes the number of a device: "8:1".
std::string numbersOf(std::uint64_t device) {
  return std::to_string(major(device)) + ":" + std::to_string(minor(device));
}

/// The mount that `status` was reached through.
std::optional<Mount> findMount(const FileStatus& status, const Mounts& mounts) {
  const std::string device = numbersOf(status.device);
  const auto found = std::ranges::find_if(mounts, [&](const Mount& mount) {
    return status.mount ? mount.number == std::to_string(status.mount) : mount.device == device;
  });
  return found == mounts.end() ? std::nullopt : std::optional(*found);
}

/// The UUID of the file system on a disk, as a number.
std::optional<std::uint64_t> diskId(std::uint64_t device) {
  std::error_code error;
  for (const auto& link : std::filesystem::directory_iterator("/dev/disk/by-uuid", error)) {
    struct stat disk;
    if (stat(link.path().c_str(), &disk) == 0 && disk.st_rdev == device)
      return stableHash(link.path().filename().native());
  }
  return std::nullopt;
}

/// Whether the system takes the disk below `mount` for one that turns. It says so of some virtual ones, too.
bool isOnTurningDisk(const Mount& mount) {
  // The file system may have a device number of its own, which is no disk's.
  struct stat source;
  if (!mount.source.starts_with("/dev/") || stat(mount.source.c_str(), &source) != 0) return false;
  const Path disk("/sys/dev/block/" + numbersOf(source.st_rdev));
  const std::string answer = systemText(disk / "queue/rotational");
  return (answer.empty() ? systemText(disk / "../queue/rotational") : answer).starts_with('1');
}

std::uint64_t numberOf(const struct statfs& system, std::uint64_t device, const Mount& mount) {
  std::uint64_t id;
  static_assert(sizeof id == sizeof system.f_fsid);
  std::memcpy(&id, &system.f_fsid, sizeof id);
  // XFS, FAT and others answer with the device number, which depends on what else is plugged in.
  const std::uint64_t encodedDevice =
      (minor(device) & 0xff) | major(device) << 8 | (minor(device) & ~0xffU) << 12;
  // Samba makes part of it up from the dates of the shared folder, which change with what lies in there.
  if (id == 0 || id == encodedDevice || mount.isShare()) {
    if (!mount.isLocal() || mount.isProgram()) {
      id = stableHash(mount.source);
    } else {
      id = diskId(device).value_or(device);
    }
  }
  return mount.root == "/" ? id : id ^ stableHash(mount.root);
}

/// The volumes already looked up, until mounts have changed. Device and mount numbers are used again for the
/// next disk.
class KnownVolumes {
 public:
  std::optional<Volume> find(const FileStatus& status, const std::shared_ptr<const Mounts>& mounts) {
    const std::lock_guard lock(mutex_);
    if (std::exchange(mounts_, mounts) != mounts) volumes_.clear();
    const auto known = volumes_.find({status.device, status.mount});
    return known == volumes_.end() ? std::nullopt : std::optional(known->second);
  }

  void add(const FileStatus& status, const Volume& volume) {
    const std::lock_guard lock(mutex_);
    volumes_.insert_or_assign({status.device, status.mount}, volume);
  }

 private:
  std::mutex mutex_;
  std::shared_ptr<const Mounts> mounts_;
  std::map<std::pair<std::uint64_t, std::uint64_t>, Volume> volumes_;
};

VolumeSpace spaceOf(const struct statvfs& system) {
  const auto bytes = [&](fsblkcnt_t blocks) { return static_cast<std::int64_t>(blocks * system.f_frsize); };
  const std::int64_t free = bytes(system.f_bavail);
  return {.totalBytes = bytes(system.f_blocks),
          .freeBytes = free,
          .reservedBytes = std::max<std::int64_t>(bytes(system.f_bfree) - free, 0)};
}

}  // namespace

std::expected<Volume, FileError> Volume::holding(const Path& path) {
  const auto item = Descriptor::holding(path);
  if (!item) return std::unexpected(item.error());
  auto volume = holdingDescriptor(item->get());
  if (!volume) volume.error().path = path;
  return volume;
}

std::expected<Volume, FileError> Volume::around(Path place) {
  auto volume = holding(place);
  while (!volume && volume.error().isMissing() && place != place.parent())
    volume = holding(place = place.parent());
  return volume;
}

std::expected<Volume, FileError> Volume::holdingDescriptor(int descriptor) {
  const auto status = FileStatus::ofDescriptor(descriptor);
  return status ? holdingDescriptor(descriptor, *status) : std::unexpected(status.error());
}

std::expected<Volume, FileError> Volume::holdingDescriptor(int descriptor, const FileStatus& status) {
  static KnownVolumes& known = *new KnownVolumes;
  const auto mounts = currentMounts();
  if (auto volume = known.find(status, mounts)) return *std::move(volume);

  struct statfs system;
  if (fstatfs(descriptor, &system) != 0) return std::unexpected(FileError::last());
  const Mount mount = findMount(status, *mounts).value_or(Mount());
  Volume volume;
  volume.number = numberOf(system, status.device, mount);
  volume.mountPoint = mount.point;
  volume.name = volume.mountPoint.name();
  volume.device = mount.device;
  volume.isLocal = mount.isLocal();
  volume.isDisk = mount.isDisk();
  volume.tellsFilesApart = mount.tellsFilesApart();
  volume.keepsChangeDates = mount.keepsChangeDates();
  volume.keepsOwners = mount.keepsOwners();
  volume.isCaseSensitive = mount.isCaseSensitive();
  volume.isTurning = isOnTurningDisk(mount);
  volume.givesPieces = mount.givesPieces();
  known.add(status, volume);
  return volume;
}

std::vector<Path> mountPointsBelow(int folder) {
  const Path path = placeOf(folder);
  std::vector<Path> points;
  if (path.isEmpty()) return points;
  for (const Mount& mount : *currentMounts())
    if (const auto name = path.relativeName(mount.point)) points.emplace_back(std::string(*name));
  return points;
}

std::optional<std::string> doubtfulMountAt(const Path& place) {
  const auto mounts = currentMounts();
  // Of several in one place, the latest is what people see.
  const auto at = [&](const Path& point) {
    const auto found = std::ranges::find(mounts->rbegin(), mounts->rend(), point, &Mount::point);
    return found == mounts->rend() ? nullptr : &*found;
  };
  if (const Mount* mount = at(place))
    return mount->mayNeverAnswer() ? std::optional(mount->number) : std::nullopt;
  const Mount* around = at(place.parent());
  if (!around || !around->holdsDisks()) return std::nullopt;
  return around->number + "/" + std::string(place.name());
}

std::vector<Path> doubtfulMountPoints(const Path& path) {
  std::vector<Path> points;
  for (const Mount& mount : *currentMounts()) {
    if (!mount.point.holds(path)) continue;
    if (mount.mayNeverAnswer()) points.push_back(mount.point);
    const auto inside = mount.holdsDisks() ? mount.point.relativeName(path) : std::nullopt;
    if (inside) points.push_back(mount.point / inside->substr(0, inside->find('/')));
  }
  return points;
}

bool isDiskMissingAt(const Path& place) {
  const auto mounts = currentMounts();
  const auto isMounted = [&](const Path& point) {
    return std::ranges::find(*mounts, point, &Mount::point) != mounts->end();
  };
  const Path real = files::resolvingLinks(place);
  const std::unique_ptr<FILE, int (*)(FILE*)> table(setmntent("/etc/fstab", "re"), endmntent);
  mntent entry;
  std::array<char, 4096> line;
  while (table && getmntent_r(table.get(), &entry, line.data(), line.size())) {
    const Path named = Path(entry.mnt_dir).standardized();
    // Asked first, since what is mounted may never answer.
    if (!named.isAbsolute() || isMounted(named) || hasmntopt(&entry, MNTOPT_NOAUTO)) continue;
    const Path point = files::resolvingLinks(named);
    if (point.holds(real) && !isMounted(point)) return true;
  }
  return false;
}

std::set<std::string> otherDisksHolding(const std::set<Path>& places, const Path& home) {
  const auto mounts = currentMounts();
  const auto mountAround = [&](const Path& place) {
    const Mount* nearest = nullptr;
    // What is mounted later hides what was there before.
    for (const Mount& mount : *mounts)
      if (mount.point.holds(place) && (!nearest || nearest->point.holds(mount.point))) nearest = &mount;
    return nearest;
  };
  const Mount* const own = mountAround(home);
  std::set<std::string> names;
  for (const Path& place : places) {
    const Mount* const mount = mountAround(place);
    if (!own || !mount || mount->device == own->device) continue;
    // A folder of it that is shown elsewhere has another name.
    const auto whole = std::ranges::find_if(
        *mounts, [&](const Mount& each) { return each.device == mount->device && each.root == "/"; });
    names.emplace((whole == mounts->end() ? *mount : *whole).point.name());
  }
  return names;
}

std::string Volume::identifier() const {
  std::array<char, 16> digits;
  return {digits.data(), std::to_chars(digits.begin(), digits.end(), number, 16).ptr};
}

void settleChanges(const Path& folder) {
  if (const auto opened = Descriptor::openFolder(folder)) settleChanges(*opened);
}

bool settleChanges(const Descriptor& folder) {
  struct statfs system;
  if (fstatfs(folder.get(), &system) != 0) return false;
  // EINVAL comes from disks that can't be asked.
  if (system.f_type != BTRFS_SUPER_MAGIC) return fsync(folder.get()) == 0 || errno == EINVAL;
  // Unlike syncfs, this doesn't wait for all that other programs have yet to write.
  std::uint64_t transaction = 0;
  return ioctl(folder.get(), BTRFS_IOC_START_SYNC, &transaction) == 0
         && ioctl(folder.get(), BTRFS_IOC_WAIT_SYNC, &transaction) == 0;
}

void settleNames(const std::set<Path>& folders) {
  // Disks with a journal store those together that wait together; one by one, each would wait for all that
  // others have written meanwhile.
  constexpr size_t threads = 256;
  const std::vector<Path> all(folders.begin(), folders.end());
  inParallel(
      all.size(),
      [&](size_t index) {
        if (const auto folder = Descriptor::openFolder(all[index])) fsync(folder->get());
      },
      threads);
}

std::expected<VolumeSpace, FileError> VolumeSpace::at(const Path& path) {
  if (auto answer = expectAnswer(path, LastLink::followed); !answer)
    return std::unexpected(std::move(answer.error()));
  struct statvfs system;
  if (statvfs(path.c_str(), &system) != 0) return std::unexpected(FileError::last(path));
  return spaceOf(system);
}

VolumeSpace VolumeSpace::ofDisksHolding(const std::vector<Path>& places) {
  VolumeSpace sum;
  std::set<std::string> devices;
  for (const Path& place : places) {
    const auto item = Descriptor::holding(place);
    const auto volume = item ? Volume::holdingDescriptor(item->get()) : std::unexpected(item.error());
    struct statvfs system;
    if (!volume || !devices.insert(volume->device).second || fstatvfs(item->get(), &system) != 0) continue;
    const VolumeSpace space = spaceOf(system);
    sum.totalBytes += space.totalBytes;
    sum.freeBytes += space.freeBytes;
    sum.reservedBytes += space.reservedBytes;
  }
  return sum;
}
