#include <fmt/format.h>

#include "CleanerCore/History/CleanupAuditEntry.h"
#include "TidewellUI/Wording/TidewellCopy.h"

// What scans, moves and restores are doing and have done.

// Scanning, moving and restoring

std::string TidewellCopy::scanningDefaultLocationsText() const {
  return text("안전한 기본 위치를 스캔하는 중…", "Scanning safe default locations…");
}

std::string TidewellCopy::preparingScanText() const {
  return text("스캔 준비 중", "Preparing scan");
}

std::string TidewellCopy::visitingLabel() const {
  return text("스캔 중", "Visiting");
}

std::string TidewellCopy::scannedLabel() const {
  return text("스캔 항목", "Scanned");
}

std::string TidewellCopy::candidatesLabel() const {
  return text("찾은 항목", "Candidates");
}

std::string TidewellCopy::movingToTrashText() const {
  return text("선택 항목을 휴지통으로 이동하는 중…", "Moving selected items to Trash…");
}

std::string TidewellCopy::movedToTrashTitle() const {
  return text("휴지통으로 이동 완료", "Moved to Trash");
}

std::string TidewellCopy::restoringFromTrashText() const {
  return text("휴지통에서 항목을 되돌리는 중…", "Restoring items from Trash…");
}

std::string TidewellCopy::revealTrashTitle() const {
  return text("휴지통에서 보기", "Show in Trash");
}

std::string TidewellCopy::restoreCompleteTitle() const {
  return text("복원 완료", "Restore complete");
}

std::string TidewellCopy::noCleanupCandidatesTitle() const {
  return text("정리할 항목 없음", "No cleanup candidates");
}

std::string TidewellCopy::noCleanupCandidatesMessage() const {
  return text("안전한 기본 위치가 비어 있거나 최근 수정된 항목은 건너뛰었습니다.",
              "The safe default locations are empty or recently modified items were skipped.");
}

std::string TidewellCopy::adjustScopeTitle() const {
  return text("범위 조정", "Adjust Scope");
}

std::string TidewellCopy::permissionSkippedCount(std::int64_t count) const {
  return text("접근 권한 때문에 {}개 항목을 건너뛰었습니다",
              {"{} item skipped due to access permissions", "{} items skipped due to access permissions"},
              count);
}

std::string TidewellCopy::permissionSkippedAdvice() const {
  return text(
      "건너뛴 경로와 이유는 기록에서 확인할 수 있습니다. 파일 관리자에서 그 폴더를 읽을 수 있게 권한을 바꾼 "
      "뒤 다시 스캔하세요.",
      "Records lists the skipped paths and reasons. Give yourself permission to read those folders in the "
      "file manager, then scan again.");
}

std::string TidewellCopy::reviewSkippedItemsTitle() const {
  return text("건너뛴 항목 검토", "Review Skipped Items");
}

std::string TidewellCopy::scanAgainTitle() const {
  return text("다시 스캔", "Scan Again");
}

std::string TidewellCopy::skippedLabel() const {
  return text("건너뜀", "Skipped");
}

std::string TidewellCopy::trashFirstNote() const {
  return text(
      "이 컴퓨터에서 직접 시작한 정리는 영구 삭제가 아니라 휴지통 이동을 기본으로 합니다.",
      "Cleanup you start on this computer moves files to the Trash and doesn't delete them for good.");
}

std::string TidewellCopy::skipDefaultsNote() const {
  return text(
      "최근 수정 항목은 건너뛰지만, 알려진 프로그램의 캐시는 예외입니다. 심볼릭 링크도 건너뜁니다.",
      "Recent items are skipped, but for the caches of known programs. Symbolic links are skipped, too.");
}

std::string TidewellCopy::itemsWillMoveToTrash(std::int64_t count) const {
  return text("{}개 항목이 휴지통으로 이동됩니다",
              {"{} item will be moved to Trash", "{} items will be moved to Trash"}, count);
}

std::string TidewellCopy::moveSelectionConfirmationTitle() const {
  return text("선택 항목을 휴지통으로 이동할까요?", "Move selected items to Trash?");
}

std::string TidewellCopy::moveSelectionConfirmation(std::int64_t count, std::string_view size) const {
  return text("선택한 {}개 항목({})을 휴지통으로 이동합니다. 경로를 확인했다면 계속하세요.",
              "This will move {} selected items ({}) to Trash. Continue only after reviewing paths.", count,
              size);
}

std::string TidewellCopy::moveConfirmation(std::string_view name, std::string_view size) const {
  return text("‘{}’({}) 항목을 휴지통으로 이동합니다. 경로를 확인했다면 계속하세요.",
              "This will move “{}” ({}) to Trash. Continue only after reviewing its path.", name, size);
}

std::string TidewellCopy::cancelTitle() const {
  return text("취소", "Cancel");
}

std::string TidewellCopy::expansionStateText(bool isExpanded) const {
  return isExpanded ? text("펼침", "Expanded") : text("접힘", "Collapsed");
}

std::string TidewellCopy::noLongerEligibleMessage() const {
  return text(
      "선택한 항목 일부는 더 이상 정리할 수 없습니다. 스캔을 새로 고친 뒤 다시 검토하세요.",
      "Some selected items are no longer eligible for cleanup. Refresh the scan and review them again.");
}

// The history of cleanups

std::string TidewellCopy::cleanupHistoryTitle() const {
  return text("정리 기록", "Cleanup History");
}

std::string TidewellCopy::cleanupHistoryEmptyText() const {
  return text("아직 기록된 정리가 없어요.", "No cleanup activity has been recorded yet.");
}

std::string TidewellCopy::cleanupHistoryLoadingText() const {
  return text("정리 기록을 불러오는 중…", "Loading cleanup history…");
}

std::string TidewellCopy::sharedStorageNote() const {
  return text("파일끼리 저장 공간을 나눠 쓸 수 있어서, 실제로 생기는 공간은 지운 크기보다 작을 수 있어요.",
              "Files can share storage, so the space actually gained can be smaller than the size deleted.");
}

std::string TidewellCopy::auditOperationName(CleanupAuditOperation operation) const {
  return operation == CleanupAuditOperation::clean ? text("정리", "Clean") : text("복원", "Restore");
}

std::string TidewellCopy::auditSourceName(CleanupAuditSource source) const {
  switch (source) {
    case CleanupAuditSource::cleanupDashboard:
      return text("정리 대시보드", "Cleanup dashboard");
    case CleanupAuditSource::macInsights:
      return text("저장 공간 분석", "Storage insights");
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
  if (size.empty())
    return text("{}개 성공, {}개 실패", "{} succeeded, {} failed", entry.succeededItemCount,
                entry.failedItemCount)
           + cancelledText(entry);
  return text("{}개 성공, {}개 실패, {}", "{} succeeded, {} failed, {}", entry.succeededItemCount,
              entry.failedItemCount, std::string(size) + cancelledText(entry));
}

std::string TidewellCopy::auditActionSummary(const CleanupAuditEntry& entry, std::string_view size,
                                             std::string_view time) const {
  if (size.empty())
    return fmt::format("{1}{0}{2}{0}{3}{0}{4}", listSeparator(), auditOperationName(entry.operation),
                       auditEntryTitle(entry), time, resultCountsText(entry, size));
  return text("{}, {}, {}, {}개 성공, {}개 실패, {}{}", "{}, {}, {}, {} succeeded, {} failed, {}{}",
              auditOperationName(entry.operation), auditEntryTitle(entry), time, entry.succeededItemCount,
              entry.failedItemCount, size, cancelledText(entry));
}

// What a scan has skipped

std::string TidewellCopy::itemCountText(std::int64_t count) const {
  return text("{}개", {"{} item", "{} items"}, count);
}

std::string TidewellCopy::skippedItemsNotice(std::int64_t count) const {
  return text(
      "{}개 항목은 건드리지 않았습니다. 이유는 아래에 있습니다.",
      {"{} item was left alone, for the reason below.", "{} items were left alone, for the reasons below."},
      count);
}

std::string TidewellCopy::skippedBucketTitle(SkippedItemSafetySummary::Bucket::Kind kind) const {
  using enum SkippedItemSafetySummary::Bucket::Kind;
  switch (kind) {
    case protectedData:
      return text("보호된 데이터", "Protected data");
    case underVersionControl:
      return text("버전 관리", "Version control");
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
      return text(
          "키링, 메일, 백업, 브라우저 프로필, 다른 사용자의 폴더 같은 보호 데이터는 후보에서 제외합니다.",
          "Protected places such as key rings, mail, backups, browser profiles and other people's folders "
          "stay out of cleanup candidates.");
    case underVersionControl:
      return text("버전 관리 중인 폴더는 건드리지 않습니다.",
                  "Folders under version control are left alone.");
    case recentWork:
      return text("최근 수정된 항목은 진행 중인 작업일 수 있어 보류합니다.",
                  "Recently changed items are held back because they may be active work.");
    case symbolicLinks:
      return text("링크 대상이 안전 범위를 벗어날 수 있어 따라가지 않습니다.",
                  "Links are not followed because their targets can leave the reviewed safety scope.");
    case accessOrMetadata:
      return text("읽을 수 없거나 옮길 권한이 없어 제외했습니다.",
                  "Pebblo can't read the item, or isn't allowed to move it, so it left the item out.");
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
      return text("그 밖의 이유로 제외했습니다.", "Pebblo left the item out for another reason.");
  }
  return {};
}

std::string TidewellCopy::cancelledText(const CleanupAuditEntry& entry) const {
  return entry.wasCancelled ? text(", 취소됨", ", cancelled") : "";
}
