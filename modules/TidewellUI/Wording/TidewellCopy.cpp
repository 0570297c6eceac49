/*
 * Holds fixed phrases as pairs of Korean and English, from which text() makes the one for the
 * copy's language. Values are put in on the way, and a count given with two English forms also
 * picks between singular and plural. Errors pass through skipReasonText before they go into a
 * sentence, and titles that match a category come from categoryName. The functions are const and
 * depend on nothing in the copy but its language.
 */
#include "TidewellUI/Wording/TidewellCopy.h"

#include "CleanerCore/History/CleanupAuditChainReport.h"
#include "CleanerCore/Model/CleanupCategory.h"
#include "TidewellUI/Language/TidewellLocalizer.h"
#include "TidewellUI/Wording/MacCheckDetailPage.h"
#include "TidewellUI/Wording/MacCheckTexts.h"

// The Japanese and Chinese marks are full-width and bring their own spacing, so no space follows
// them. Callers should join parts with the result as it is and add no space themselves.
std::string_view TidewellCopy::listSeparator() const {
  switch (language) {
    case AppLanguage::japanese:
      return "、";
    case AppLanguage::simplifiedChinese:
    case AppLanguage::traditionalChinese:
      return "，";
    default:
      return ", ";
  }
}

// Pages

std::string TidewellCopy::cancelOperationTitle() const {
  return text("작업 취소", "Cancel Operation");
}

// Korean names the total first, so its text takes the values by index: position 1 of count 2 gives
// "2개 중 1번째 선택지" and "Choice 1 of 2".
std::string TidewellCopy::choiceAccessibilityLabel(std::int64_t position, std::int64_t count) const {
  return text("{1}개 중 {0}번째 선택지", "Choice {} of {}", position, count);
}

// The braces choose the overload with two English forms: 1 gives "1 item found", 0 and 5 give "0
// items found" and "5 items found".
std::string TidewellCopy::foundAcrossItemsText(std::int64_t count) const {
  return text("항목 {}개 발견", {"{} item found", "{} items found"}, count);
}

// Visits the route with one overload for each kind of page it can name. A new alternative in the
// route needs an overload here, or the visit doesn't compile.
std::string TidewellCopy::checkTitle(const MacCheckDetailRoute& route) const {
  struct Title {
    // A local struct has no access to the `this` of the method around it, so the copy is handed
    // in. The reference is needed only until the visit returns.
    const TidewellCopy& copy;

    std::string operator()(MacCheckBundle bundle) const { return bundleTitle(bundle, copy); }
    // Without a default, compilers can warn when a new section has no title. The empty string
    // after the switch is for values outside the enumerators.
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
    // Takes the names of the categories, so that the page and its category are called the same.
    // Whatever isn't backups counts as software updates, so a further kind would need a case of
    // its own.
    std::string operator()(MacDeviceFileKind kind) const {
      return copy.categoryName(kind == MacDeviceFileKind::backups ? CleanupCategory::deviceBackups
                                                                  : CleanupCategory::deviceSoftwareUpdates);
    }
    // Custom folders share the name of their category, while the other two pages have titles of
    // their own.
    std::string operator()(MacCheckDetailPage page) const {
      switch (page) {
        case MacCheckDetailPage::customFolders:
          return copy.categoryName(CleanupCategory::customFolder);
        case MacCheckDetailPage::trash:
          return copy.text("휴지통", "Trash");
        case MacCheckDetailPage::systemData:
          return copy.text("또 무엇이 공간을 차지할까", "What else takes up space?");
      }
      return {};
    }
  };
  return std::visit(Title{*this}, route);
}

// Looked up by key in the localizer, not written here as a pair, so a change to the wording
// belongs there.
std::string TidewellCopy::languageTitle() const {
  return TidewellLocalizer::lookup(rawValue(TidewellI18nKey::languageTitle), language);
}

// What stands in the place of a size or another measurement

std::string TidewellCopy::measuringText() const {
  return text("재는 중", "Measuring…");
}

// For before a measurement has begun; measuringText is for while it runs, and couldNotMeasureText
// for when it has failed.
std::string TidewellCopy::notMeasuredYetText() const {
  return text("아직 재지 않음", "Not measured yet");
}

std::string TidewellCopy::couldNotMeasureText() const {
  return text("잴 수 없음", "Couldn't measure");
}

std::string TidewellCopy::couldNotReadText() const {
  return text("읽지 못함", "Couldn't read");
}

// States a result, that there is nothing, where couldNotReadText says that no result could be had.
std::string TidewellCopy::noneText() const {
  return text("없음", "None");
}

// Exports

std::string TidewellCopy::redactedExportNote() const {
  // Names the three things that are replaced and promises no more, so the list has to change
  // together with what the export redacts.
  return text(
      "익명화 내보내기는 로컬 경로, 파일 이름, 경로 기반 ID를 토큰으로 바꿉니다. 완전한 익명성을 보장하지 "
      "않으므로 공유 전 파일을 검토하세요.",
      "Redacted exports replace local paths, file names, and path-based IDs with tokens. This is not a "
      "guarantee of anonymity; review the file before sharing.");
}

// Says "may include", so it also holds for an export that happens to have no paths or history in
// it.
std::string TidewellCopy::fullExportNote() const {
  return text(
      "전체 내보내기는 로컬 경로, 파일 이름, 저장된 기록 세부 정보를 포함할 수 있습니다. 기기 안에서 "
      "검토하거나 의도적으로 공유해야 할 때만 사용하세요.",
      "Full exports may include local paths, file names, and retained history details. Use them only when "
      "you intend to review locally or share those details.");
}

std::string TidewellCopy::scanExportPanelMessage() const {
  return text("Pebblo 스캔 결과를 저장할 위치를 선택하세요.",
              "Choose where to save the Pebblo scan result export.");
}

std::string TidewellCopy::cleanupHistoryExportPanelMessage() const {
  return text("Pebblo 정리 기록을 저장할 위치를 선택하세요.",
              "Choose where to save the Pebblo cleanup history export.");
}

std::string TidewellCopy::exportFailedTitle() const {
  return text("내보내기 실패", "Export Failed");
}

// The error is translated first, so that the sentence doesn't mix languages; a reason that isn't
// known is put in as it came. The translated string is a temporary, which lives until text() has
// returned its own string. The other messages with an error work the same way.
std::string TidewellCopy::scanExportFailed(std::string_view error) const {
  return text("스캔 결과를 저장하지 못했습니다: {}", "Pebblo could not save the scan results: {}",
              skipReasonText(error));
}

std::string TidewellCopy::cleanupHistorySaveFailed(std::string_view error) const {
  return text("정리 기록을 저장하지 못했습니다: {}", "Pebblo could not save the cleanup history: {}",
              skipReasonText(error));
}

// The links between the records of the history

std::string TidewellCopy::recordIntegrityText(const CleanupAuditChainReport& report) const {
  // Only the count that belongs to the status is read: an intact report with 3 verified entries
  // gives "3 records checked: no broken links".
  switch (report.status) {
    case CleanupAuditChainStatus::intact:
      return text("기록 {}건 확인: 끊긴 연결 없음",
                  {"{} record checked: no broken links", "{} records checked: no broken links"},
                  report.verifiedEntryCount);
    // Here the count is of the records without link information, not of those that were checked.
    // The English forms differ in verb and pronoun too, so both are written out whole.
    case CleanupAuditChainStatus::unverifiable:
      return text("기록 무결성: {}건은 연결 정보가 없어 확인할 수 없습니다.",
                  {"Record integrity: {} record carries no link information, so it cannot be checked.",
                   "Record integrity: {} records carry no link information, so they cannot be checked."},
                  report.unverifiableEntryCount);
    // Gives no number and doesn't say which entry it was, or whether it was changed or removed.
    case CleanupAuditChainStatus::broken:
      return text(
          "기록 무결성: 항목이 바뀌었거나 빠졌습니다. 이 기록은 더 이상 남겨진 그대로가 아닙니다.",
          "Record integrity: an entry was changed or removed. This log no longer matches what was written.");
  }
  // For a status outside the enumerators: the text is empty, so a caller would show no verdict.
  return {};
}

std::string TidewellCopy::recordIntegrityLimitTitle() const {
  return text("검증 방식과 한계", "What this checks and what it misses");
}

// "Look the same" refers to records that can't be checked for want of link information, so the
// note makes sense next to the text for the unverifiable status.
std::string TidewellCopy::recordIntegrityLimitNote() const {
  return text(
      "연결 정보를 지운 기록도 이렇게 보여, 그 자리에서 고치거나 뺀 기록은 드러나지 않고 예전 기록과 "
      "구분되지 않습니다.",
      "Records whose link information was deleted look the same, so an edit or removal there does not show "
      "up and cannot be told apart from older records.");
}

// Lists that are kept, and access to folders

std::string TidewellCopy::ignoreListLoadFailed(std::string_view error) const {
  // Tells the user that the list was backed up and reset, so it's true only once the caller has
  // done both. The messages for custom folders and home access that failed to load make the same
  // promise.
  return text("숨긴 항목 목록을 불러오지 못했습니다. 손상된 목록은 백업 후 초기화했습니다: {}",
              "Could not load the hidden items. The saved list was backed up and reset: {}",
              skipReasonText(error));
}

// Claims no backup or reset, unlike the message for loading.
std::string TidewellCopy::ignoreListSaveFailed(std::string_view error) const {
  return text("숨긴 항목 목록을 저장하지 못했습니다: {}", "Could not save the hidden items: {}",
              skipReasonText(error));
}

// Gives the full disk as a possible cause only, and takes no error to put in.
std::string TidewellCopy::changesNotSavedWarning() const {
  return text(
      "지금은 바꾼 것을 저장하지 못해요. 디스크가 가득 찼을 수 있어요. 앱을 닫을 때까지만 적용돼요.",
      "Changes can't be saved now, perhaps because the disk is full. They hold until the app closes.");
}

std::string TidewellCopy::customFoldersLoadFailed(std::string_view error) const {
  return text("사용자 지정 스캔 폴더를 불러오지 못했습니다. 손상된 목록은 백업 후 초기화했습니다: {}",
              "Could not load custom scan folders. The saved folder list was backed up and reset: {}",
              skipReasonText(error));
}

std::string TidewellCopy::customFoldersSaveFailed(std::string_view error) const {
  return text("사용자 지정 스캔 폴더를 저장하지 못했습니다: {}", "Could not save custom scan folders: {}",
              skipReasonText(error));
}

std::string TidewellCopy::homeAccessSaveFailed(std::string_view error) const {
  return text("홈 폴더 접근 권한을 저장하지 못했습니다: {}",
              "Could not save the access to the home folder: {}", skipReasonText(error));
}

std::string TidewellCopy::homeAccessLoadFailed(std::string_view error) const {
  return text("홈 폴더 접근 권한을 불러오지 못했습니다. 손상된 데이터는 백업 후 초기화했습니다: {}",
              "Could not load the saved access to the home folder. It was backed up and reset: {}",
              skipReasonText(error));
}

// Says that the access has already been cleared, so it belongs after that step. Unlike
// homeAccessLoadFailed, it speaks of access that was loaded but couldn't be used.
std::string TidewellCopy::homeAccessResolveFailed(std::string_view error) const {
  return text("홈 폴더 접근 권한을 복원하지 못해 자동 해제했습니다. 다시 허용하세요: {}",
              "Could not use the saved access to the home folder and cleared it. Grant access again: {}",
              skipReasonText(error));
}

// Expiry is the whole cause, so there is no error to add. As above, the access has to be cleared
// before this is shown.
std::string TidewellCopy::homeAccessExpiredMessage() const {
  return text("홈 폴더 접근 권한이 만료되어 자동 해제됐습니다. 다시 허용하세요.",
              "Saved access to the home folder expired and was cleared. Grant access again.");
}

std::string TidewellCopy::revokeAccessTitle() const {
  return text("접근 권한 해제", "Revoke Access");
}

std::string TidewellCopy::selectHomeFolderTitle() const {
  return text("홈 폴더 선택", "Select Home Folder");
}

std::string TidewellCopy::selectHomeFolderMessage() const {
  return text("Pebblo가 사용자의 캐시와 로그를 확인할 수 있도록 홈 폴더를 선택하세요.",
              "Select your home folder so Pebblo can scan user caches and logs.");
}

// Explains why a check passes over such a folder; deviceFolderNotAllowedMessage is for refusing
// one that the user tries to add.
std::string TidewellCopy::deviceFolderSkipNote() const {
  return text("기기 파일 폴더라 점검하지 않습니다.", "This is a device file folder, so the check skips it.");
}

std::string TidewellCopy::deviceFolderNotAllowedMessage() const {
  return text("기기 백업·업데이트 파일 폴더는 사용자 지정 폴더로 추가할 수 없습니다.",
              "Device backup and update folders can’t be added as custom folders.");
}
