#include <gmock/gmock.h>

#include "CleanerCore/Model/CleaningError.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "TidewellUI/Session/CustomScanFolder.h"
#include "TidewellUI/Session/DeveloperCleanupAdvisory.h"
#include "TidewellUI/Session/SkippedItemSummary.h"
#include "TidewellUI/Session/StoragePermissionAdvisor.h"

using enum ItemCause;
using enum StoragePermissionIssueKind;
using Kind = SkippedItemSafetySummary::Bucket::Kind;
using Role = StoragePermissionWizardStepRole;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

std::vector<SkippedItem> skipped(std::initializer_list<std::pair<const char*, ItemCause>> items) {
  std::vector<SkippedItem> all;
  for (const auto& [path, cause] : items) all.push_back({Path(path), "", cause});
  return all;
}

}  // namespace

TEST(StoragePermissionAdvisor, GoesByTheCauseAndNeverByWords) {
  // People call their folders "Permission slips", and the text may name them.
  const SkippedItem slips =
      SkippedItem::make(Path("/home/a/Permission slips"),
                        CleaningError{CleaningError::pathNotAllowed, Path("/Permission slips")}.reason());
  EXPECT_THAT(StoragePermissionAdvisor::permissionBlockedItems({slips}), IsEmpty());
  EXPECT_EQ(StoragePermissionAdvisor::issueKind(ItemReason::of({EACCES}).cause), readOrEnumerateAccess);
  EXPECT_EQ(StoragePermissionAdvisor::issueKind(StorageScannerSkipReason::homeFolderAccessRefused.cause),
            securityScopedAccess);
  // An added folder that was deleted and made anew can be read.
  EXPECT_EQ(StoragePermissionAdvisor::issueKind(CustomScanFolderResolution::staleReason.cause), std::nullopt);
}

TEST(StoragePermissionAdvisor, NamesEachPlaceOnce) {
  const auto items =
      skipped({{"/a", recentlyModified}, {"/b", noAccess}, {"/a/", noAccess}, {"/b", unreadable}});
  EXPECT_THAT(StoragePermissionAdvisor::uniqueBlockedItems(items), ElementsAre(items[2], items[1]));
}

TEST(StoragePermissionAdvisor, LeadsFromWhatIsBlockedToTheNextScan) {
  const auto steps = [](const std::vector<SkippedItem>& items, bool includesFolders = false) {
    return StoragePermissionAdvisor::wizardSteps(StoragePermissionAdvisor::diagnoses(items), includesFolders);
  };
  EXPECT_THAT(steps(skipped({{"/a", recentlyModified}}), true), IsEmpty());
  const auto denied = skipped({{"/1", noAccess}, {"/2", noAccess}, {"/3", noAccess}, {"/4", noAccess}});
  const StoragePermissionWizardStep review = {
      Role::reviewBlockedItems, readOrEnumerateAccess, 4, {"/1", "/2", "/3"}};
  const StoragePermissionWizardStep refresh = {Role::refreshCustomFolders}, grant = {Role::grantSystemAccess},
                                    rescan = {Role::rescan};
  EXPECT_THAT(steps(denied), ElementsAre(review, grant, rescan));
  EXPECT_THAT(steps(denied, true), ElementsAre(review, refresh, grant, rescan));
  EXPECT_THAT(
      steps(skipped({{"/1", noAccess}, {"/2", folderNotGranted}})),
      ElementsAre(StoragePermissionWizardStep{Role::reviewBlockedItems, securityScopedAccess, 1, {"/2"}},
                  StoragePermissionWizardStep{Role::reviewBlockedItems, readOrEnumerateAccess, 1, {"/1"}},
                  refresh, grant, rescan));
}

TEST(SkippedItemSummary, CountsByTheCause) {
  const auto summary = summarizeSkippedItems(skipped({{"/1", missing},
                                                      {"/2", recentlyModified},
                                                      {"/3", other},
                                                      {"/4", recentlyModified},
                                                      {"/5", folderNotGranted}}));
  EXPECT_EQ(summary.totalCount, 5);
  using Bucket = SkippedItemSafetySummary::Bucket;
  EXPECT_THAT(summary.buckets, ElementsAre(Bucket{Kind::recentWork, 2}, Bucket{Kind::accessOrMetadata, 1},
                                           Bucket{Kind::emptyOrMissing, 1}, Bucket{Kind::other, 1}));
}

TEST(DeveloperCleanupAdvisory, KnowsTheCachesOfSingleSimulators) {
  using enum DeveloperCleanupAdvisoryKind;
  const TidewellCopy copy = {AppLanguage::english};
  const std::string device = "/h/Library/Developer/CoreSimulator/Devices/ABC";
  const std::pair<std::string, DeveloperCleanupAdvisoryKind> paths[] = {
      {device + "/data/Library/Caches", simulatorDeviceCaches},
      {device + "/data/Library/Caches/app", simulatorDeviceCaches},
      {"C:\\Library\\Developer\\CoreSimulator\\Devices\\ABC\\data\\Library\\Caches\\app",
       simulatorDeviceCaches},
      {device + "/data/Library/CachesOld", simulatorCaches},
      {"/h/Library/Developer/CoreSimulator/Caches/dyld", simulatorCaches},
  };
  for (const auto& [path, kind] : paths)
    EXPECT_EQ(DeveloperCleanupAdvisory::of(CleanupCategory::simulatorCaches, Path(path), copy)->kind, kind)
        << path;
  EXPECT_EQ(DeveloperCleanupAdvisory::of(CleanupCategory::userCaches, Path(device), copy), std::nullopt);
}
