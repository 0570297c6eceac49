#include "testsupport/PrivateMounts.h"

#include <gtest/gtest.h>
#include <sched.h>
#include <sys/mount.h>
#include <unistd.h>

#include "testsupport/Fork.h"

namespace {

bool start() {
  return unshare(CLONE_NEWNS) == 0 && mount("none", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) == 0;
}

}  // namespace

void startPrivateMounts() {
  ASSERT_TRUE(start());
}

bool canMountPrivately() {
  return Fork([] { _exit(start() && mount("none", "/tmp", "tmpfs", 0, nullptr) == 0 ? 0 : 1); }).succeeded();
}
