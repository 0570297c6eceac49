#include "TidewellUI/Agents/MacNowNoticeSummary.h"

#include <algorithm>

#include "foundation/Calendar.h"

MacNowNoticeSummary MacNowNoticeSummary::of(std::vector<NoticeRecord> records, Date now) {
  std::erase_if(records, [&](const NoticeRecord& record) { return record.date > now; });
  if (records.empty()) return {};
  const auto isOfToday = [today = calendar::day(now)](const NoticeRecord& record) {
    return record.kind != NoticeRecord::Kind::readFailed && calendar::day(record.date) == today;
  };
  const NoticeRecord& last = *std::ranges::max_element(records, {}, &NoticeRecord::date);
  return {.todayCount = std::ranges::count_if(records, isOfToday),
          .last = Last{last.kind, last.date, last.level, last.memoryLevel}};
}
