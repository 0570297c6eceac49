#include "samples/Records/RecordsSamples.h"

#include "TidewellUI/Records/MacRecordsAuditCard.h"
#include "TidewellUI/Records/MacRecordsExportSheet.h"
#include "TidewellUI/Records/MacRecordsView.h"
#include "foundation/Numbers.h"
#include "samples/Session/SampleCheck.h"
#include "views/Views.h"

namespace {

constexpr std::int64_t MB = 1 << 20;
constexpr Date now = SampleCheck::scannedAt + 3 * 86'400;  ///< 12 May 2026.

struct Page {
  std::vector<CleanupAuditEntry> history = {};
  bool isLoading = false;
  std::shared_ptr<const std::vector<SkippedItem>> skippedItems = {};
  std::optional<MacRecordsScreenText::CalendarSelection> selection = {};
  TidewellCopy copy = {};

  struct Local {
    std::optional<MacRecordsScreenText::CalendarSelection> selection = {};
    std::set<Uuid> expanded = {};
  };

  View body(ViewContext& context) const {
    Local first = {.selection = selection};
    if (!history.empty()) first.expanded.insert(history.front().id);
    const auto local = context.state<Local>(first);
    return MacRecordsView{
               .text = MacRecordsScreenText::of({.entries = history,
                                                 .chain = CleanupAuditChainReport::verifying(history),
                                                 .now = now,
                                                 .isLoading = isLoading,
                                                 .selection = local->selection,
                                                 .skippedItems = skippedItems},
                                                copy),
               .isExportEnabled = !history.empty(),
               .selection = local.binding(&Local::selection),
               .expandedEntryIDs = local.binding(&Local::expanded),
               .copy = copy,
               .onExport = [] {}}
           | padding(24);
  }
};

Sample sample(std::string name, Page page, Size size = Sample::smallPane) {
  return {std::move(name),
          [page = std::move(page)](AppLanguage language) {
            Page inLanguage = page;
            inLanguage.copy = {language};
            return inLanguage;
          },
          size};
}

Sample limits(std::string name) {
  return {std::move(name), [](AppLanguage language) {
            return MacRecordsLimitTable{MacRecordsScreenText::Audit::of({}, {language}).foldRows}
                   | padding(24);
          }};
}

Sample exportSheet(std::string name, std::vector<MacRecordsExportTarget> targets) {
  return {std::move(name), [=](AppLanguage language) {
            return MacRecordsExportSheet{targets, {language}, [](const MacRecordsExport&) {}, [] {}};
          }};
}

}  // namespace

std::vector<CleanupAuditEntry> sampleHistory() {
  using enum CleanupAuditTrigger;
  const std::vector<CleanedItem> moved = SampleCheck::moved().cleanedItems;
  const std::int64_t movedCount = std::ssize(moved);
  const CleanupAuditEntry kinds[] = {
      {.mode = CleaningMode::moveToTrash,
       .requestedItemCount = movedCount + 2,
       .succeededItemCount = movedCount,
       .failedItemCount = 2,
       .affectedBytes = saturatingTotal(moved, &CleanedItem::sizeBytes),
       .wasCancelled = true,
       .failureReasons = {"Refusing to clean because the item changed since it "
                          "was scanned: …",
                          "Permission denied: …"},
       .cleanedItems = moved,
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
  return CleanupAuditChainLink::rechain(std::move(history));
}

std::vector<Sample> recordsSamples() {
  using enum MacRecordsExportTarget;
  const auto skipped = std::make_shared<const std::vector<SkippedItem>>(SampleCheck::report().skippedItems);
  const std::vector<CleanupAuditEntry> history = sampleHistory();
  std::vector<CleanupAuditEntry> changed = sampleHistory(), old = sampleHistory();
  changed.back().affectedBytes = 0;
  for (CleanupAuditEntry& entry : old) entry.chainLink = std::nullopt;
  auto full = CleanupAuditChainLink::rechain({history.back(), history.back()});
  full.pop_back();  // The oldest was dropped.
  const std::chrono::year_month before = std::chrono::year(2026) / 3;
  return {sample("Records", {.history = history, .skippedItems = skipped}, {1000, 1100}),
          sample("Records, small", {.history = history, .skippedItems = skipped}),
          sample("Records, changed by somebody", {.history = changed}, {1000, 1100}),
          sample("Records, older ones", {.history = old}, {1000, 1100}),
          sample("Records, before the oldest", {.history = full, .selection = {{before}}}),
          sample("Records, loading", {.isLoading = true}),
          sample("Records, none", {}),
          limits("Records, what their check misses"),
          exportSheet("Export of records", {cleanupHistory, cleanupScan, insightScan}),
          exportSheet("Export of the history", {cleanupHistory})};
}
