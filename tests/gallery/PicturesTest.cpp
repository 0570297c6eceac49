/*
 * Runs the gallery as a separate program and judges it by its exit status and the pictures it
 * leaves.
 */
#include <gtest/gtest.h>

#include "foundation/ChildProcess.h"
#include "foundation/Files.h"
#include "foundation/HostFolders.h"
#include "testsupport/TestFolder.h"

namespace {

/// What the gallery answers where there is no display.
ChildProcess::Result run(std::vector<std::string> arguments) {
  // This environment takes the place of the test's own, so no DISPLAY or WAYLAND_DISPLAY gets
  // through.
  return ChildProcess{.program = Path(PROGRAM_UNDER_TEST),
                      .arguments = std::move(arguments),
                      .environment = std::vector<std::string>{"HOME=/nonexistent",
                                                              "TMPDIR=" + HostFolders::temporary().bytes()},
                      .timeout = 60}
      .run()
      .value();
}

}  // namespace

TEST(Gallery, SavesEveryPageWithoutADisplay) {
  const TestFolder folder;
  // "new" isn't there yet; the gallery has to create it.
  const auto result = run({"--pictures", (folder / "new").bytes(), "nightSky", "zh-Hant", "largest", "1024"});
  EXPECT_EQ(result.status, 0);
  // A PNG file begins with the byte 0x89, so its letters start at 1.
  EXPECT_EQ(contentOf(folder / "new/Buttons-nightSky-zh-Hant-largest-1024.png").substr(1, 3), "PNG");
  EXPECT_EQ(run({"--pictures", folder.path().bytes(), "no such page"}).status, 1);
}
