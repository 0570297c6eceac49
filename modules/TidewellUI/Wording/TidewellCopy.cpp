#include "TidewellUI/Wording/TidewellCopy.h"

#include <fmt/format.h>

#include "CleanerCore/History/CleanupAuditChainReport.h"
#include "CleanerCore/Model/CleanupCategory.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "TidewellUI/Language/TidewellLocalizer.h"
#include "TidewellUI/Wording/CandidateListGroupingMode.h"
#include "TidewellUI/Wording/CleanupIgnoreDuration.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "text/DateTexts.h"

namespace {

std::string_view itemWord(std::int64_t count) {
  return count == 1 ? "item" : "items";
}

}  // namespace

std::string TidewellCopy::composed(fmt::string_view korean, fmt::string_view english,
                                   fmt::format_args values) const {
  if (language == AppLanguage::korean) return fmt::vformat(korean, values);
  return translateCopy(fmt::vformat(english, values), language);
}

// Pages

std::string TidewellCopy::foundAcrossItemsText(std::int64_t count) const {
  return text(fmt::format("항목 {}개 발견", count), fmt::format("found across {} items", count));
}

std::string TidewellCopy::checkTitle(const MacCheckDetailRoute& route) const {
  struct Title {
    const TidewellCopy& copy;

    std::string operator()(MacCheckBundle bundle) const { return title(bundle, copy.language); }
    std::string operator()(MacInsightFileSection section) const {
      switch (section) {
        case MacInsightFileSection::largeFiles:
          return copy.text("대용량 파일", "Large Files");
        case MacInsightFileSection::downloads:
          return copy.text("다운로드", "Downloads");
        case MacInsightFileSection::duplicates:
          return copy.text("중복 파일", "Duplicates");
        case MacInsightFileSection::security:
          return copy.text("설치 파일 검토", "Installer Review");
      }
      return {};
    }
    std::string operator()(MacDeviceFileKind kind) const {
      return copy.categoryName(kind == MacDeviceFileKind::backups ? CleanupCategory::deviceBackups
                                                                  : CleanupCategory::deviceSoftwareUpdates);
    }
    std::string operator()(MacCheckDetailPage page) const {
      switch (page) {
        case MacCheckDetailPage::customFolders:
          return copy.categoryName(CleanupCategory::customFolder);
        case MacCheckDetailPage::trash:
          return copy.text("휴지통", "Trash");
        case MacCheckDetailPage::systemData:
          return copy.text("시스템 데이터", "System Data");
      }
      return {};
    }
  };
  return std::visit(Title{*this}, route);
}

std::string TidewellCopy::languageTitle() const {
  return TidewellLocalizer::lookup(rawValue(TidewellI18nKey::languageTitle), language);
}

// Exports

std::string TidewellCopy::scanExportFailed(std::string_view error) const {
  return text(fmt::format("스캔 결과를 저장하지 못했습니다: {}", error),
              fmt::format("Pebblo could not save the scan results: {}", error));
}

std::string TidewellCopy::cleanupHistorySaveFailed(std::string_view error) const {
  return text(fmt::format("정리 기록을 저장하지 못했습니다: {}", error),
              fmt::format("Pebblo could not save the cleanup history: {}", error));
}

// The links between the records of the history

std::string TidewellCopy::recordIntegrityText(const CleanupAuditChainReport& report) const {
  switch (report.status) {
    case CleanupAuditChainStatus::intact:
      return text(fmt::format("기록 {}건 확인: 끊긴 연결 없음", report.verifiedEntryCount),
                  fmt::format("{} records checked: no broken links", report.verifiedEntryCount));
    case CleanupAuditChainStatus::unverifiable:
      return text(
          fmt::format("기록 무결성: {}건은 연결 정보가 없어 확인할 수 없습니다.",
                      report.unverifiableEntryCount),
          fmt::format("Record integrity: {} records carry no link information, so they cannot be checked.",
                      report.unverifiableEntryCount));
    case CleanupAuditChainStatus::broken:
      return text(
          "기록 무결성: 항목이 바뀌었거나 빠졌습니다. 이 기록은 더 이상 남겨진 그대로가 아닙니다.",
          "Record integrity: an entry was changed or removed. This log no longer matches what was written.");
  }
  return {};
}

// Lists that are kept, and access to folders

std::string TidewellCopy::ignoreListLoadFailed(std::string_view error) const {
  return text(
      fmt::format("숨긴 항목 목록을 불러오지 못했습니다. 손상된 목록은 백업 후 초기화했습니다: {}", error),
      fmt::format("Could not load ignored cleanup items. The saved ignore list was backed up and reset: {}",
                  error));
}

std::string TidewellCopy::ignoreListSaveFailed(std::string_view error) const {
  return text(fmt::format("숨긴 항목 목록을 저장하지 못했습니다: {}", error),
              fmt::format("Could not save ignored cleanup items: {}", error));
}

std::string TidewellCopy::customFoldersLoadFailed(std::string_view error) const {
  return text(
      fmt::format("사용자 지정 스캔 폴더를 불러오지 못했습니다. 손상된 목록은 백업 후 초기화했습니다: {}",
                  error),
      fmt::format("Could not load custom scan folders. The saved folder list was backed up and reset: {}",
                  error));
}

std::string TidewellCopy::customFoldersSaveFailed(std::string_view error) const {
  return text(fmt::format("사용자 지정 스캔 폴더를 저장하지 못했습니다: {}", error),
              fmt::format("Could not save custom scan folders: {}", error));
}

std::string TidewellCopy::homeAccessSaveFailed(std::string_view error) const {
  return text(fmt::format("홈 폴더 접근 권한을 저장하지 못했습니다: {}", error),
              fmt::format("Could not save home folder access bookmark: {}", error));
}

std::string TidewellCopy::homeAccessLoadFailed(std::string_view error) const {
  return text(
      fmt::format("홈 폴더 접근 권한을 불러오지 못했습니다. 손상된 데이터는 백업 후 초기화했습니다: {}",
                  error),
      fmt::format(
          "Could not load home folder access bookmark. The saved bookmark was backed up and reset: {}",
          error));
}

std::string TidewellCopy::homeAccessResolveFailed(std::string_view error) const {
  return text(
      fmt::format("홈 폴더 접근 권한을 복원하지 못해 자동 해제했습니다. 다시 허용하세요: {}", error),
      fmt::format("Could not resolve home folder access bookmark and cleared it. Grant access again: {}",
                  error));
}

// What can be cleaned up: the list, its selection and its filters

std::string TidewellCopy::selectionStateText(bool isPartial, bool isAll) const {
  if (isPartial) return text("일부 항목 선택됨", "Some items selected");
  if (isAll) return text("모든 항목 선택됨", "All items selected");
  return text("선택된 항목 없음", "No items selected");
}

std::string TidewellCopy::visibleSelectionStateText(bool isPartial, bool isAll) const {
  if (isPartial) return text("보이는 항목 일부 선택됨", "Some visible items selected");
  if (isAll) return text("보이는 항목 모두 선택됨", "All visible items selected");
  return text("보이는 항목이 선택되지 않음", "No visible items selected");
}

std::string TidewellCopy::selectionStatusText(bool isSelected) const {
  return isSelected ? selectedLabel() : text("선택되지 않음", "Not selected");
}

std::string TidewellCopy::groupingModeTitle(CandidateListGroupingMode mode) const {
  switch (mode) {
    case CandidateListGroupingMode::flat:
      return text("그룹 없음", "No grouping");
    case CandidateListGroupingMode::category:
      return text("분류별", "By category");
    case CandidateListGroupingMode::safety:
      return text("안전 등급별", "By safety");
  }
  return {};
}

std::string TidewellCopy::visibleCountText(std::int64_t shown, std::int64_t total) const {
  if (shown == total) return text(fmt::format("총 {}개 항목", shown), fmt::format("{} items", shown));
  return text(fmt::format("{}개 중 {}개 표시", total, shown),
              fmt::format("{} of {} items shown", shown, total));
}

std::string TidewellCopy::selectionSummary(std::int64_t count, std::string_view size,
                                           std::int64_t hidden) const {
  if (hidden < 1)
    return text(fmt::format("{}개 선택, 모두 {}", count, size),
                fmt::format("{} selected, {} in total", count, size));
  return text(
      fmt::format("{}개 선택, 모두 {}, 숨겨진 선택 {}개 포함", count, size, hidden),
      fmt::format("{} selected, {} in total, including {} hidden {}", count, size, hidden, itemWord(hidden)));
}

std::string TidewellCopy::hiddenSelectedItemsWarning(std::int64_t hidden) const {
  if (hidden < 1) return {};
  return text(
      fmt::format("현재 필터 때문에 보이지 않는 선택 항목 {}개도 함께 휴지통으로 이동됩니다. 필터를 조정해 "
                  "숨겨진 항목을 표시하고 선택 해제하거나, 휴지통으로 이동하기 전 정리를 취소하세요.",
                  hidden),
      hidden == 1
          ? "1 hidden selected item is included because of the current filters. Adjust filters to reveal and "
            "deselect hidden items, or cancel cleanup before moving items to Trash."
          : fmt::format(
              "{} hidden selected items are included because of the current filters. Adjust filters to "
              "reveal and deselect hidden items, or cancel cleanup before moving items to Trash.",
              hidden));
}

std::string TidewellCopy::middleDotJoined(std::string_view first, std::string_view second) const {
  return fmt::format("{} · {}", first, second);
}

// Hiding and revealing

std::string TidewellCopy::revealOpenedParentFolder(std::string_view path) const {
  return text(fmt::format("항목이 더 이상 존재하지 않아 상위 폴더를 열었습니다.\n{}", path),
              fmt::format("The item no longer exists, so the parent folder was opened.\n{}", path));
}

std::string TidewellCopy::revealFailed(std::string_view path) const {
  return text(fmt::format("Finder에서 이 항목을 열 수 없습니다.\n{}", path),
              fmt::format("Finder could not open this item.\n{}", path));
}

std::string TidewellCopy::hiddenCountText(std::int64_t count) const {
  const std::string word = translateCopy(itemWord(count), language);
  return text(fmt::format("{}개 숨김", count), fmt::format("{} hidden {}", count, word));
}

std::string TidewellCopy::ignoreDurationTitle(CleanupIgnoreDuration duration) const {
  switch (duration) {
    case CleanupIgnoreDuration::oneDay:
      return text("하루 동안 숨기기", "Snooze for 1 day");
    case CleanupIgnoreDuration::oneWeek:
      return text("일주일 동안 숨기기", "Snooze for 1 week");
    case CleanupIgnoreDuration::untilShownAgain:
      return text("다시 표시할 때까지 숨기기", "Hide until shown again");
  }
  return {};
}

std::string TidewellCopy::ignoredItemStatus(CleanupIgnoreDuration duration,
                                            std::optional<Date> expiresAt) const {
  if (duration == CleanupIgnoreDuration::untilShownAgain)
    return text("사용자가 다시 표시할 때까지 정리 항목 검토 화면에서 이 기기에서만 숨깁니다.",
                "Locally hidden from cleanup review until you show it again.");
  if (!expiresAt)
    return text("정리 항목 검토 화면에서 임시로 숨깁니다.",
                "Temporarily hidden from cleanup review on this device.");
  const std::string date = DateTexts(rawValue(language)).mediumWithTime(*expiresAt);
  return text(fmt::format("정리 항목 검토 화면에서 {}까지 이 기기에서만 숨깁니다.", date),
              fmt::format("Locally hidden from cleanup review until {}.", date));
}

// Scanning, moving and restoring

std::string TidewellCopy::percentCompleteText(int percent) const {
  return text(fmt::format("{}% 진행", percent), fmt::format("{}% complete", percent));
}

std::string TidewellCopy::permissionSkippedCount(std::int64_t count) const {
  const std::string word = translateCopy(itemWord(count), language);
  return text(fmt::format("접근 권한 때문에 {}개 항목을 건너뛰었습니다", count),
              fmt::format("{} {} skipped due to access permissions", count, word));
}

std::string TidewellCopy::itemsWillMoveToTrash(std::int64_t count) const {
  return text(fmt::format("{}개 항목이 휴지통으로 이동됩니다", count),
              fmt::format("{} items will be moved to Trash", count));
}

std::string TidewellCopy::moveSelectionConfirmation(std::int64_t count, std::string_view size) const {
  return text(fmt::format("선택한 {}개 항목({})을 휴지통으로 이동합니다. 주의·수동 확인 등급 항목은 실행 "
                          "중인 앱이나 개발 도구에 영향을 줄 수 있습니다. 경로를 확인했다면 계속하세요.",
                          count, size),
              fmt::format("This will move {} selected items ({}) to Trash. Caution and manual-review items "
                          "can affect running apps or developer tools. Continue only after reviewing paths.",
                          count, size));
}

std::string TidewellCopy::restoreResultText(std::int64_t restored, std::int64_t failed) const {
  return text(fmt::format("{}개 복원됨, {}개 실패", restored, failed),
              fmt::format("{} restored, {} failed", restored, failed));
}

// The history of cleanups

std::string TidewellCopy::auditOperationName(CleanupAuditOperation operation) const {
  return operation == CleanupAuditOperation::clean ? text("정리", "Clean") : text("복원", "Restore");
}

std::string TidewellCopy::auditSourceName(CleanupAuditSource source) const {
  switch (source) {
    case CleanupAuditSource::cleanupDashboard:
      return text("정리 대시보드", "Cleanup dashboard");
    case CleanupAuditSource::macInsights:
      return text("저장 공간 분석", "Mac insights");
    case CleanupAuditSource::iOSSandbox:
      return text("iOS 샌드박스", "iOS sandbox");
  }
  return {};
}

std::string TidewellCopy::auditEntryTitle(const CleanupAuditEntry& entry) const {
  if (!entry.trigger) return auditSourceName(entry.source);
  switch (*entry.trigger) {
    case CleanupAuditTrigger::autoClean:
      return text("자동 비우기", "Automatic cleanup");
    case CleanupAuditTrigger::autoCleanTrashPurge:
      return text("이 앱이 휴지통에 옮긴 것을 자동으로 비움",
                  "Automatic emptying of items this app moved to Trash");
    case CleanupAuditTrigger::manualTrashPurge:
      return text("휴지통에서 지움", "Deleted from Trash");
    case CleanupAuditTrigger::emptyTrash:
      return text("휴지통 비우기", "Empty Trash");
  }
  return {};
}

std::string TidewellCopy::resultCountsText(const CleanupAuditEntry& entry, std::string_view size) const {
  return outcomeText("", entry, size);
}

std::string TidewellCopy::auditActionSummary(const CleanupAuditEntry& entry, std::string_view size,
                                             std::string_view time) const {
  return outcomeText(
      fmt::format("{}, {}, {}, ", auditOperationName(entry.operation), auditEntryTitle(entry), time), entry,
      size);
}

std::string TidewellCopy::outcomeText(std::string_view start, const CleanupAuditEntry& entry,
                                      std::string_view size) const {
  const std::string cancelled = entry.wasCancelled ? text(", 취소됨", ", cancelled") : "";
  return text(fmt::format("{}{}개 성공, {}개 실패, {}{}", start, entry.succeededItemCount,
                          entry.failedItemCount, size, cancelled),
              fmt::format("{}{} succeeded, {} failed, {}{}", start, entry.succeededItemCount,
                          entry.failedItemCount, size, cancelled));
}

// What a scan has skipped

std::string TidewellCopy::itemCountText(std::int64_t count) const {
  return text(fmt::format("{}개", count), fmt::format("{} {}", count, itemWord(count)));
}

std::string TidewellCopy::notSelectedItemsNotice(std::int64_t count) const {
  return text(fmt::format("{}개 항목은 정리 대상으로 선택되지 않았습니다. 보호 경로, 최근 작업, 링크, "
                          "접근/메타데이터 문제, 스캔 예산 초과를 먼저 이유별로 확인하세요.",
                          count),
              count == 1 ? "1 item was not selected for cleanup. Review the safety reason before changing "
                           "permissions, moving files, or rescanning."
                         : fmt::format("{} items were not selected for cleanup. Review the safety reasons "
                                       "before changing permissions, moving files, or rescanning.",
                                       count));
}

std::string TidewellCopy::skippedItemsNotice(std::int64_t count) const {
  return text(fmt::format("{}개 항목은 없거나, 비어 있거나, 최근 수정되었거나, 심볼릭 링크이거나, 접근할 수 "
                          "없어 제외되었습니다. 제외된 항목은 정리 대상에서 빠지므로, 권한을 바꾸거나 다시 "
                          "스캔하기 전에 이유를 확인하세요.",
                          count),
              fmt::format("{} items were skipped because they were missing, empty, recently modified, "
                          "symbolic links, or inaccessible. Skipped items are not selected for cleanup; "
                          "review reasons before changing permissions or rescanning.",
                          count));
}

std::string TidewellCopy::skippedBucketTitle(SkippedItemSafetySummary::Bucket::Kind kind) const {
  using enum SkippedItemSafetySummary::Bucket::Kind;
  switch (kind) {
    case protectedData:
      return text("보호된 데이터", "Protected data");
    case recentWork:
      return text("최근 작업", "Recent work");
    case symbolicLinks:
      return text("심볼릭 링크", "Symbolic links");
    case accessOrMetadata:
      return text("접근/메타데이터", "Access or metadata");
    case emptyOrMissing:
      return text("없거나 빈 항목", "Empty or missing");
    case scanBudget:
      return text("스캔 예산", "Scan budget");
    case scanRootBoundary:
      return text("스캔 경계", "Scan boundary");
    case other:
      return text("기타 이유", "Other reason");
  }
  return {};
}

std::string TidewellCopy::skippedBucketExplanation(SkippedItemSafetySummary::Bucket::Kind kind) const {
  using enum SkippedItemSafetySummary::Bucket::Kind;
  switch (kind) {
    case protectedData:
      return text("iCloud, 사진, 키체인, Mail/Messages 같은 보호 데이터는 후보에서 제외합니다.",
                  "Protected locations such as iCloud, Photos, Keychain, Mail, and Messages stay out of "
                  "cleanup candidates.");
    case recentWork:
      return text("최근 수정된 항목은 진행 중인 작업일 수 있어 보류합니다.",
                  "Recently changed items are held back because they may be active work.");
    case symbolicLinks:
      return text("링크 대상이 안전 범위를 벗어날 수 있어 따라가지 않습니다.",
                  "Links are not followed because their targets can leave the reviewed safety scope.");
    case accessOrMetadata:
      return text("권한이나 속성 정보를 확인하지 못해 보수적으로 제외했습니다.",
                  "Pebblo could not confirm access or file metadata, so it left the item out.");
    case emptyOrMissing:
      return text("정리할 바이트가 없거나 더 이상 존재하지 않는 항목입니다.",
                  "The item has no cleanup bytes or no longer exists at the scanned path.");
    case scanBudget:
      return text("대화형 스캔에서 안전한 시간/크기 예산을 넘겨 보류했습니다.",
                  "The interactive scan reached a safe time or size budget and held the item back.");
    case scanRootBoundary:
      return text("사용자가 고른 최상위 스캔 폴더 자체는 정리 후보가 아닙니다.",
                  "The top-level folder you chose to scan is context, not a cleanup candidate.");
    case other:
      return text("원시 이유를 확인한 뒤 다시 스캔하거나 범위를 조정하세요.",
                  "Review the raw reason before rescanning or changing scope.");
  }
  return {};
}

std::string TidewellCopy::skipReasonText(std::string_view reason) const {
  static constexpr std::pair<std::string_view, std::string_view> koreanTexts[] = {
      {StorageScannerSkipReason::folderDoesNotExist, "폴더가 없거나 폴더가 아닙니다."},
      {StorageScannerSkipReason::symbolicLinkSkipped, "안전을 위해 심볼릭 링크는 건너뜁니다."},
      {StorageScannerSkipReason::protectedUserDataPath, "보호된 사용자 데이터 경로입니다."},
      {StorageScannerSkipReason::containsProtectedUserData, "보호된 사용자 데이터가 포함되어 있습니다."},
      {StorageScannerSkipReason::recentlyModified, "최근에 수정되어 건너뜁니다."},
      {StorageScannerSkipReason::emptyItem, "비어 있는 항목입니다."},
      {StorageScannerSkipReason::folderInventoryLimitExceeded,
       "한 번에 안전하게 확인할 수 있는 항목 수를 초과해 건너뜁니다."},
      {StorageScannerSkipReason::duplicateHashBudgetExceeded,
       "중복 확인을 위해 한 번에 해시할 수 있는 파일 크기를 초과해 건너뜁니다."},
      {StorageScannerSkipReason::duplicateFingerprintBudgetExceeded,
       "중복 확인을 위해 한 번에 샘플링할 수 있는 파일 수나 용량을 초과해 건너뜁니다."},
      {StorageScannerSkipReason::couldNotEnumerateFolder, "폴더 내용을 확인할 수 없습니다."},
      {StorageScannerSkipReason::scanRootIsNotCandidate,
       "스캔을 시작한 최상위 폴더는 정리할 항목이 아닙니다."},
      {StorageScannerSkipReason::couldNotEnumeratePackage, "패키지 내용을 확인할 수 없습니다."},
      {"Could not start security-scoped access for custom folder. Remove and add the folder again, or grant "
       "Files & Folders or Full Disk Access.",
       "사용자 지정 폴더에 접근할 수 없습니다. 폴더를 다시 추가하거나 파일 및 폴더 또는 전체 디스크 접근 "
       "권한을 확인하세요."},
      {"Could not start security-scoped access for the home folder grant. Revoke and re-grant home folder "
       "access from Settings, then rescan.",
       "홈 폴더에 접근할 수 없습니다. 설정에서 홈 폴더 접근을 해제한 뒤 다시 허용하고 스캔하세요."},
  };
  const auto known =
      std::ranges::find(koreanTexts, reason, &std::pair<std::string_view, std::string_view>::first);
  return known == std::end(koreanTexts) ? std::string(reason) : text(known->second, reason);
}
