#include <gmock/gmock.h>

#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Settings/ScanOptionsSection.h"
#include "desktop/TestDesktop.h"
#include "testsupport/TestHome.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// The section over real folders in a home of its own.
class ScanOptions : public testing::Test {
 protected:
  ScanOptionsSection section(std::optional<std::string> obstacle = {}) {
    return {.folders = &store_,
            .copy = {AppLanguage::english},
            .info = {MacSettingsInfoKey::customFolderSafety,
                     {[] { return false; }, [](bool) {}},
                     {AppLanguage::english}},
            .obstacle = std::move(obstacle),
            .onScopeChange = [this] { ++scopeChanges_; },
            .onReveal = [this](const Path& folder) { revealed_.push_back(folder); }};
  }
  View shown(const View& view) { return view | tidewellLook({.language = AppLanguage::english}); }

  const TestHome home_;
  TestDesktop desktop_;
  Settings settings_{home_ / "settings.json"};
  CustomScanFolderStore store_{settings_};
  int scopeChanges_ = 0;
  std::vector<Path> revealed_;
  ViewDriver driver_{shown(section()), {700, 500}};
};

}  // namespace

TEST_F(ScanOptions, AddsAndRemovesFolders) {
  EXPECT_TRUE(driver_.has("No custom folders added."));
  driver_.press("Add Folder");
  EXPECT_EQ(scopeChanges_, 0) << "the user has cancelled";

  const Path projects = home_.makeFolder("Projects");
  desktop_.folders = {projects};
  driver_.press("Add Folder");
  EXPECT_THAT(driver_.readOut(), HasSubstr("~/Projects"));
  EXPECT_EQ(scopeChanges_, 1);

  driver_.press("Show in Files, Projects");
  EXPECT_THAT(revealed_, ElementsAre(projects));
  driver_.press("Remove Folder, Projects");
  EXPECT_TRUE(driver_.has("No custom folders added."));
  EXPECT_EQ(scopeChanges_, 2);
}

TEST_F(ScanOptions, SaysWhyAFolderWasRefusedWhileOthersAreAdded) {
  desktop_.folders = {home_.makeFolder("Library/Application Support/MobileSync/Backup"),
                      home_.makeFolder("Projects")};
  driver_.press("Add Folder");
  EXPECT_TRUE(driver_.has("Device backup and update folders can’t be added as custom folders."));
  EXPECT_THAT(driver_.readOut(), HasSubstr("~/Projects"));
  EXPECT_EQ(scopeChanges_, 1);
}

TEST_F(ScanOptions, KeepsTheFoldersOfAScanThatGoesOn) {
  desktop_.folders = {home_.makeFolder("Projects")};
  driver_.press("Add Folder");
  driver_.show(shown(section("Checking…")));
  EXPECT_ANY_THROW(driver_.press("Add Folder"));
  EXPECT_ANY_THROW(driver_.press("Remove Folder, Projects"));
  driver_.press("Show in Files, Projects");
  EXPECT_EQ(revealed_.size(), 1u);
}
