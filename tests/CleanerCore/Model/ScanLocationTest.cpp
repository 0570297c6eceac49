/*
 * Checks how scan locations and scan progress bring odd values into range. Building a location
 * through make cleans its path, names, ages and limit, while reading one from JSON leaves some
 * stored values as they are. The later tests cover the file check that goes with included
 * extensions, on real files in a temporary folder, and the bounds of a progress value.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <limits>
#include <unistd.h>

#include "CleanerCore/Model/ScanLocation.h"
#include "CleanerCore/Model/StorageScanProgress.h"
#include "testsupport/TestFolder.h"

using testing::ElementsAre;

TEST(ScanLocation, HoldsNoRuleThatWouldSilentlyNeverMatch) {
  const auto location =
      ScanLocation::make({.rootURL = Path("/u/Library/./Logs/"),
                          .minimumModificationAge = std::numeric_limits<double>::quiet_NaN(),
                          .preselectionMinimumAge = -60,
                          .excludedChildNames = {"Homebrew", "homebrew", "PIP", "ÄPFEL"},
                          .maximumInventoryItems = -5,
                          .includedChildPathExtensions = {"IPSW"}});
  EXPECT_EQ(location.rootURL, Path("/u/Library/Logs"));
  // No name was given, so the last component of the cleaned path is used.
  EXPECT_EQ(location.displayName, "Logs");
  // NaN compares false with any age, so a rule that kept it could not match; it becomes 0.
  EXPECT_EQ(location.minimumModificationAge, 0);
  EXPECT_EQ(location.preselectionMinimumAge, 0);
  // Names are folded to lower case beyond ASCII too, and the two spellings of homebrew become one
  // entry.
  EXPECT_THAT(location.excludedChildNames, ElementsAre("homebrew", "pip", "äpfel"));
  EXPECT_THAT(location.includedChildPathExtensions, ElementsAre("ipsw"));
  EXPECT_EQ(location.maximumInventoryItems, 1);
}

TEST(ScanLocation, ReadsAgesAndNamesAsStoredButSoundLimits) {
  const auto json = Json::parse(R"({"category": "userLogs", "depth": "immediateChildren", "displayName": "",
      "includesHiddenFiles": true, "includesPackageDescendants": false, "isSelectedByDefault": true,
      "minimumModificationAge": -10, "preselectionMinimumAge": -10, "maximumInventoryItems": 0,
      "rootURL": "file:///a/../b", "safety": "safe", "excludedChildNames": ["B", "b"]})")
                        .value();
  const auto location = fromJson<ScanLocation>(json).value();
  // Reading keeps the stored path, where make would resolve the dots.
  EXPECT_EQ(location.rootURL, Path("/a/../b"));
  EXPECT_EQ(location.displayName, "");
  EXPECT_EQ(location.minimumModificationAge, -10);
  // The negative preselection age and the item limit of 0 are corrected even on reading, to 0 and
  // 1.
  EXPECT_EQ(location.preselectionMinimumAge, 0);
  EXPECT_EQ(location.maximumInventoryItems, 1);
  EXPECT_THAT(location.excludedChildNames, ElementsAre("b"));
  EXPECT_EQ(fromJson<ScanLocation>(toJson(location)), location);
  // The key was absent from the input, yet it is written as an empty array.
  EXPECT_EQ(*toJson(location).member("includedChildPathExtensions"), Json::Array());

  // These keys have no default. Each round erases one from a fresh copy, so a refusal can be due
  // to that key alone.
  for (const auto* key : {"displayName", "depth", "minimumModificationAge"}) {
    auto incomplete = json;
    incomplete.object()->erase(key);
    EXPECT_FALSE(fromJson<ScanLocation>(incomplete)) << key;
  }
}

TEST(ScanLocation, TakesNoLinkForAFileOfAnIncludedExtension) {
  const TestFolder folder;
  const Path file = folder.write("update.ipsw");
  const Path link = folder / "link.ipsw";
  ASSERT_EQ(symlink(file.c_str(), link.c_str()), 0);
  EXPECT_TRUE(includedExtensionChildIsRegularFile(file, {"ipsw"}));
  EXPECT_FALSE(includedExtensionChildIsRegularFile(link, {"ipsw"}));
  EXPECT_FALSE(includedExtensionChildIsRegularFile(folder.path(), {"ipsw"}));
  EXPECT_FALSE(includedExtensionChildIsRegularFile(folder / "missing", {"ipsw"}));
  // Without extensions there is no rule to check, so even a missing file passes.
  EXPECT_TRUE(includedExtensionChildIsRegularFile(folder / "missing", {}));
}

TEST(StorageScanProgress, StaysWithinItsBounds) {
  const auto fractionOf = [](double fraction) {
    return StorageScanProgress::make({.fractionCompleted = fraction}).fractionCompleted;
  };
  EXPECT_EQ(fractionOf(1.7), 1);
  EXPECT_EQ(fractionOf(-0.2), 0);
  // NaN would slip through a plain comparison with 0 and 1, so it has its own case.
  EXPECT_EQ(fractionOf(std::numeric_limits<double>::quiet_NaN()), 0);

  const auto progress = StorageScanProgress::make(
      {.currentURL = Path("/a/../b"), .completedItems = -1, .totalItemsInCurrentLocation = -3});
  EXPECT_EQ(progress, (StorageScanProgress{.currentURL = Path("/b"), .totalItemsInCurrentLocation = 0}));
  EXPECT_EQ(toJson(StorageScanProgress::idle()).object()->size(), 7u);
}
