#include "TidewellUI/Agents/RecentNotices.h"

#include <algorithm>

#include "TidewellUI/Agents/AgentTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "TidewellUI/Wording/TimeTexts.h"
#include "foundation/Numbers.h"

namespace {

using NoticeLine = MacAgentNoticeSettingsModel::NoticeLine;
using Change = NoticeLine::Change;
using Comparison = NoticeLine::Comparison;

constexpr size_t lineCount = 5;

/// Oldest first; those of the same moment stay in the order in which they were stored.
std::vector<NoticeRecord> sortedRecords(const std::vector<NoticeRecord>& records, NoticeRecord::Kind kind) {
  std::vector<NoticeRecord> sorted;
  std::ranges::copy_if(records, std::back_inserter(sorted),
                       [&](const NoticeRecord& record) { return record.kind == kind; });
  std::ranges::stable_sort(sorted, {}, &NoticeRecord::date);
  return sorted;
}

auto newest(const std::vector<NoticeRecord>& sorted) {
  return std::span(sorted).last(std::min(lineCount, sorted.size()));
}

Change change(std::optional<std::int64_t> before, std::optional<std::int64_t> after) {
  constexpr std::int64_t noticeable = 100'000'000, most = std::numeric_limits<std::int64_t>::max();
  if (!before || !after) return {};
  // The stored figures may be anything.
  const std::int64_t difference =
      std::max(-most, exactDifference(*after, *before).value_or(*after > *before ? most : -most));
  if (difference >= noticeable) return {Change::Kind::grew, difference};
  if (difference <= -noticeable) return {Change::Kind::shrank, -difference};
  return {Change::Kind::same};
}

/// `following` are the later notices.
NoticeLine spaceLine(const NoticeRecord& record, std::span<const NoticeRecord> following,
                     const std::function<FreeSpaceReading(const Path&)>& freeSpace) {
  NoticeLine line = {.id = record.id, .date = record.date, .agent = record.agent};
  if (!record.workingFolder) return line;
  const auto next = std::ranges::find(following, record.workingFolder, &NoticeRecord::workingFolder);
  const bool hasNext = next != following.end();
  line.comparison = hasNext ? Comparison::laterNotice : Comparison::currentReading;
  line.change = change(record.freeBytes,
                       hasNext ? next->freeBytes : freeSpace(Path(*record.workingFolder)).freeBytes());
  return line;
}

NoticeLine memoryLine(const NoticeRecord& record) {
  return {.id = record.id,
          .date = record.date,
          .agent = record.agent,
          .memoryLevel = record.memoryLevel.value_or(MemoryPressureLevel::warning)};
}

}  // namespace

std::vector<NoticeLine> recentNoticeLines(const std::vector<NoticeRecord>& records,
                                          const std::function<FreeSpaceReading(const Path&)>& freeSpace) {
  const auto space = sortedRecords(records, NoticeRecord::Kind::notified);
  const auto memory = sortedRecords(records, NoticeRecord::Kind::memoryNotified);
  std::vector<NoticeLine> lines;
  for (const NoticeRecord& record : newest(space))
    lines.push_back(spaceLine(record, std::span(&record + 1, space.data() + space.size()), freeSpace));
  for (const NoticeRecord& record : newest(memory)) lines.push_back(memoryLine(record));
  std::ranges::stable_sort(lines, std::greater(), &NoticeLine::date);
  lines.resize(std::min(lineCount, lines.size()));
  return lines;
}

std::string noticeLineText(const NoticeLine& line, const TidewellCopy& copy) {
  using enum Change::Kind;
  const std::string agent = displayName(line.agent), date = formattedNoticeDate(line.date, copy);
  if (line.memoryLevel == MemoryPressureLevel::critical)
    return copy.text("{1} {0}에게 메모리 압박이 심하다고 알렸어요.",
                     "Critical memory pressure: told {} on {}.", agent, date);
  if (line.memoryLevel)
    return copy.text("{1} {0}에게 메모리 압박을 알렸어요.", "Memory pressure: told {} on {}.", agent, date);

  const std::string amount = formattedByteCount(line.change.bytes, copy);
  const bool isLater = line.comparison == Comparison::laterNotice;
  switch (line.comparison == Comparison::notCompared ? unknown : line.change.kind) {
    case grew:
      return isLater ? copy.text("{1} {0}에게 알렸어요. 다음 확인 때 전체 남은 공간이 {2} 더 많았어요.",
                                 "Told {} on {}. At the next check, total free space was {} higher.", agent,
                                 date, amount)
                     : copy.text("{1} {0}에게 알렸어요. 지금은 그때보다 전체 남은 공간이 {2} 더 많아요.",
                                 "Told {} on {}. Total free space is now {} higher than then.", agent, date,
                                 amount);
    case shrank:
      return isLater ? copy.text("{1} {0}에게 알렸어요. 다음 확인 때 전체 남은 공간이 {2} 더 적었어요.",
                                 "Told {} on {}. At the next check, total free space was {} lower.", agent,
                                 date, amount)
                     : copy.text("{1} {0}에게 알렸어요. 지금은 그때보다 전체 남은 공간이 {2} 더 적어요.",
                                 "Told {} on {}. Total free space is now {} lower than then.", agent, date,
                                 amount);
    case same:
      return isLater
                 ? copy.text("{1} {0}에게 알렸어요. 다음 확인 때 전체 남은 공간은 그대로였어요.",
                             "Told {} on {}. At the next check, total free space was about the same.", agent,
                             date)
                 : copy.text("{1} {0}에게 알렸어요. 지금 전체 남은 공간은 그때와 거의 같아요.",
                             "Told {} on {}. Total free space is now about the same as then.", agent, date);
    case unknown:
      return copy.text("{1} {0}에게 알렸어요.", "Told {} on {}.", agent, date);
  }
  return {};
}
