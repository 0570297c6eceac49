#pragma once

#include <map>
#include <vector>

#include "CleanerCore/History/CleanupAuditEntry.h"
#include "TidewellUI/Records/MacRecordsScreenText.h"

/// The history by the days of the user's calendar. The entries have to outlive it.
class MacRecordsCalendarIndex {
 public:
  using Selection = MacRecordsScreenText::CalendarSelection;
  using Entries = std::vector<const CleanupAuditEntry*>;

  /// `entries` come newest first, and so do those of each day. There are none as long as the history isn't
  /// read, which `isRead` tells from an empty one.
  MacRecordsCalendarIndex(const std::vector<CleanupAuditEntry>& entries, calendar::Day today,
                          bool isRead = true);

  calendar::Day today() const { return today_; }
  bool isEmpty() const { return entriesByDay_.empty(); }
  const Entries& entries(calendar::Day day) const;
  Entries entries(std::chrono::year_month month) const;

  /// Nobody can tell what was recorded on this day: the history isn't read, or it begins later and older
  /// entries were dropped.
  bool isUnknown(calendar::Day day) const;

  /// What shows before the user has picked anything: the latest day with a record, else today.
  Selection latest() const;
  /// The month before or after one, at its latest day with a record. Nothing beyond today and the records,
  /// but for one month that says that older ones are gone.
  std::optional<Selection> neighbour(std::chrono::year_month month, int months) const;

 private:
  std::map<calendar::Day, Entries> entriesByDay_;
  calendar::Day today_;
  bool isRead_;
  bool hasDropped_;
};

std::chrono::year_month monthOf(calendar::Day day);
/// From the first one on.
std::vector<calendar::Day> daysOf(std::chrono::year_month month);

/// What was cleared from where it lay.
struct ClearedTotal {
  std::int64_t bytes = 0;
  bool isLowerBound = false;

  /// Nothing when the entries only restored, emptied the Trash or failed.
  static std::optional<ClearedTotal> of(const MacRecordsCalendarIndex::Entries& entries);
};
