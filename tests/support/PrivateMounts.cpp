#include "testsupport/PrivateMounts.h"

#include <csignal>
#include <cstring>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <linux/fuse.h>
#include <sched.h>
#include <sys/mount.h>
#include <sys/prctl.h>
#include <unistd.h>

#include "foundation/ChildProcess.h"
#include "foundation/Descriptor.h"
#include "testsupport/Fork.h"
#include "testsupport/TestFolder.h"

namespace {

bool start() {
  return unshare(CLONE_NEWNS) == 0 && mount("none", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) == 0;
}

/// Takes every question and answers none but the first, by which both sides get to know each other. Whoever
/// asked can't be ended then, as with a real server.
[[noreturn]] void serveInSilence(int connection) {
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  std::vector<char> question(1 << 20);
  while (read(connection, question.data(), question.size()) > 0) {
    fuse_in_header header;
    std::memcpy(&header, question.data(), sizeof header);
    if (header.opcode != FUSE_INIT) continue;
    struct {
      fuse_out_header header;
      fuse_init_out body;
    } answer = {};
    answer.header = {.len = sizeof answer, .error = 0, .unique = header.unique};
    answer.body.major = FUSE_KERNEL_VERSION;
    answer.body.minor = FUSE_KERNEL_MINOR_VERSION;
    answer.body.max_write = 4096;
    [[maybe_unused]] const auto written = write(connection, &answer, sizeof answer);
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
