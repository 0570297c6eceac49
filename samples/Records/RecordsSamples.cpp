#include "samples/Records/RecordsSamples.h"

#include "TidewellUI/Records/MacRecordsExportSheet.h"
#include "TidewellUI/Records/MacRecordsView.h"
#include "samples/Session/SampleCheck.h"
#include "views/Layout.h"

namespace {

constexpr std::int64_t MB = 1 << 20;

Sample page(std::string name, std::vector<CleanupAuditEntry> entries, bool isLoading,
            std::vector<SkippedItem> skipped, Size size = Sample::smallPane) {
  const auto content = [=](AppLanguage language) {
    std::set<Uuid> expanded;
    if (!entries.empty()) expanded.insert(entries.front().id);
    const TidewellCopy copy{language};
    return MacRecordsView{.text = MacRecordsScreenText::of(
                              {.entries = entries, .isLoading = isLoading, .skippedItems = skipped}, copy),
                          .isExportEnabled = !entries.empty(),
                          .selection = {[] { return std::nullopt; }, [](auto) {}},
                          .expandedEntryIDs = {[=] { return expanded; }, [](auto) {}},
                          .copy = copy,
                          .onExport = [] {}}
           | padding(24);
  };
  return {std::move(name), content, size};
}

}  // namespace

std::vector<CleanupAuditEntry> sampleHistory() {
  using enum CleanupAuditTrigger;
  const CleanResult moved = SampleCheck::moved();
  const CleanupAuditEntry kinds[] = {{.mode = CleaningMode::moveToTrash,
                                      .requestedItemCount = 14,
                                      .succeededItemCount = 12,
                                      .failedItemCount = 2,
                                      .affectedBytes = 5400 * MB,
                                      .wasCancelled = true,
                                      .cleanedItems = moved.cleanedItems,
                                      .isAffectedBytesLowerBound = true},
                                     {.operation = CleanupAuditOperation::restore,
                                      .requestedItemCount = 1,
                                      .succeededItemCount = 1,
                                      .affectedBytes = 90 * MB,
                                      .samplePaths = {"/home/mina/.cache/thumbnails"}},
                                     {.mode = CleaningMode::deletePermanently,
                                      .requestedItemCount = 3,
                                      .succeededItemCount = 3,
                                      .affectedBytes = 800 * MB,
                                      .trigger = autoClean},
                                     {.mode = CleaningMode::deletePermanently,
                                      .requestedItemCount = 2,
                                      .failedItemCount = 2,
                                      .trigger = autoCleanTrashPurge},
                                     {.mode = CleaningMode::deletePermanently,
                                      .requestedItemCount = 40,
                                      .succeededItemCount = 33,
                                      .affectedBytes = 12'000 * MB,
                                      .trigger = emptyTrash}};
  std::vector<CleanupAuditEntry> history;
  Date date = SampleCheck::scannedAt + 86'400;
  for (const CleanupAuditEntry& kind : kinds) {
    CleanupAuditEntry& entry = history.emplace_back(CleanupAuditEntry::make(kind));
    entry.id = *Uuid::parse("00000000-0000-0000-0000-00000000000" + std::to_string(history.size()));
    entry.occurredAt = date;
    date = date + (history.size() == 3 ? -86'400 : -600);
  }
  return history;
}

std::vector<Sample> recordsSamples() {
  const std::vector<SkippedItem> skipped = SampleCheck::report().skippedItems;
  const auto exportSheet = [](AppLanguage language) {
    using enum MacRecordsExportTarget;
    return MacRecordsExportSheet{.availableTargets = {cleanupHistory, cleanupScan, insightScan},
                                 .copy = {language},
                                 .onExport = [](auto) {},
                                 .onCancel = [] {}};
  };
  return {page("Records", sampleHistory(), false, skipped, {1000, 1100}),
          page("Records, small", sampleHistory(), false, skipped),
          page("Records, loading", {}, true, {}),
          page("Records, none", {}, false, {}),
          {"Export of records", exportSheet}};
}
