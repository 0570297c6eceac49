/*
 * Words what a scan passed over and what the user can do about it. The two functions that give
 * advice choose among three texts in the same order: a count of skipped items first, then custom
 * folders, then a general hint.
 */
#include "TidewellUI/Wording/SkippedItemTexts.h"

#include "CleanerCore/Scan/DeviceFileRootMatch.h"
#include "foundation/HostFolders.h"

// A path that rootURL recognises is replaced by its root before the home folder is shortened, so
// several paths below one root give the same text. Other paths pass through value_or unchanged.
std::string tildeAbbreviatedPath(const Path& url) {
  return HostFolders().abbreviated(DeviceFileRootMatch::rootURL(url).value_or(url));
}

std::string deviceItemCountText(std::int64_t count, const TidewellCopy& copy) {
  return copy.text("기기 파일 {}개", {"{} device item", "{} device items"}, count);
}

// The caller passes the number left over, not the total: with 12 skipped and 5 shown, it passes 7.
std::string moreSkippedItemsText(std::int64_t count, const TidewellCopy& copy) {
  return copy.text("외 {}개 항목 더 있음", {"{} more skipped item", "{} more skipped items"}, count);
}

// The second sentence speaks of a list below, so the text needs to stand above one.
std::string skippedForPermissionText(std::int64_t count, const TidewellCopy& copy) {
  return copy.text(
      "접근 권한 때문에 {}개 항목을 건너뛰었습니다. 아래 목록은 읽을 수 있었던 범위입니다.",
      {"Skipped {} item because of access permissions. The list below covers only what could be read.",
       "Skipped {} items because of access permissions. The list below covers only what could be read."},
      count);
}

// Skipped items win over custom folders: with a skipCount of 2 and custom folders, the text is
// about the 2 items. The count also picks the English form, "its folder" or "their folders".
std::string permissionSkipGuidance(std::int64_t skipCount, bool hasCustomFolders, const TidewellCopy& copy) {
  if (skipCount > 0)
    return copy.text(
        "건너뛴 {}개 항목은 권한 문제로 보입니다. 파일 관리자에서 그 폴더를 읽을 수 있게 권한을 바꾼 뒤 다시 "
        "스캔하세요.",
        {"{} skipped item looks permission-related. Give yourself permission to read its folder in the file "
         "manager, then scan again.",
         "{} skipped items look permission-related. Give yourself permission to read their folders in the "
         "file manager, then scan again."},
        skipCount);
  // No skipped items were counted here, so the text speaks of results that may look empty instead
  // of a known failure.
  if (hasCustomFolders)
    return copy.text(
        "사용자 지정 폴더는 추가한 폴더 안에서만 읽습니다. 결과가 비어 있으면 파일 관리자에서 그 폴더를 읽을 "
        "권한이 있는지 확인하세요.",
        "Pebblo reads custom folders only within what you added. If results look empty, check in the file "
        "manager that you have permission to read the folder.");
  return copy.text("결과가 비어 있거나 권한 오류가 보이면 예시 경로와 제외 이유를 확인한 뒤 다시 스캔하세요.",
                   "If results look empty or permission errors appear, review the sample paths and scan "
                   "again after updating access.");
}

// Tests in the same order as permissionSkipGuidance, but speaks of the latest scan as past
// evidence and sends the user to Records for the paths.
std::string permissionEvidenceSummary(std::int64_t skipCount, bool hasCustomFolders,
                                      const TidewellCopy& copy) {
  if (skipCount > 0)
    return copy.text(
        "최근 스캔에서 접근 권한 때문에 건너뛴 항목 {}개를 찾았습니다. 이 안내는 현재 또는 이후 접근을 "
        "보장하지 않습니다. 기록에서 건너뛴 경로를 확인하고 필요한 권한을 직접 조정한 뒤 다시 스캔하세요.",
        {"The latest scan found {} permission-related skipped item. This evidence does not guarantee current "
         "or future access. Review the skipped paths in Records, adjust access yourself, then scan again.",
         "The latest scan found {} permission-related skipped items. This evidence does not guarantee "
         "current or future access. Review the skipped paths in Records, adjust access yourself, then scan "
         "again."},
        skipCount);
  if (hasCustomFolders)
    return copy.text(
        "사용자 지정 폴더는 추가한 폴더 안에서만 읽습니다. 결과가 비어 있으면 파일 관리자에서 그 폴더를 읽을 "
        "권한이 있는지 확인한 뒤 다시 스캔하세요.",
        "Pebblo reads custom folders only within what you added. If results look empty, check in the file "
        "manager that you have permission to read the folder, then scan again.");
  // Stands for a skipCount of zero without custom folders, and says that there is no recent access
  // log.
  return copy.text(
      "최근 스캔 접근 기록이 없습니다. 결과가 예상과 다르면 예시 경로와 제외 이유를 확인한 뒤 다시 "
      "스캔하세요.",
      "No recent access log is available. If results do not match expectations, review sample paths and scan "
      "again after updating access.");
}
