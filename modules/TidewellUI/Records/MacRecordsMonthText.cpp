#include <algorithm>

#include "TidewellUI/Records/MacRecordsCalendarIndex.h"
#include "TidewellUI/Records/RecordTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "text/DateTexts.h"

namespace {

using Text = MacRecordsScreenText;

std::string noteText(std::int64_t recordCount, const TidewellCopy& copy) {
  return copy.text(
      "기록 {}건. 되찾은 공간과는 달라요. 휴지통으로 옮긴 것은 비워야 공간이 생겨요.",
      {"{} record. Not the same as space gained: items moved to the Trash free up space only after it's "
       "emptied.",
       "{} records. Not the same as space gained: items moved to the Trash free up space only after it's "
       "emptied."},
      recordCount);
}

Text::DayCell cellOf(calendar::Day day, const MacRecordsCalendarIndex& index,
                     const Text::CalendarSelection& selection, const TidewellCopy& copy) {
  const auto& entries = index.entries(day);
  const auto failures = static_cast<std::int64_t>(std::ranges::count_if(
      entries, [](const CleanupAuditEntry* entry) { return entry->failedItemCount > 0; }));
  std::string spoken = DateTexts(copy.locale()).fields(day, "MMMMd");
  if (!index.isUnknown(day))
    spoken += std::string(copy.listSeparator()) + recordCountText(std::ssize(entries), copy);
  if (failures > 0)
    spoken += std::string(copy.listSeparator()) + copy.text("{}건 실패", "{} with failures", failures);
  return {.id = day,
          .number = std::to_string(unsigned(std::chrono::year_month_day(day).day())),
          .mark = failures > 0       ? Text::DayMark::failure
                  : !entries.empty() ? Text::DayMark::record
                                     : Text::DayMark::none,
          .isToday = day == index.today(),
          .isSelected = selection.day == day,
          .isEnabled = !entries.empty() || day <= index.today(),
          .accessibilityLabel = std::move(spoken),
          .selection = {selection.month, day}};
}

}  // namespace

Text::MonthHead Text::MonthHead::of(const MacRecordsCalendarIndex& index, std::chrono::year_month month,
                                    const TidewellCopy& copy) {
  const DateTexts dates(copy.locale());
  const calendar::Day first(month / 1);
  const auto entries = index.entries(month);
  auto total = ClearedTotal::of(entries);
  // Of the day with which the history begins, earlier entries may have been dropped, too.
  const bool isWhole = !index.isUnknown(first - std::chrono::days(1));
  if (total) total->isLowerBound |= !isWhole;
  return {.heading = copy.text("{}에 원래 자리에서 치운 것", "Cleared from original locations in {}",
                               dates.fields(first, "MMMM")),
          .total = total     ? boundedSize(total->bytes, boundOfSize(total->isLowerBound), copy)
                   : isWhole ? copy.noneText()
                             : "—",
          .isTotalNumber = total.has_value(),
          .note = noteText(std::ssize(entries), copy),
          .title = dates.heading(first, "yMMMM")};
}

Text::Month Text::Month::of(const MacRecordsCalendarIndex& index, const CalendarSelection& selection,
                            const TidewellCopy& copy) {
  const std::chrono::weekday weekStart = firstWeekday(copy.locale());
  const std::chrono::weekday firstDay(calendar::Day(selection.month / 1));
  Month month = {.head = MonthHead::of(index, selection.month, copy),
                 .previousTitle = copy.text("이전 달", "Previous month"),
                 .nextTitle = copy.text("다음 달", "Next month"),
                 .previous = index.neighbour(selection.month, -1),
                 .next = index.neighbour(selection.month, 1),
                 .leadingBlankCount = static_cast<size_t>((firstDay - weekStart).count())};
  if (index.isUnknown(calendar::Day(selection.month / 1)) && index.entries(selection.month).empty())
    month.head.note.clear();  // It would count them.
  for (unsigned number = 1; number <= 12; ++number)
    month.headsOfYear.push_back(
        MonthHead::of(index, selection.month.year() / std::chrono::month(number), copy));
  const auto titles = weekdayTitles(copy.locale());
  for (unsigned column = 0; column < 7; ++column)
    month.weekdays.push_back(titles[(weekStart + std::chrono::days(column)).c_encoding()]);
  for (const calendar::Day day : daysOf(selection.month))
    month.days.push_back(cellOf(day, index, selection, copy));
  return month;
}
