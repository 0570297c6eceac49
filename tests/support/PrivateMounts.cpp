#include "testsupport/PrivateMounts.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sched.h>
#include <sys/mount.h>
#include <unistd.h>

#include "foundation/ChildProcess.h"
#include "foundation/Descriptor.h"
#include "testsupport/Fork.h"
#include "testsupport/TestFolder.h"

namespace {

bool start() {
  return unshare(CLONE_NEWNS) == 0 && mount("none", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) == 0;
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

bool mountSilentFolder(const Path& place) {
  static std::vector<Descriptor>
      connections;  // The folder would answer with an error once its own is closed.
  auto connection = Descriptor::open(Path("/dev/fuse"), O_RDWR);
  if (!connection) return false;
  const std::string options =
      "fd=" + std::to_string(connection->get()) + ",rootmode=40000,user_id=0,group_id=0";
  connections.push_back(*std::move(connection));
  return mount("server:folder", place.c_str(), "fuse", 0, options.c_str()) == 0;
}

void mountDisk(const Path& place, int megabytes) {
  ASSERT_TRUE(makeDisk(place, megabytes));
}

bool canMountDisks() {
  const TestFolder folder;
  return Fork([&] { _exit(start() && makeDisk(folder.path(), 4) ? 0 : 1); }).succeeded();
}
