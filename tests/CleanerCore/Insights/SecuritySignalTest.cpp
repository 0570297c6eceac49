/*
 * Checks which file names raise a signal, and with what detail and priority. A table holds names
 * that must raise one, and a list of near misses follows that must raise none.
 */
#include <gtest/gtest.h>

#include "CleanerCore/Insights/SecuritySignal.h"

TEST(SecuritySignal, GoesByTheNameInAnyLetterCase) {
  struct {
    const char* name;
    const char* detail;
    int priority;
  } const signals[] = {
      {"Setup.PKG", "Installer package", 4},
      {"wifi.mobileconfig", "Configuration profile", 5},
      {"Game.app", "Application bundle", 4},
      {"run.command", "Executable command script", 3},
      {"run.sh", "Shell script", 3},
      {"x.workflow", "Automation workflow", 3},
      {"crack.dmg", "Disk image", 2},
      {"x.webloc", "Web shortcut", 1},
      {"keygen", "Suspicious filename pattern", 1},
      {"Photoshop_CRACK.zip", "Suspicious filename pattern", 1},
      {"my keygen", "Suspicious filename pattern", 1},
      {"game-patcher", "Suspicious filename pattern", 1},
  };
  for (const auto& each : signals) {
    const auto signal = SecuritySignal::of(each.name);
    // Stops here if there is no signal, as the next lines dereference it.
    ASSERT_TRUE(signal) << each.name;
    EXPECT_EQ(signal->detail, each.detail);
    EXPECT_EQ(signal->priority, each.priority) << each.name;
  }
  // crackers and keygen2 run on past the word, écrack has a letter right before it, and pkg
  // without a dot is a name, not an extension.
  for (const auto* name : {"readme-crack.txt", "archive.tar.gz", "crackers.zip", "keygen2.zip", "patchers",
                           "écrack.zip", "pkg", "...", ""})
    EXPECT_FALSE(SecuritySignal::of(name)) << name;
}
