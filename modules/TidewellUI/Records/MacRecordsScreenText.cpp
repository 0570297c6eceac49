#include "TidewellUI/Records/MacRecordsScreenText.h"

#include "TidewellUI/Records/MacRecordsCalendarIndex.h"

namespace {

using Text = MacRecordsScreenText;

std::string limitText(const CleanupAuditChainReport& report, const TidewellCopy& copy) {
  std::string limit = copy.text(
      "연결까지 다시 맞춘 위조, 맨 앞이나 맨 뒤 기록 삭제, 검사하지 않는 값의 변경은 잡지 못합니다.",
      "It can't catch a forgery that rebuilds the links, records removed from either end, or changes to "
      "values it doesn't cover.");
  if (report.detailUncoveredEntryCount > 0)
    limit += "\n"
             + copy.text(
                 "기록 {}건은 자동, 휴지통, ‘최소’ 표시와 되돌리기 정보도 확인하지 못했습니다.",
                 {"The automatic, Trash and “at least” marks and restore details of {} record could not be "
                  "checked either.",
                  "The automatic, Trash and “at least” marks and restore details of {} records could not be "
                  "checked either."},
                 report.detailUncoveredEntryCount);
  return limit;
}

std::vector<Text::LimitRow> limitRows(const TidewellCopy& copy) {
  return {
      {copy.text("잡는 것", "Catches"),
       copy.text("기록을 고친 것, 중간에서 뺀 것", "A changed record, or one removed from the middle")},
      {copy.text("못 잡는 것", "Misses"),
       copy.text("연결까지 다시 맞춘 위조, 맨 앞·맨 뒤 기록 삭제, 연결 정보를 지운 기록, 복사해 넣은 기록",
                 "A forgery that rebuilds the links, records removed from either end, records whose link "
                 "information was deleted, and records copied in")},
      {copy.text("일부 기록만", "Some records only"),
       copy.text(
           "자동·휴지통·‘최소’ 표시와 되돌리기 정보. 둘째 요약이 있는 기록에서만 확인하고, 없는 까닭은 "
           "가리지 못합니다.",
           "The automatic, Trash and “at least” marks and restore details. Checked only for records that "
           "carry a second summary; why one is missing can't be told.")},
      {copy.text("보지 않는 것", "Not checked"),
       copy.text("실패 까닭, 항목의 분류", "Failure reasons and item categories")}};
}

}  // namespace

Text::Audit Text::Audit::of(const CleanupAuditChainReport& report, const TidewellCopy& copy) {
  Audit audit = {
      .title = copy.text("감사 기록", "Audit trail"),
      .result = copy.recordIntegrityText(report),
      .status = report.status,
      .visibleLimit = limitText(report, copy),
      .foldTitle = copy.recordIntegrityLimitTitle(),
      .foldRows = limitRows(copy),
      .foldNote = copy.text(
          "서명이 아니라 연결 검사라, 파일을 고칠 수 있으면 요약도 다시 계산할 수 있습니다. 옛 판 앱이 "
          "기록을 열면 표시가 지워져, 자동으로 치운 기록이 직접 한 정리처럼 보일 수 있습니다.",
          "This is a link check, not a signature: anyone who can edit the file can recompute the "
          "summaries. An older version of the app that opens these records can drop the marks, and an "
          "automatic cleanup then looks like one you did yourself.")};
  if (report.status == CleanupAuditChainStatus::unverifiable)
    audit.unverifiableLimit = copy.recordIntegrityLimitNote();
  return audit;
}

std::optional<Text::Skipped> Text::Skipped::of(std::shared_ptr<const std::vector<SkippedItem>> items,
                                               const TidewellCopy& copy) {
  if (!items || items->empty()) return std::nullopt;
  const std::int64_t count = std::ssize(*items);
  return Skipped{.title = copy.skippedLabel(),
                 .rowTitle = copy.text("안전을 위해 제외한 항목", "Skipped for safety"),
                 .count = copy.itemCountText(count),
                 .summary = copy.skippedItemsNotice(count),
                 .items = std::move(items)};
}

MacRecordsScreenText Text::of(const Facts& facts, const TidewellCopy& copy) {
  const MacRecordsCalendarIndex index(facts.entries, calendar::day(facts.now),
                                      !facts.isLoading && !facts.isDamaged);
  const CalendarSelection selection = facts.selection.value_or(index.latest());
  MacRecordsScreenText text = {.title = copy.text("기록", "Records"),
                               .exportTitle = copy.text("내보내기…", "Export…"),
                               .month = Month::of(index, selection, copy),
                               .dayPane = DayPane::of(index, selection, facts.isLoading, copy),
                               .skipped = Skipped::of(facts.skippedItems, copy)};
  if (index.isEmpty() && facts.isDamaged)
    text.dayPane.message = copy.text(
        "정리 기록을 읽지 못했어요. 다음에 정리할 때 새 기록을 시작하고, 지금 파일은 그 옆에 남겨 둬요.",
        "The cleanup history can't be read. The next cleanup starts a new one and keeps the old file beside "
        "it.");
  if (!index.isEmpty()) text.audit = Audit::of(facts.chain, copy);
  return text;
}
