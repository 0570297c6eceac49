#include <filesystem>
#include <gtest/gtest.h>

#include "TidewellUI/AutoClean/MacLoginItemModel.h"
#include "testsupport/TestHome.h"

TEST(MacLoginItemModel, ShowsWhatHoldsAndWhetherTheLastChangeDid) {
  const TestHome home;
  const LoginItem item("pebblo-test", "Pebblo", home / "Pebblo");
  MacLoginItemModel model(item);
  EXPECT_FALSE(*model.isOn);
  model.set(true);
  EXPECT_TRUE(*model.isOn);
  EXPECT_TRUE(item.isOn());

  // Switched off in the desktop's own settings.
  ASSERT_TRUE(item.turnOff());
  model.refresh();
  EXPECT_FALSE(*model.isOn);
  EXPECT_FALSE(*model.hasFailure);

  std::filesystem::remove_all((home / ".config/autostart").bytes());
  home.write(".config/autostart", "a file where the folder should be");
  model.set(true);
  EXPECT_FALSE(*model.isOn);
  EXPECT_TRUE(*model.hasFailure);
  model.set(false);
  EXPECT_FALSE(*model.hasFailure);
  EXPECT_FALSE(*model.isInPassingPlace);

  MacLoginItemModel passing(LoginItem("pebblo-test", "Pebblo", Path("/var/tmp/Pebblo")));
  passing.set(true);
  EXPECT_TRUE(*passing.hasFailure && *passing.isInPassingPlace);
}
