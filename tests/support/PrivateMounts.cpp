#include "testsupport/PrivateMounts.h"

#include <cerrno>
#include <csignal>
#include <cstring>
#include <dirent.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <linux/fuse.h>
#include <sched.h>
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

[[noreturn]] void serveRenumberedFolder(int connection) {
  constexpr std::uint64_t item = FUSE_ROOT_ID + 1, file = item + 1;
  bool isFileThere = true;
  std::uint64_t looks = 0;
  const auto attributesOf = [&](std::uint64_t node) {
    return fuse_attr{.ino = node == item ? 100 + looks : node,
                     .mode = node == file ? S_IFREG | 0600U : S_IFDIR | 0700U,
                     .nlink = 1};
  };
  for (Answers answers(connection); answers.hear();) {
    const std::uint64_t node = answers.asked.nodeid;
    const std::string_view name = answers.words();
    switch (answers.asked.opcode) {
      case FUSE_INIT:
        answers.greet();
        break;
      case FUSE_GETATTR:
        answers.say(fuse_attr_out{.attr = attributesOf(node)});
        break;
      case FUSE_LOOKUP: {
        const std::uint64_t found = node == FUSE_ROOT_ID && name == "item"          ? item
                                    : node == item && name == "file" && isFileThere ? file
                                                                                    : 0;
        if (found) {
          answers.say(fuse_entry_out{.nodeid = found, .attr = attributesOf(found)});
        } else {
          answers.fail(ENOENT);
        }
        break;
      }
      case FUSE_OPENDIR:
        answers.say(fuse_open_out());
        break;
      case FUSE_READDIR: {
        fuse_read_in from;
        std::memcpy(&from, answers.words(), sizeof from);
        const struct {  // As `fuse_dirent` has it.
          std::uint64_t number = file, next = 1;
          std::uint32_t length = 4, type = DT_REG;
          char name[8] = "file";
        } list;
        ++looks;
        if (from.offset == 0 && isFileThere) {
          answers.say(list);
        } else {
          answers.fail(0);
        }
        break;
      }
      case FUSE_UNLINK:
        isFileThere = false;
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
Descriptor mountFromProgram(const Path& place, const std::string& disk = "") {
  auto connection = Descriptor::open(Path("/dev/fuse"), O_RDWR);
  if (!connection) return {};
  const std::string options =
      "fd=" + std::to_string(connection->get()) + ",rootmode=40000,user_id=0,group_id=0";
  const bool isMounted = disk.empty()
                             ? mount("server:folder", place.c_str(), "fuse", 0, options.c_str()) == 0
                             : mount(disk.c_str(), place.c_str(), "fuseblk", 0, options.c_str()) == 0;
  if (!isMounted) return {};
  return *std::move(connection);
}

bool makeDisk(const Path& place, int megabytes) {
  const std::string image = place.bytes() + ".image";
  const auto run = [](const char* program, std::vector<std::string> arguments) {
    const auto end = ChildProcess{Path(program), std::move(arguments)}.run();
    return end && end->status == 0;
  };
  const bool isMounted = run("/usr/sbin/mkfs.ext4", {"-q", image, std::to_string(megabytes) + "M"})
                         && run("/usr/bin/mount", {"-o", "loop", image, place.bytes()});
  unlink(image.c_str());  // Its room is free again once nobody has it mounted.
  return isMounted;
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
  if (fork() == 0) serveRenumberedFolder(connection.get());
  return true;
}

bool mountStoppedFolder(const Path& place) {
  return mountFromProgram(place).release() >= 0;  // Open until the running process ends.
}

bool mountCrashedFolder(const Path& place, const std::string& disk) {
  return mountFromProgram(place, disk).isOpen();
}

void mountDisk(const Path& place, int megabytes) {
  ASSERT_TRUE(makeDisk(place, megabytes));
}

bool canMountDisks() {
  const TestFolder folder;
  return Fork([&] { _exit(start() && makeDisk(folder.path(), 4) ? 0 : 1); }).succeeded();
}
