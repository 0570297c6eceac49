#include "TidewellUI/Records/MacRecordsCalendarIndex.h"
#include "TidewellUI/Records/RecordTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "TidewellUI/Wording/SkippedItemTexts.h"
#include "text/DateTexts.h"

namespace {

using Text = MacRecordsScreenText;

std::vector<Text::Status> statusesOf(const CleanupAuditEntry& entry, const TidewellCopy& copy) {
  std::vector<Text::Status> statuses;
  if (entry.wasCancelled) statuses.push_back({copy.text("취소됨", "Cancelled")});
  if (entry.failedItemCount > 0)
    statuses.push_back({copy.text("{}개 실패", "{} failed", entry.failedItemCount), true});
  if (const std::int64_t count = leftAloneCount(entry); count > 0)
    statuses.push_back({leftAloneText(count, copy)});
  return statuses;
}

/// Older records know only a few paths, without their sizes.
std::vector<Text::Item> itemsOf(const CleanupAuditEntry& entry, const TidewellCopy& copy) {
  std::vector<Text::Item> items;
  for (const CleanedItem& item : entry.cleanedItems)
    items.push_back(
        {tildeAbbreviatedPath(item.candidate.url), formattedByteCount(item.candidate.sizeBytes, copy)});
  if (!items.empty()) return items;
  for (const std::string& path : entry.samplePaths) items.push_back({tildeAbbreviatedPath(Path(path))});
  return items;
}

std::string missingText(const MacRecordsCalendarIndex& index, calendar::Day day, bool isLoading,
                        const TidewellCopy& copy) {
  if (index.isEmpty()) return isLoading ? copy.cleanupHistoryLoadingText() : copy.cleanupHistoryEmptyText();
  if (index.isUnknown(day))
    return copy.text("최근 기록만 보관해서, 더 오래된 기록은 남아 있지 않아요.",
                     "Only the latest records are kept. Older ones are gone.");
  return copy.text("이날은 기록이 없어요.", "No records on this day.");
}

}  // namespace

Text::Row Text::Row::of(const CleanupAuditEntry& entry, const TidewellCopy& copy) {
  const DateTexts dates(copy.locale());
  const std::string date = dates.fields(entry.occurredAt, "yMMMdjm");
  // Of the rest of a deletion that was stopped, nobody knows how large it was.
  const bool isSizeKnown = entry.affectedBytes > 0 || !entry.isAffectedBytesLowerBound;
  const std::string inlineSize =
      isSizeKnown ? inlineSizeText(entry.affectedBytes, entry.isAffectedBytesLowerBound, copy) : "";
  const auto note = sharedStorageNote(entry, copy);
  std::string spoken = copy.auditActionSummary(entry, inlineSize, date);
  if (const std::int64_t count = leftAloneCount(entry); count > 0)
    spoken += std::string(copy.listSeparator()) + leftAloneText(count, copy);
  if (note) spoken += " " + *note;
  return {.id = entry.id,
          .time = dates.fields(entry.occurredAt, "jm"),
          .action = recordActionText(entry, copy),
          .statuses = statusesOf(entry, copy),
          .size = isSizeKnown
                      ? boundedSize(entry.affectedBytes, boundOfSize(entry.isAffectedBytesLowerBound), copy)
                      : "",
          .count = copy.itemCountText(entry.succeededItemCount),
          .isSizeShown = entry.succeededItemCount > 0,
          .sizeLimit = note,
          .heading = recordHeading(entry, date, copy),
          .summary = copy.resultCountsText(entry, inlineSize),
          .reasons = failureReasonTexts(entry, copy),
          .accessibilityLabel = std::move(spoken),
          .items = itemsOf(entry, copy)};
}

Text::DayPane Text::DayPane::of(const MacRecordsCalendarIndex& index, const CalendarSelection& selection,
                                bool isLoading, const TidewellCopy& copy) {
  if (!selection.day) {
    const calendar::Day first(selection.month / 1);
    return {.message = index.isUnknown(first)
                           ? missingText(index, first, isLoading, copy)
                           : copy.text("이 달에는 기록이 없어요.", "No records this month.")};
  }
  DayPane pane = {.title = DateTexts(copy.locale()).heading(*selection.day, "MMMMEEEEd")};
  const auto& entries = index.entries(*selection.day);
  if (entries.empty()) {
    pane.message = missingText(index, *selection.day, isLoading, copy);
    return pane;
  }
  pane.summary = recordCountText(std::ssize(entries), copy);
  if (const auto total = ClearedTotal::of(entries))
    *pane.summary +=
        std::string(copy.listSeparator()) + inlineSizeText(total->bytes, total->isLowerBound, copy);
  for (const CleanupAuditEntry* entry : entries) pane.rows.push_back(Row::of(*entry, copy));
  return pane;
}
