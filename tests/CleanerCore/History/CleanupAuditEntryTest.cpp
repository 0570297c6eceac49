#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <limits>

#include "CleanerCore/History/CleanupAuditEntry.h"
#include "CleanerCore/Model/RestoreResult.h"
#include "CleanerCore/Model/TrashPurgeResult.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr std::int64_t highest = std::numeric_limits<std::int64_t>::max();
constexpr Date noon = {800'000'000};

CleanupCandidate candidate(std::string path, std::int64_t size = 1,
                           CleanupCategory category = CleanupCategory::userCaches) {
  return CleanupCandidate::make({.url = Path(std::move(path)), .category = category, .sizeBytes = size});
}

CleanedItem trashed(std::string path, std::int64_t size = 1,
                    CleanupCategory category = CleanupCategory::userCaches) {
  return {.candidate = candidate(path, size, category), .destinationURL = Path("/Trash" + path)};
}

CleanupAuditEntry cleanup(const CleanResult& result, const std::vector<CleanupCandidate>& requested = {}) {
  return CleanupAuditEntry::of(result, requested, CleanupAuditSource::macInsights, CleaningMode::moveToTrash,
                               noon);
}

}  // namespace

TEST(CleanupAuditEntry, CountsEverythingAndListsTheFirst) {
  CleanResult result = {.wasCancelled = true};
  for (int number = 0; number < 30; ++number)
    result.cleanedItems.push_back(trashed("/c/" + std::to_string(number), 10));
  for (int number = 0; number < 7; ++number)
    result.failedItems.push_back({candidate("/f"), "reason " + std::to_string(number)});
  result.cleanedItems.back().candidate.hasUnreadContent = true;

  const auto entry = cleanup(result, {candidate("/c/1", highest), candidate("/c/2")});
  EXPECT_EQ(entry.occurredAt, noon);
  EXPECT_EQ(entry.source, CleanupAuditSource::macInsights);
  EXPECT_EQ(entry.mode, CleaningMode::moveToTrash);
  EXPECT_EQ(entry.requestedItemCount, 2);
  EXPECT_EQ(entry.requestedBytes, highest);
  EXPECT_EQ(entry.succeededItemCount, 30);
  EXPECT_EQ(entry.affectedBytes, 300);
  EXPECT_EQ(entry.failedItemCount, 7);
  EXPECT_TRUE(entry.wasCancelled && entry.isAffectedBytesLowerBound);
  EXPECT_THAT(entry.samplePaths, ElementsAre("/c/0", "/c/1", "/c/2", "/c/3", "/c/4"));
  EXPECT_THAT(entry.failureReasons, ElementsAre("reason 0", "reason 1", "reason 2", "reason 3", "reason 4"));
  ASSERT_EQ(entry.cleanedItems.size(), 20);
  EXPECT_EQ(entry.cleanedItems.back(), result.cleanedItems[19]);

  const auto automatic =
      CleanupAuditEntry::ofAutoClean(result, entry.id, {}, CleaningMode::moveToTrash, noon);
  EXPECT_EQ(automatic.id, entry.id);
  EXPECT_EQ(automatic.trigger, CleanupAuditTrigger::autoClean);
  EXPECT_EQ(automatic.source, CleanupAuditSource::cleanupDashboard);
  EXPECT_EQ(automatic.affectedBytes, 300);
  EXPECT_THAT(automatic.samplePaths, IsEmpty());
  EXPECT_THAT(automatic.cleanedItems, IsEmpty());
}

TEST(CleanupAuditEntry, NamesNoDeviceFiles) {
  const std::string update = "/home/me/Library/iTunes/iPad Software Updates/x.ipsw";
  const auto backup = trashed("/elsewhere/UDID", 5, CleanupCategory::deviceBackups);
  const auto cleaned = cleanup({.cleanedItems = {backup, trashed(update, 7), trashed("/c")},
                                .failedItems = {{candidate(update), "No UDID"}, {candidate("/f"), "Busy"}}});
  EXPECT_EQ(cleaned.succeededItemCount, 3);
  EXPECT_EQ(cleaned.affectedBytes, 13);
  EXPECT_THAT(cleaned.samplePaths, ElementsAre("/c"));
  EXPECT_THAT(cleaned.cleanedItems, ElementsAre(trashed("/c")));
  EXPECT_THAT(cleaned.failureReasons, ElementsAre(CleanupAuditEntry::deviceFileMoveFailureReason, "Busy"));

  const RestoreResult result = {
      .restoredItems = {{backup, Path("/c")}, {trashed("/c"), Path(update)}, {trashed("/c"), Path("/back")}},
      .failedItems = {{backup, "No UDID"},
                      {trashed("/c"), "Busy"},
                      {trashed("/d", 3), "Made anew", ItemCause::nameTaken}}};
  const auto restored =
      CleanupAuditEntry::of(result, {backup, trashed("/d", 3)}, CleanupAuditSource::cleanupDashboard, noon);
  EXPECT_EQ(restored.operation, CleanupAuditOperation::restore);
  EXPECT_EQ(restored.mode, std::nullopt);
  EXPECT_EQ(restored.requestedItemCount, 1);
  EXPECT_EQ(restored.failedItemCount, 2);
  EXPECT_EQ(restored.requestedBytes, 5);
  EXPECT_EQ(restored.affectedBytes, 7);
  EXPECT_THAT(restored.samplePaths, ElementsAre("/back"));
  EXPECT_THAT(restored.cleanedItems, IsEmpty());
  EXPECT_THAT(restored.failureReasons,
              ElementsAre(CleanupAuditEntry::deviceFileRestoreFailureReason, "Busy"));
}

TEST(CleanupAuditEntry, TellsPurgesOfTheTrashFromCleanups) {
  const TrashItem item = {.sizeBytes = 5, .isSizeLowerBound = true};
  const TrashPurgeResult result = {.requested = {item, item, item},
                                   .purged = {item},
                                   .leftAlone = {item},
                                   .failed = {{item, "Busy"}},
                                   .wasStopped = true};
  const auto own = CleanupAuditEntry::of(result, TrashPurgeScope::itemsMovedFromApp, noon);
  EXPECT_EQ(own.trigger, CleanupAuditTrigger::manualTrashPurge);
  EXPECT_EQ(own.mode, CleaningMode::deletePermanently);
  EXPECT_EQ(own.requestedBytes, 15);
  EXPECT_EQ(own.affectedBytes, 5);
  EXPECT_THAT(own.failureReasons, ElementsAre("Busy"));
  EXPECT_TRUE(own.wasCancelled && own.isAffectedBytesLowerBound && own.isTrashPurge());
  EXPECT_EQ(CleanupAuditEntry::of(result, TrashPurgeScope::wholeTrash, noon).trigger,
            CleanupAuditTrigger::emptyTrash);

  EXPECT_FALSE(cleanup({}).isTrashPurge());
  const auto tallied = CleanupAuditEntry::ofAutoCleanTallies({.id = own.id, .succeededItemCount = 3});
  EXPECT_FALSE(tallied.isTrashPurge());
  EXPECT_EQ(tallied.trigger, CleanupAuditTrigger::autoClean);
  EXPECT_EQ(tallied.id, own.id);
}

TEST(CleanupAuditEntry, SumsTheTalliesOfAPurgeWithoutWrappingAround) {
  const auto requested = [](std::int64_t failedBytes) {
    return CleanupAuditEntry::ofAutoCleanPurge(
               {.purgedItemCount = -1, .purgedBytes = 100, .failedItemCount = 2, .failedBytes = failedBytes},
               noon)
        .requestedBytes;
  };
  EXPECT_EQ(requested(-5), 100);
  EXPECT_EQ(requested(5), 105);
  EXPECT_EQ(requested(highest), highest);
}

TEST(CleanupAuditEntry, LosesOnlyWhatItCannotRead) {
  const auto whole = CleanupAuditEntry{.mode = CleaningMode::moveToTrash,
                                       .cleanedItems = {trashed("/c")},
                                       .trigger = CleanupAuditTrigger::autoClean,
                                       .isAffectedBytesLowerBound = true}
                         .chained("before");
  EXPECT_EQ(CleanupAuditEntry::fromJson(whole.toJson()), whole);
  EXPECT_EQ(CleanupAuditEntry().toJson().member("isAffectedBytesLowerBound"), nullptr);

  const auto reading = [&](const std::string& key, const Json& value) {
    Json json = whole.toJson();
    (*json.object())[key] = value;
    return CleanupAuditEntry::fromJson(json);
  };
  const struct {
    const char* key;
    Json value;
    bool keepsDetailDigest;
  } lenient[] = {{"trigger", "later", false},
                 {"trigger", 3, false},
                 {"trigger", {}, true},
                 {"isAffectedBytesLowerBound", "yes", false},
                 {"isAffectedBytesLowerBound", {}, true},
                 {"cleanedItems", Json::Array{toJson(trashed("/c")), 3}, true}};
  for (const auto& [key, value, keepsDetailDigest] : lenient) {
    const auto entry = reading(key, value);
    ASSERT_TRUE(entry) << key;
    EXPECT_NE(*entry, whole);
    EXPECT_EQ(entry->chainLink->detailDigest.has_value(), keepsDetailDigest) << key << *value.write();
  }
  EXPECT_EQ(reading("chainLink", JsonObject{{"entryDigest", 3}})->chainLink, std::nullopt);

  for (const auto& [key, value] : {JsonMember{"mode", "burn"},
                                   {"id", "1"},
                                   {"source", "elsewhere"},
                                   {"requestedBytes", 1.5},
                                   {"samplePaths", {}},
                                   {"wasCancelled", 0}})
    EXPECT_FALSE(reading(key, value)) << key;

  EXPECT_EQ(reading("samplePaths", Json::Array(8, "/c"))->samplePaths.size(), 5);
}

TEST(CleanupAuditEntry, StoresNoPlaces) {
  const std::string denied = "Permission denied: /Users/ann/x";
  const CleanupAuditEntry entry = {
      .samplePaths = {"/c"},
      .failureReasons = {denied, "Operation not permitted", denied, "", "in FILE://x or x~/y"}};
  const auto stored = entry.sanitizedForStorage();
  EXPECT_THAT(stored.samplePaths, IsEmpty());
  EXPECT_THAT(stored.failureReasons,
              ElementsAre("Permission denied: …", "Operation not permitted", "Permission denied: …", "",
                          "<text:audit-failure-reason-1>"));
  EXPECT_EQ(stored.sanitizedForStorage(), stored);
}

TEST(CleanupAuditEntry, StoresOnlyWhatTheTrashStillHolds) {
  using enum CleaningMode;
  CleanupAuditEntry entry = {
      .cleanedItems = {trashed("/a"), {.candidate = candidate("/gone")}, trashed("/b")}};
  for (const auto mode : {std::optional(moveToTrash), std::optional<CleaningMode>()}) {
    entry.mode = mode;
    EXPECT_THAT(entry.sanitizedForStorage().cleanedItems, ElementsAre(trashed("/a"), trashed("/b")));
  }
  entry.mode = deletePermanently;
  EXPECT_THAT(entry.sanitizedForStorage().cleanedItems, IsEmpty());
  entry.mode = {};
  entry.operation = CleanupAuditOperation::restore;
  EXPECT_THAT(entry.sanitizedForStorage().cleanedItems, IsEmpty());
}
