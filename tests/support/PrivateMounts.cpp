#include "testsupport/PrivateMounts.h"

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstring>
#include <dirent.h>
#include <fcntl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <linux/fuse.h>
#include <sched.h>
#include <sys/ioctl.h>
#include <sys/mount.h>
#include <sys/prctl.h>
#include <sys/stat.h>
#include <unistd.h>

#include "foundation/ChildProcess.h"
#include "foundation/Descriptor.h"
#include "testsupport/Fork.h"
#include "testsupport/TestFolder.h"

namespace {

bool start() {
  return unshare(CLONE_NEWNS) == 0 && mount("none", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) == 0;
}

/// How a program answers what the system asks of the folder that it shows.
class Answers {
 public:
  explicit Answers(int connection) : connection_(connection) { prctl(PR_SET_PDEATHSIG, SIGKILL); }

  bool hear() {
    if (read(connection_, question_.data(), question_.size()) <= 0) return false;
    std::memcpy(&asked, question_.data(), sizeof asked);
    return true;
  }
  const char* words() const { return question_.data() + sizeof asked; }

  void fail(int error) const {
    give({.len = sizeof(fuse_out_header), .error = -error, .unique = asked.unique}, {});
  }
  template <class Body>
  void say(const Body& body) const {
    give({.len = sizeof(fuse_out_header) + sizeof body, .error = 0, .unique = asked.unique},
         {reinterpret_cast<const char*>(&body), sizeof body});
  }
  /// One of the names in a folder, and where to go on after it.
  void sayEntry(std::string_view name, std::uint64_t next) const {
    const fuse_dirent entry = {.ino = 1, .off = next, .namelen = static_cast<std::uint32_t>(name.size())};
    std::string body(reinterpret_cast<const char*>(&entry), FUSE_NAME_OFFSET);
    body += name;
    body.resize(FUSE_DIRENT_ALIGN(body.size()));
    give({.len = static_cast<std::uint32_t>(sizeof(fuse_out_header) + body.size()), .unique = asked.unique},
         body);
  }
  /// By which both sides get to know each other.
  void greet() const {
    say(fuse_init_out{.major = FUSE_KERNEL_VERSION, .minor = FUSE_KERNEL_MINOR_VERSION, .max_write = 4096});
  }

  fuse_in_header asked = {};

 private:
  void give(const fuse_out_header& header, std::string_view body) const {
    std::string answer(reinterpret_cast<const char*>(&header), sizeof header);
    answer += body;
    [[maybe_unused]] const auto written = write(connection_, answer.data(), answer.size());
  }

  const int connection_;
  std::vector<char> question_ = std::vector<char>(1 << 20);
};

/// Takes every question and answers none but the first. Whoever asked can't be ended then, as with a real
/// server.
[[noreturn]] void serveInSilence(int connection) {
  for (Answers answers(connection); answers.hear();)
    if (answers.asked.opcode == FUSE_INIT) answers.greet();
  _exit(0);
}

/// Something on a drive, in the folder that has this place among all of them.
struct Shown {
  std::uint64_t folder = 0;
  std::string name = {};
  mode_t mode = S_IFDIR | 0700;
  uid_t owner = getuid();
  std::uint64_t number = 0;
};

/// Shows these; the first is the drive itself. `answer` is asked first, and says whether it has answered.
[[noreturn]] void serve(int connection, std::vector<Shown> all, auto answer) {
  const auto attributes = [&](std::uint64_t place) {
    const Shown& item = all[place];
    return fuse_attr{.ino = item.number + place + 1, .mode = item.mode, .nlink = 1, .uid = item.owner};
  };
  const auto find = [&](std::uint64_t folder, std::string_view name) {
    const auto isIt = [&](const Shown& item) { return item.folder == folder && item.name == name; };
    return static_cast<std::uint64_t>(std::ranges::find_if(all, isIt) - all.begin());
  };
  for (Answers answers(connection); answers.hear();) {
    const std::uint64_t asked = answers.asked.nodeid - FUSE_ROOT_ID;
    if (answer(answers, all)) continue;
    switch (answers.asked.opcode) {
      case FUSE_INIT:
        answers.greet();
        break;
      case FUSE_GETATTR:
        answers.say(fuse_attr_out{.attr = attributes(asked)});
        break;
      case FUSE_LOOKUP:
        if (const auto found = find(asked, answers.words()); found < all.size()) {
          answers.say(fuse_entry_out{.nodeid = found + FUSE_ROOT_ID, .attr = attributes(found)});
        } else {
          answers.fail(ENOENT);
        }
        break;
      case FUSE_STATFS:
        answers.say(fuse_statfs_out());
        break;
      case FUSE_OPENDIR:
        answers.say(fuse_open_out());
        break;
      case FUSE_READDIR: {
        fuse_read_in from;
        std::memcpy(&from, answers.words(), sizeof from);
        auto next = std::max<std::uint64_t>(from.offset, 1);
        while (next < all.size() && (all[next].folder != asked || all[next].name.empty())) ++next;
        if (next < all.size()) {
          answers.sayEntry(all[next].name, next + 1);
        } else {
          answers.fail(0);
        }
        break;
      }
      case FUSE_UNLINK:
        all[find(asked, answers.words())].name.clear();
        answers.fail(0);
        break;
      case FUSE_FORGET:
      case FUSE_BATCH_FORGET:
        break;
      default:
        answers.fail(ENOSYS);
    }
  }
  _exit(0);
}

/// The connection over which a program is to answer; closed where the system has no such mounts.
Descriptor mountFromProgram(const Path& place, const std::string& disk = "", const std::string& rights = "") {
  auto connection = Descriptor::open(Path("/dev/fuse"), O_RDWR);
  if (!connection) return {};
  const std::string options =
      "fd=" + std::to_string(connection->get()) + ",rootmode=40000,user_id=0,group_id=0" + rights;
  const bool isMounted = disk.empty()
                             ? mount("server:folder", place.c_str(), "fuse", 0, options.c_str()) == 0
                             : mount(disk.c_str(), place.c_str(), "fuseblk", 0, options.c_str()) == 0;
  if (!isMounted) return {};
  return *std::move(connection);
}

/// Where the content of a disk lies that is mounted at `place`.
std::string imageOf(const Path& place) {
  return place.bytes() + ".image";
}

bool runWell(const char* program, std::vector<std::string> arguments) {
  const auto end = ChildProcess{Path(program), std::move(arguments)}.run();
  return end && end->status == 0;
}

bool mountImage(const Path& place) {
  return runWell("/usr/bin/mount", {"-o", "loop", imageOf(place), place.bytes()});
}

bool makeDisk(const Path& place, int megabytes, bool hasJournal) {
  return runWell("/usr/sbin/mkfs.ext4", {"-q", "-F", "-O", hasJournal ? "has_journal" : "^has_journal",
                                         imageOf(place), std::to_string(megabytes) + "M"})
         && mountImage(place);
}

}  // namespace

void startPrivateMounts() {
  ASSERT_TRUE(start());
}

bool canMountPrivately() {
  return Fork([] { _exit(start() && mount("none", "/tmp", "tmpfs", 0, nullptr) == 0 ? 0 : 1); }).succeeded();
}

void runWithoutOtherProcesses(const std::function<void()>& body) {
  const auto leave = [] { return start() && unshare(CLONE_NEWPID) == 0; };
  const auto showOwn = [] { return mount("none", "/proc", "proc", 0, nullptr) == 0; };
  Fork trial([&] { _exit(leave() && Fork([&] { _exit(showOwn() ? 0 : 1); }).succeeded() ? 0 : 1); });
  if (!trial.succeeded()) return body();
  ASSERT_TRUE(leave());
  Fork alone([&] {
    ASSERT_TRUE(showOwn());
    body();
  });
  EXPECT_TRUE(alone.succeeded());
}

bool mountSilentFolder(const Path& place) {
  const auto connection = mountFromProgram(place);
  if (!connection) return false;
  // In a process of its own: the folder answers with errors once its connection is closed, and whoever waits
  // for the answer keeps open what he has.
  if (fork() == 0) serveInSilence(connection.get());
  return true;
}

bool mountRenumberedFolder(const Path& place) {
  const auto connection = mountFromProgram(place);
  if (!connection) return false;
  if (fork() == 0)
    serve(connection.get(), {{}, {.name = "item"}, {.folder = 1, .name = "file", .mode = S_IFREG | 0600}},
          [](Answers& answers, std::vector<Shown>& all) {
            all[1].number += answers.asked.opcode == FUSE_READDIR;
            return false;
          });
  return true;
}

bool mountForgetfulDrive(const Path& place) {
  const auto connection = mountFromProgram(place);
  if (!connection) return false;
  const std::vector<Shown> shown = {{},
                                    {.name = "folder"},
                                    {.name = ".Trash-" + std::to_string(getuid())},
                                    {.folder = 2, .name = "files"},
                                    {.folder = 2, .name = "info"},
                                    {.folder = 3, .name = "film", .mode = S_IFREG | 0600}};
  if (fork() == 0)
    serve(connection.get(), shown,
          [goal = std::string(), times = 0](Answers& answers, std::vector<Shown>& all) mutable {
            if (answers.asked.opcode != FUSE_RENAME) return false;
            if (++times == 3) all[5].name.clear();
            const std::string asked(answers.words(), answers.asked.len - sizeof answers.asked);
            if (asked == goal) all.push_back({.name = "lost"});
            if (goal.empty()) goal = asked;
            answers.fail(EIO);
            return true;
          });
  return true;
}

bool mountDiskOfAdministrator(const Path& place, const std::string& disk, unsigned user) {
  const auto connection = mountFromProgram(place, disk, ",allow_other,default_permissions");
  if (!connection) return false;
  constexpr mode_t readable = S_IFDIR | 0755;
  if (fork() == 0)
    serve(connection.get(),
          {{.mode = readable, .owner = 0},
           {.name = "folder", .mode = readable, .owner = 0},
           {.name = "own", .mode = readable, .owner = user}},
          [](auto&...) { return false; });
  return true;
}

bool mountStoppedFolder(const Path& place) {
  return mountFromProgram(place).release() >= 0;  // Open until the running process ends.
}

bool mountCrashedFolder(const Path& place, const std::string& disk) {
  return mountFromProgram(place, disk).isOpen();
}

BareDisk::BareDisk() {
  const Path image = folder_.write("image", std::string(1 << 20, '\0'));
  const auto device = ChildProcess{Path("/usr/sbin/losetup"), {"--find", "--show", image.bytes()}}.run();
  EXPECT_TRUE(device && device->status == 0);
  if (device) name = device->output.substr(0, device->output.find('\n'));
}
BareDisk::~BareDisk() {
  EXPECT_TRUE((ChildProcess{Path("/usr/sbin/losetup"), {"--detach", name}}.run()));
}

void mountDisk(const Path& place, int megabytes, bool hasJournal) {
  ASSERT_TRUE(makeDisk(place, megabytes, hasJournal));
}

void pullOut(const Path& place) {
  const auto disk = Descriptor::openFolder(place);
  ASSERT_TRUE(disk);
  const auto takeAway = _IOR('X', 125, std::uint32_t);  // The system's headers have no name for it.
  std::uint32_t withoutStoringAnything = 2;
  ASSERT_EQ(ioctl(disk->get(), takeAway, &withoutStoringAnything), 0);
  // What the system still has for the disk must not reach it any more.
  std::filesystem::copy_file(imageOf(place), imageOf(place) + ".now");
}

void plugInAgain(const Path& place) {
  ASSERT_EQ(umount2(place.c_str(), MNT_DETACH), 0);
  std::filesystem::rename(imageOf(place) + ".now", imageOf(place));
  ASSERT_TRUE(mountImage(place));
}

bool canMountDisks() {
  const TestFolder folder;
  return Fork([&] { _exit(start() && makeDisk(folder.path(), 4, false) ? 0 : 1); }).succeeded();
}
