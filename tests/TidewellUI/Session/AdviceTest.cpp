#include <gmock/gmock.h>

#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "TidewellUI/Session/CustomScanFolder.h"
#include "TidewellUI/Session/DeveloperCleanupAdvisory.h"
#include "TidewellUI/Session/SkippedItemSummary.h"
#include "TidewellUI/Session/StoragePermissionAdvisor.h"

using enum StoragePermissionIssueKind;
using Kind = SkippedItemSafetySummary::Bucket::Kind;
using Role = StoragePermissionWizardStepRole;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

std::vector<SkippedItem> skipped(std::initializer_list<std::pair<const char*, std::string_view>> items) {
  std::vector<SkippedItem> all;
  for (const auto& [path, reason] : items) all.push_back({Path(path), std::string(reason)});
  return all;
}

}  // namespace

TEST(StoragePermissionAdvisor, TellsMissingAccessByTheWordsOfTheReason) {
  const std::pair<std::string_view, std::optional<StoragePermissionIssueKind>> reasons[] = {
      {StorageScannerSkipReason::customFolderAccessRefused, securityScopedAccess},
      {StorageScannerSkipReason::homeFolderAccessRefused, securityScopedAccess},
      {CustomScanFolderResolution::staleReason, securityScopedAccess},
      {"Grant Full Disk Access, or Files & Folders", fullDiskAccess},
      {"Could not enumerate folder", readOrEnumerateAccess},
      {"Permission denied", readOrEnumerateAccess},
      {"OPERATION NOT PERMITTED", readOrEnumerateAccess},
      {"The file couldn’t be opened", readOrEnumerateAccess},
      {"The file couldn't be opened", std::nullopt},
      {"INACCESSIBLE VOLUME", unreadableAttributes},
      {"Recently modified", std::nullopt},
      {"Folder does not exist", std::nullopt},
      {"No such file or directory", std::nullopt},
      {"Symbolic links are skipped for safety", std::nullopt},
  };
  for (const auto& [reason, kind] : reasons)
    EXPECT_EQ(StoragePermissionAdvisor::issueKind(reason), kind) << reason;
}

TEST(StoragePermissionAdvisor, NamesEachPlaceOnce) {
  const auto items =
      skipped({{"/a", "Recently modified"}, {"/b", "denied"}, {"/a/", "denied"}, {"/b", "unreadable"}});
  EXPECT_THAT(StoragePermissionAdvisor::uniqueBlockedItems(items), ElementsAre(items[2], items[1]));
}

TEST(StoragePermissionAdvisor, LeadsFromWhatIsBlockedToTheNextScan) {
  const auto steps = [](const std::vector<SkippedItem>& items, bool includesFolders = false) {
    return StoragePermissionAdvisor::wizardSteps(StoragePermissionAdvisor::diagnoses(items), includesFolders);
  };
  EXPECT_THAT(steps(skipped({{"/a", "Recently modified"}}), true), IsEmpty());
  const auto denied = skipped({{"/1", "denied"}, {"/2", "denied"}, {"/3", "denied"}, {"/4", "denied"}});
  const StoragePermissionWizardStep review = {
      Role::reviewBlockedItems, readOrEnumerateAccess, 4, {"/1", "/2", "/3"}};
  const StoragePermissionWizardStep refresh = {Role::refreshCustomFolders}, grant = {Role::grantSystemAccess},
                                    rescan = {Role::rescan};
  EXPECT_THAT(steps(denied), ElementsAre(review, grant, rescan));
  EXPECT_THAT(steps(denied, true), ElementsAre(review, refresh, grant, rescan));
  EXPECT_THAT(
      steps(skipped({{"/1", "denied"}, {"/2", "stale bookmark"}})),
      ElementsAre(StoragePermissionWizardStep{Role::reviewBlockedItems, securityScopedAccess, 1, {"/2"}},
                  StoragePermissionWizardStep{Role::reviewBlockedItems, readOrEnumerateAccess, 1, {"/1"}},
                  refresh, grant, rescan));
}

TEST(SkippedItemSummary, CountsByTheExactReason) {
  const auto summary =
      summarizeSkippedItems(skipped({{"/1", "Folder does not exist"},
                                     {"/2", "Recently modified"},
                                     {"/3", "recently modified"},
                                     {"/4", "Recently modified"},
                                     {"/5", StorageScannerSkipReason::homeFolderAccessRefused}}));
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
