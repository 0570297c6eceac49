#include "TidewellUI/Records/MacRecordsCalendarIndex.h"

#include <algorithm>

#include "foundation/Numbers.h"

namespace {

/// The oldest that is left still names the one before it.
bool wereOlderDropped(const std::vector<CleanupAuditEntry>& entries) {
  return !entries.empty() && entries.back().chainLink && entries.back().chainLink->previousEntryDigest;
}

}  // namespace

MacRecordsCalendarIndex::MacRecordsCalendarIndex(const std::vector<CleanupAuditEntry>& entries,
                                                 calendar::Day today, bool isRead)
    : today_(today), isRead_(isRead), hasDropped_(wereOlderDropped(entries)) {
  for (const CleanupAuditEntry& entry : entries)
    entriesByDay_[calendar::day(entry.occurredAt)].push_back(&entry);
}

const MacRecordsCalendarIndex::Entries& MacRecordsCalendarIndex::entries(calendar::Day day) const {
  static const Entries none;
  const auto found = entriesByDay_.find(day);
  return found == entriesByDay_.end() ? none : found->second;
}

MacRecordsCalendarIndex::Entries MacRecordsCalendarIndex::entries(std::chrono::year_month month) const {
  Entries all;
  for (const calendar::Day day : daysOf(month))
    all.insert(all.end(), entries(day).begin(), entries(day).end());
  return all;
}

bool MacRecordsCalendarIndex::isUnknown(calendar::Day day) const {
  return isEmpty() ? !isRead_ : hasDropped_ && day < entriesByDay_.begin()->first;
}

MacRecordsCalendarIndex::Selection MacRecordsCalendarIndex::latest() const {
  const calendar::Day day = isEmpty() ? today_ : entriesByDay_.rbegin()->first;
  return {monthOf(day), day};
}

std::optional<MacRecordsCalendarIndex::Selection> MacRecordsCalendarIndex::neighbour(
    std::chrono::year_month month, int months) const {
  const std::chrono::year_month target = month + std::chrono::months(months);
  const calendar::Day first = isEmpty() ? today_ : std::min(today_, entriesByDay_.begin()->first);
  const calendar::Day last = isEmpty() ? today_ : std::max(today_, entriesByDay_.rbegin()->first);
  const std::chrono::months forgotten(hasDropped_ ? 1 : 0);
  if (target < monthOf(first) - forgotten || target > monthOf(last)) return std::nullopt;
  Selection selection = {target};
  for (const calendar::Day day : daysOf(target))
    if (!entries(day).empty()) selection.day = day;
  return selection;
}

std::chrono::year_month monthOf(calendar::Day day) {
  const std::chrono::year_month_day date(day);
  return date.year() / date.month();
}

std::vector<calendar::Day> daysOf(std::chrono::year_month month) {
  std::vector<calendar::Day> days;
  const calendar::Day end(month / std::chrono::last);
  for (calendar::Day day(month / 1); day <= end; day += std::chrono::days(1)) days.push_back(day);
  return days;
}

std::optional<ClearedTotal> ClearedTotal::of(const MacRecordsCalendarIndex::Entries& entries) {
  std::optional<ClearedTotal> total;
  for (const CleanupAuditEntry* entry : entries) {
    const bool isCleanup = entry->operation == CleanupAuditOperation::clean
                           && (!entry->trigger || entry->trigger == CleanupAuditTrigger::autoClean);
    if (!isCleanup || entry->succeededItemCount < 1) continue;
    if (!total) total.emplace();
    total->bytes = saturatingSum(total->bytes, std::max<std::int64_t>(entry->affectedBytes, 0));
    total->isLowerBound |= entry->isAffectedBytesLowerBound;
  }
  return total;
}
