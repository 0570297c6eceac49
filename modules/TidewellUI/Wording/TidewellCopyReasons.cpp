#include <algorithm>
#include <charconv>

#include "CleanerCore/Model/CleaningError.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "CleanerCore/Trash/TrashTreeRemover.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "text/SystemTexts.h"

// Why something was skipped, refused or failed. Reasons are stored in English, since they are told apart by
// their words, and put into the user's language when they are shown. Where people read other words in
// English, too, these stand in the third place.

namespace {

struct Reason {
  std::string_view stored, korean;
  std::string_view english = stored;
};

constexpr Reason wholeReasons[] = {
    {StorageScannerSkipReason::folderDoesNotExist, "폴더가 없거나 폴더가 아닙니다."},
    {StorageScannerSkipReason::folderDoesNotAnswer, "폴더가 응답하지 않습니다."},
    {StorageScannerSkipReason::otherVolume, "다른 디스크나 하위 볼륨, 네트워크 폴더가 시작되는 곳입니다."},
    {StorageScannerSkipReason::folderOnMissingDisk,
     "디스크가 연결되어 있지 않습니다. 연결한 뒤 다시 점검하세요."},
    {StorageScannerSkipReason::noTrash, "디스크에 휴지통이 없습니다."},
    {nothingStored, "디스크에 아무것도 저장할 수 없습니다. 가득 찼거나 연결이 끊겼을 수 있습니다."},
    {StorageScannerSkipReason::trashOfAdministrator,
     "휴지통이 관리자 소유입니다. 터미널에서 ‘sudo chown $USER ~/.local/share/Trash{,/files,/info}’ 명령을 "
     "실행하면 내 휴지통이 됩니다."},
    {StorageScannerSkipReason::searchTimeExceeded, "시간이 부족해 모두 찾아보지 못했습니다."},
    {StorageScannerSkipReason::symbolicLinkSkipped, "안전을 위해 심볼릭 링크는 건너뜁니다."},
    {StorageScannerSkipReason::protectedUserDataPath, "보호된 사용자 데이터 경로입니다."},
    {StorageScannerSkipReason::containsProtectedUserData, "안에 있는 보호된 항목은 그대로 둡니다.",
     "Something in it is protected and stays"},
    {StorageScannerSkipReason::underVersionControl, "버전 관리 중인 작업이 들어 있습니다."},
    {StorageScannerSkipReason::listenedTo, "실행 중인 프로그램에 필요한 것일 수 있습니다."},
    {StorageScannerSkipReason::recentlyModified, "최근에 수정되어 건너뜁니다."},
    {StorageScannerSkipReason::emptyItem, "비어 있는 항목입니다."},
    {StorageScannerSkipReason::folderInventoryLimitExceeded,
     "한 번에 안전하게 확인할 수 있는 항목 수를 초과해 건너뜁니다."},
    {StorageScannerSkipReason::duplicateHashBudgetExceeded,
     "중복 확인을 위해 한 번에 해시할 수 있는 파일 크기를 초과해 건너뜁니다."},
    {StorageScannerSkipReason::duplicateFingerprintBudgetExceeded,
     "중복 확인을 위해 한 번에 샘플링할 수 있는 파일 수나 용량을 초과해 건너뜁니다."},
    {StorageScannerSkipReason::couldNotEnumerateFolder, "폴더 내용을 확인할 수 없습니다."},
    {StorageScannerSkipReason::scanRootIsNotCandidate, "스캔을 시작한 최상위 폴더는 정리할 항목이 아닙니다."},
    {StorageScannerSkipReason::customFolderAccessRefused,
     "이 폴더를 열 수 없습니다. 설정에서 제거한 뒤 다시 추가하세요.",
     "This folder can't be opened. Remove it in the settings and add it again."},
    {StorageScannerSkipReason::homeFolderAccessRefused,
     "홈 폴더를 열 수 없습니다. 설정에서 다시 선택한 뒤 다시 점검하세요.",
     "The home folder can't be opened. Choose it again in the settings, then check again."},
    {StorageScannerSkipReason::folderIsClosed,
     "이 폴더에 접근할 수 없습니다. 파일 관리자에서 권한을 바꾼 뒤 다시 점검하세요."},
    {StorageScannerSkipReason::folderOfAdministrator,
     "관리자 소유의 폴더입니다. 터미널에서 ‘sudo chown -R $USER’ 뒤에 폴더 경로를 붙여 실행하면 내 폴더가 "
     "됩니다."},
    {StorageScannerSkipReason::homeOfAnotherUser,
     "다른 사용자 소유의 폴더이며, 다른 사용자의 항목은 목록에 나오지 않습니다. 서버에 있는 폴더라면 그곳의 "
     "사용자 번호가 다를 수 있으니 서버 관리자에게 문의하세요."},
    {StorageScannerSkipReason::freesNothing,
     "다른 폴더에서도 같은 파일을 쓰고 있어 비워도 공간이 늘지 않습니다."},
    {StorageScannerSkipReason::customFolderHoldsDeviceFiles,
     "기기 백업이나 업데이트 파일이 든 사용자 지정 폴더라 스캔하지 않습니다."},
    {StorageScannerSkipReason::customFolderOnFurtherDisk,
     "USB 메모리 등 다른 디스크에 있는 폴더는 추가할 수 없습니다."},
    {"Skipped because the kept copy of this duplicate set is missing, changed, or unreadable since the scan.",
     "남겨 둘 사본이 없거나 바뀌었거나 읽을 수 없어 건너뜁니다.",
     "The copy to keep is gone, has changed or can't be read."},
    {"Custom folder stale bookmark. Remove and add this folder again before cleanup.",
     "같은 자리에 다른 폴더가 있습니다. 폴더를 제거한 뒤 다시 추가하세요.",
     "Another folder is in its place now. Remove it in the settings and add it again."},
    {rawValue(TrashRemovalProblem::entryOnOtherVolume), "안에 다른 디스크가 연결되어 있습니다.",
     "Another disk is mounted in it"},
    {rawValue(TrashRemovalProblem::itemOnOtherVolume), "다른 디스크에 있는 항목입니다.",
     "It is on another disk"},
    {rawValue(TrashRemovalProblem::stopped), "지우는 도중에 멈췄습니다.",
     "Stopped while it was being deleted"},
    {rawValue(TrashRemovalProblem::moved), "지우는 도중에 다른 곳으로 옮겨졌습니다.",
     "It was moved elsewhere while it was being deleted"},
    {rawValue(TrashRemovalProblem::nestedTooDeeply), "폴더가 너무 깊이 겹쳐 있습니다.",
     "Its folders are nested too deeply"},
    {rawValue(TrashRemovalProblem::folderChanged), "지우기 전에 폴더가 바뀌었습니다.",
     "A folder changed before it could be deleted"},
    {rawValue(TrashRemovalProblem::diskMissing), "디스크가 없거나 읽을 수 없습니다.",
     "Its disk isn't there, or can't be read"},
    {rawValue(TrashRemovalProblem::itemStillPresent), "지운 뒤에도 항목이 남아 있습니다.",
     "It was still there after it was deleted"},
    // What the system says most often: its own translations are clumsy, and not installed everywhere.
    {"Permission denied", "권한이 없습니다."},
    {"Operation not permitted", "허용되지 않은 작업입니다."},
    {"No space left on device", "디스크가 가득 찼습니다.", "The disk is full"},
    {"Read-only file system", "읽기만 할 수 있는 디스크입니다.", "The disk is read-only"},
    {"No such file or directory", "항목이 없습니다."},
    {"Directory not empty", "폴더가 비어 있지 않습니다."},
    {"Device or resource busy", "다른 프로그램이 쓰고 있습니다."},
    {"Input/output error", "디스크를 읽거나 쓰지 못했습니다."},
};

/// Reasons that end with the path that they are about, or with another reason.
constexpr Reason beginnings[] = {
    {onlyPartDeleted, "폴더의 일부만 지울 수 있었습니다: "},
    {StorageScannerSkipReason::trashToBeAllowed,
     "디스크에 휴지통이 없고 관리자만 허용할 수 있습니다. 터미널에서 다음 명령을 실행한 뒤 다시 "
     "점검하세요: "},
    {StorageScannerSkipReason::diskOfAdministrator,
     "디스크 전체가 관리자 소유입니다. /etc/fstab의 디스크 옵션에 다음을 추가하고 컴퓨터를 다시 시작한 뒤 "
     "점검하세요: "},
    {trashNotMade, "디스크에 휴지통이 없고 만들 수도 없었습니다: "},
    {"Path is outside the active scan scope: ", "이번 스캔 범위 밖의 경로입니다: "},
    {"Refusing to clean critical path: ", "시스템에 중요한 경로라 정리하지 않습니다: "},
    {"Refusing to clean protected user data path: ", "보호된 사용자 데이터라 정리하지 않습니다: "},
    {"Refusing to clean symbolic link: ", "심볼릭 링크라 정리하지 않습니다: "},
    {"Could not verify file attributes safely: ", "파일 속성을 안전하게 확인하지 못했습니다: "},
    {"Refusing to clean because the item changed since it was scanned: ",
     "스캔한 뒤에 바뀐 항목이라 정리하지 않습니다: "},
    {"Refusing to clean because the item changed since the scan result: ",
     "스캔한 뒤에 바뀐 항목이라 정리하지 않습니다: "},
    {"Refusing to clean because its program is running: ", "프로그램이 실행 중이라 정리하지 않습니다: "},
    {"Refusing to clean because validation exceeded the scanned item limit: ",
     "한 번에 확인할 수 있는 항목 수를 넘어 정리하지 않습니다: "},
    {"Could not verify cleanup operation after it completed: ",
     "정리가 끝난 뒤 결과를 확인하지 못했습니다: "},
    {"Could not restore because the trashed item is missing: ", "휴지통에 항목이 없어 되돌리지 못했습니다: "},
    {"Could not restore because an item already exists at: ",
     "같은 자리에 이미 항목이 있어 되돌리지 못했습니다: ",
     "Could not restore because an item already exists there: "},
    {"Could not restore because the trashed item identity is unavailable: ",
     "휴지통의 항목을 확인할 수 없어 되돌리지 못했습니다: "},
    {"Could not restore because the trashed item changed: ", "휴지통의 항목이 바뀌어 되돌리지 못했습니다: "},
    {"Could not restore because a part of the trashed item was deleted: ",
     "휴지통의 항목 일부가 지워져 되돌리지 못했습니다: "},
    {"The folder it came from is gone or was replaced: ", "원래 있던 폴더가 없어졌거나 바뀌었습니다: "},
    {folderOfAnotherUser, "원래 있던 폴더가 이제 다른 사용자의 것입니다: "},
    {"Its disk is missing or cannot be read: ", "디스크가 없거나 읽을 수 없습니다: "},
    {"Selected item is not an accessible folder: ", "열 수 있는 폴더가 아닙니다: "},
    {"Selected folder is too broad or protected for cleanup scanning: ",
     "범위가 너무 넓거나 보호된 폴더라 스캔하지 않습니다: "},
    {"Selected item is not a folder: ", "폴더가 아닙니다: "},
    {"Select your current home folder or its Library folder only: ",
     "지금 사용자의 홈 폴더만 고를 수 있습니다: ", "Select your own home folder only: "},
};

/// What a deletion from the Trash met first, without that a part had gone by then. Earlier versions counted
/// its failures there.
std::string_view withoutPartlyRemoved(std::string_view reason) {
  const size_t end = reason.find("; ");
  return reason.starts_with("partially removed") && end != reason.npos ? reason.substr(end + 2) : reason;
}

/// What the system said, where a stored reason holds only its number.
std::optional<std::string> systemReason(std::string_view reason) {
  constexpr std::string_view mark = "(NSPOSIXErrorDomain ";
  const size_t start = reason.find(mark);
  if (start == reason.npos) return std::nullopt;
  int code = 0;
  const std::string_view number = reason.substr(start + mark.size());
  std::from_chars(number.data(), number.data() + number.size(), code);
  return FileError{code}.message();
}

}  // namespace

std::string TidewellCopy::skipReasonText(std::string_view reason) const {
  reason = withoutPartlyRemoved(reason);
  const auto whole = std::ranges::find(wholeReasons, reason, &Reason::stored);
  if (whole != std::end(wholeReasons)) return text(whole->korean, whole->english);

  const auto beginning =
      std::ranges::find_if(beginnings, [&](const Reason& known) { return reason.starts_with(known.stored); });
  if (beginning == std::end(beginnings)) {
    const auto system = systemReason(reason);
    return system ? skipReasonText(*system) : systemText(reason, locale());
  }
  const std::string rest = skipReasonText(reason.substr(beginning->stored.size()));
  return language == AppLanguage::korean ? std::string(beginning->korean) + rest
                                         : translateCopy(std::string(beginning->english) + rest, language);
}
