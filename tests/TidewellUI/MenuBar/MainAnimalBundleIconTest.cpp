#include <filesystem>
#include <gmock/gmock.h>

#include "TidewellUI/Animals/MacMainAnimalIcon.h"
#include "TidewellUI/MenuBar/MacMainAnimalBundleIcon.h"
#include "testsupport/TestHome.h"

using Status = MacMainAnimalBundleIconStatus;

namespace {

class MainAnimalBundleIcon : public testing::Test {
 protected:
  bool hasFile() const { return std::filesystem::exists(std::filesystem::symlink_status(file_.bytes())); }

  const TestHome home_;
  const std::string name_ = ".local/share/icons/hicolor/256x256/apps/com.example.pebblo.png";
  const Path file_ = home_ / name_;
  const MacMainAnimalBundleIcon icon_ = MacMainAnimalBundleIcon::of("com.example.pebblo");
};

}  // namespace

TEST_F(MainAnimalBundleIcon, StandsInTheIconThemeUntilTheCatIsBack) {
  EXPECT_EQ(icon_.show(MacNowAnimal::cat), Status::normal);
  EXPECT_FALSE(hasFile()) << "the installed icon is the cat's";

  EXPECT_EQ(icon_.show(MacNowAnimal::fox), Status::normal);
  const std::string fox = contentOf(file_);
  EXPECT_TRUE(fox.starts_with(mainAnimalAppIconImage(MacNowAnimal::fox, 256).png())) << "viewers stumble";
  EXPECT_EQ(icon_.show(MacNowAnimal::duck), Status::normal);
  EXPECT_NE(contentOf(file_), fox);

  EXPECT_EQ(icon_.show(MacNowAnimal::cat), Status::normal);
  EXPECT_FALSE(hasFile());
}

TEST_F(MainAnimalBundleIcon, LeavesTheUsersOwnIconAlone) {
  icon_.show(MacNowAnimal::fox);
  const std::string fox = contentOf(file_);
  const auto put = [&](const std::string& content) {
    std::filesystem::remove(file_.bytes());
    home_.write(name_, content);
  };
  for (const std::string& content : {std::string("a picture"), "x" + fox, fox + "x", std::string()}) {
    put(content);
    EXPECT_EQ(icon_.show(MacNowAnimal::fox), Status::otherIcon);
    EXPECT_EQ(icon_.show(MacNowAnimal::cat), Status::normal);
    EXPECT_EQ(contentOf(file_), content);
  }
  std::filesystem::remove(file_.bytes());
  std::filesystem::create_symlink("/dev/zero", file_.bytes());
  EXPECT_EQ(icon_.show(MacNowAnimal::fox), Status::otherIcon);
  EXPECT_TRUE(hasFile());
}

TEST_F(MainAnimalBundleIcon, FollowsTheLastOfSeveralQuickChoices) {
  Settings settings(home_ / "settings.json");
  MacMainAnimalBundleIconSync sync(icon_, settings);
  for (const MacNowAnimal animal : {MacNowAnimal::fox, MacNowAnimal::duck, MacNowAnimal::pig})
    sync.requestSync(animal);
  const auto showsPig = [&] { return hasFile() && contentOf(file_).find("\npig\n") != std::string::npos; };
  EXPECT_TRUE(MainQueue::runUntil(showsPig));

  home_.write(name_, "a picture");
  sync.requestSync(MacNowAnimal::fox);
  EXPECT_TRUE(MainQueue::runUntil(
      [&] { return settings.text("tidewell.mainAnimal.bundleIconStatus") == "otherIcon"; }));
  sync.requestSync(MacNowAnimal::cat);
  EXPECT_TRUE(MainQueue::runUntil([&] { return !settings.text("tidewell.mainAnimal.bundleIconStatus"); }));
}
