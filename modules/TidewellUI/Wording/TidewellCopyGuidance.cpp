#include <fmt/format.h>
#include <fmt/ranges.h>

#include "CleanerCore/Insights/DuplicateKeeperRecommendation.h"
#include "CleanerCore/Model/AppCacheContext.h"
#include "CleanerCore/Model/CleanupCategory.h"
#include "CleanerCore/Safety/CleanupProofCard.h"
#include "TidewellUI/Wording/StoragePermissionWizardStep.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "text/Lists.h"
#include "text/Texts.h"

// What explains a candidate and what can be done about it.

namespace {

struct Words {
  std::string_view korean;
  std::string_view english;
};

struct CategoryWords {
  std::string_view koreanName;
  std::string_view koreanDescription;
  Words flagReason;
  Words recommendedAction;
};

CategoryWords wordsOf(CleanupCategory category) {
  switch (category) {
    case CleanupCategory::userCaches:
      return {"사용자 캐시",
              "이 사용자의 앱 캐시 폴더(~/.cache)에 쌓인 재생성 가능한 임시 데이터입니다.",
              {"앱이 필요하면 다시 만들 수 있는 사용자 캐시라 정리해도 안전합니다.",
               "Flagged because apps can regenerate this user cache when needed."},
              {"오래된 캐시만 휴지통으로 이동하세요. 앱이 필요하면 다시 만듭니다.",
               "Review the app path, then move stale cache folders to Trash; apps can rebuild them."}};
    case CleanupCategory::userLogs:
      return {"사용자 로그",
              "이 사용자의 앱이 남긴 진단 로그입니다. 문제 분석에 유용할 수 있어 검토 후 정리하세요.",
              {"오래된 진단 로그입니다. 문제 확인이 끝났다면 정리해도 됩니다.",
               "Flagged because diagnostic logs can often be reviewed and removed after debugging."},
              {"디버깅에 필요한 로그는 열어 확인하고, 검토가 끝난 오래된 로그만 휴지통으로 이동하세요.",
               "Open logs you still need for debugging; move old reviewed logs to Trash."}};
    case CleanupCategory::xcodeDerivedData:
      return {"Xcode 빌드 산출물",
              "Xcode가 프로젝트별 인덱스와 빌드 중간 산출물(DerivedData)을 보관하는 폴더입니다. 다시 만들 수 "
              "있지만 삭제 후 첫 인덱싱과 빌드는 더 오래 걸립니다.",
              {"Xcode가 다시 만들 수 있는 빌드 산출물입니다. 현재 빌드가 필요 없는지 확인하세요.",
               "Flagged because Xcode can rebuild these derived artifacts; confirm the current build state "
               "is disposable."},
              {"Xcode 빌드와 테스트를 멈춘 뒤, 현재 빌드 산출물이 필요 없을 때만 휴지통으로 이동하세요.",
               "Stop Xcode builds and tests first; move to Trash only when current build artifacts are "
               "disposable."}};
    case CleanupCategory::simulatorCaches:
      return {
          "iOS 시뮬레이터 캐시",
          "iOS 시뮬레이터(CoreSimulator)가 런타임과 가상 기기 실행 중 사용하는 캐시 데이터입니다. "
          "시뮬레이터가 실행 중이면 종료 후에 정리하세요.",
          {"iOS 시뮬레이터가 다시 만들 수 있는 캐시입니다. 실행 중인 시뮬레이터를 종료한 뒤 검토하세요.",
           "Flagged because Simulator can recreate this cache; quit running Simulators before review."},
          {"실행 중인 시뮬레이터와 테스트를 먼저 종료하고, 확인된 시뮬레이터 캐시만 휴지통으로 이동하세요.",
           "Quit running Simulators and tests first, then move reviewed Simulator caches to Trash."}};
    case CleanupCategory::appSandboxCaches:
      return {
          "Pebblo 캐시",
          "이 앱이 샌드박스 안에서 만든 캐시입니다. iOS와 macOS App Store 정책이 정리를 허용하는 범위입니다.",
          {"이 앱 샌드박스 안의 캐시 — iOS와 macOS App Store 정책이 허용하는 정리 범위입니다.",
           "Flagged because this is cache data inside this app's limited sandbox scope."},
          {"이 앱 샌드박스 캐시를 검토하고 더 이상 필요 없는 캐시 데이터만 정리하세요.",
           "Review this app's sandbox cache and clean only cache data you no longer need."}};
    case CleanupCategory::appContainerCaches:
      return {"앱 컨테이너 캐시",
              "샌드박스 형식으로 설치된 앱(Flatpak, Snap)의 캐시 데이터입니다. 해당 앱이 실행 중이면 다시 "
              "만들 수 있습니다.",
              {"샌드박스 앱의 캐시 폴더입니다. 해당 앱을 종료한 뒤 정리하세요.",
               "Flagged because this app-container cache is usually regenerable after app relaunch."},
              {"해당 앱을 먼저 종료한 뒤 다시 만들 수 있는 캐시 폴더만 휴지통으로 이동하세요.",
               "Quit the owning app first, then move cache folders that the app can rebuild to Trash."}};
    case CleanupCategory::groupContainerCaches:
      return {"앱 그룹 공유 캐시",
              "여러 앱이 공유하는 그룹 컨테이너(GroupContainers) 캐시입니다. 경로에 어떤 앱이 함께 쓰는지 "
              "확인한 뒤 정리하세요.",
              {"여러 앱이 함께 쓰는 그룹 캐시입니다. 어떤 앱이 공유하는지 확인 후 정리하세요.",
               "Flagged as shared-container cache; review the path because multiple apps may use it."},
              {"공유 컨테이너 식별자와 일치하는 실행 앱이 있는지 확인하세요. 여러 앱이 같은 경로를 사용할 수 "
               "있습니다.",
               "Review the group identifier and any running matching app; multiple apps may use this path."}};
    case CleanupCategory::xcodeDeviceSupport:
      return {"Xcode 기기 지원 파일",
              "Xcode가 실기기 디버깅과 심볼 처리를 위해 보관하는 지원 파일(DeviceSupport)입니다. 다시 받을 "
              "수 있지만 다음 디버깅 준비가 느려질 수 있습니다.",
              {"Xcode가 다시 받을 수 있는 실기기 지원 파일입니다. 계속 디버깅하는 기기 버전은 보관하세요.",
               "Flagged because Xcode can usually re-download or regenerate device support files; keep "
               "versions you still debug."},
              {"계속 디버깅하는 기기와 iOS 버전은 보관하고, 오래된 지원 폴더만 휴지통으로 이동하세요.",
               "Keep devices and iOS versions you still debug; move only old support folders to Trash."}};
    case CleanupCategory::developerToolCaches:
      return {
          "개발 도구 캐시",
          "개발 도구가 만든 캐시와 중간 파일입니다. 실행 중인 도구나 현재 프로젝트가 쓰는 경로인지 "
          "확인하세요.",
          {"개발 도구가 만든 캐시입니다. 현재 작업 중인 프로젝트가 쓰는지 확인하세요.",
           "Flagged as developer-tool cache; confirm active projects or tools no longer need this path."},
          {"실행 중인 개발 도구와 빌드를 멈춘 뒤, 현재 프로젝트가 쓰지 않는 캐시만 휴지통으로 이동하세요.",
           "Stop active developer tools and builds first; move only caches that current projects no longer "
           "need."}};
    case CleanupCategory::packageManagerCaches:
      return {
          "패키지 매니저 캐시",
          "패키지 매니저가 내려받은 캐시입니다. 오프라인 빌드나 고정 의존성에 필요한지 확인한 뒤 정리하세요.",
          {"패키지 매니저가 다시 받을 수 있는 캐시입니다. 오프라인 빌드에 필요한 항목은 보관하세요.",
           "Flagged as package-manager cache; keep items needed for offline or pinned dependency workflows."},
          {"오프라인 빌드나 고정 버전에 필요한 캐시는 남기고, 다시 받을 수 있는 항목만 휴지통으로 "
           "이동하세요.",
           "Keep caches needed for offline builds or pinned versions; move only re-downloadable items to "
           "Trash."}};
    case CleanupCategory::buildArchives:
      return {
          "빌드 아카이브",
          "배포 기록, 심볼 처리, 재배포에 필요할 수 있는 빌드 아카이브입니다. 보관 필요성을 먼저 확인하세요.",
          {"빌드 아카이브입니다. 배포 기록이나 심볼 처리에 필요한 항목은 보관하세요.",
           "Flagged as a build archive; keep artifacts needed for symbolication, release history, or "
           "redistribution."},
          {"배포 기록, 심볼 처리, 재배포에 필요한 아카이브는 보관하고 오래된 항목만 휴지통으로 이동하세요.",
           "Keep archives needed for release history, symbolication, or redistribution; move only old "
           "artifacts to Trash."}};
    case CleanupCategory::temporaryFiles:
      return {"임시 파일",
              "오래 보관할 의도가 없는 임시 파일들입니다.",
              {"오래 보관할 의도가 없는 임시 항목입니다.",
               "Flagged because temporary items are not expected to be kept long term."},
              {"항목이 열려 있거나 사용 중이 아닌지 확인한 뒤 오래된 임시 파일만 휴지통으로 이동하세요.",
               "Confirm the item is not open or in use, then move stale temporary files to Trash."}};
    case CleanupCategory::customFolder:
      return {"사용자 지정 폴더",
              "사용자가 직접 추가한 폴더입니다. 자동 선택하지 않으며 항상 수동 확인이 필요합니다.",
              {"사용자가 직접 추가한 폴더라 자동 선택 없이 수동 확인이 필요합니다.",
               "Flagged because you explicitly added this folder; manual review is required."},
              {"각 경로를 직접 검토하세요. Pebblo는 사용자 지정 폴더 항목을 자동 선택하지 않습니다.",
               "Review each path manually; Pebblo never auto-selects custom-folder items."}};
    case CleanupCategory::deviceBackups:
      return {"기기 백업",
              "이 컴퓨터에 만든 iPhone·iPad 백업입니다. 백업은 다시 만들 수 없으니 하나씩 확인한 뒤 "
              "휴지통으로 옮기세요.",
              {"기기 백업입니다. 다시 만들 수 없으니 기기를 복원할 때 쓸 백업은 보관하세요.",
               "Flagged as a device backup; it can’t be made again, so keep backups you may restore a device "
               "from."},
              {"기기를 복원할 때 쓸 수 있는 백업은 보관하고, 더 필요 없는 백업만 휴지통으로 이동하세요.",
               "Keep backups you may restore a device from; move only backups you no longer need to Trash."}};
    case CleanupCategory::deviceSoftwareUpdates:
      return {"기기 업데이트 파일",
              "이 컴퓨터로 iPhone·iPad를 업데이트하거나 복원할 때 내려받은 소프트웨어 업데이트 "
              "파일(.ipsw)입니다.",
              {"기기를 업데이트하거나 복원할 때 내려받아 남은 파일입니다.",
               "Flagged as a file left from updating or restoring a device."},
              {"더 필요 없는 업데이트 파일만 휴지통으로 이동하세요.",
               "Move only update files you no longer need to Trash."}};
  }
  return {};
}

/// True when there is something to read in the text.
bool saysSomething(const std::optional<std::string>& text) {
  return text && !trimmed(*text).empty();
}

/// For use within a sentence, which has a full stop of its own.
std::string_view withoutFullStop(std::string_view text) {
  for (const std::string_view stop : {".", "。"})
    if (text.ends_with(stop)) return text.substr(0, text.size() - stop.size());
  return text;
}

}  // namespace

// Categories and safety

std::string TidewellCopy::categoryName(CleanupCategory category) const {
  return text(wordsOf(category).koreanName, displayName(category));
}

std::string TidewellCopy::categoryDescription(CleanupCategory category) const {
  return text(wordsOf(category).koreanDescription, explanation(category));
}

std::string TidewellCopy::categoryFlagReason(CleanupCategory category) const {
  const Words words = wordsOf(category).flagReason;
  return text(words.korean, words.english);
}

std::string TidewellCopy::categoryRecommendedAction(CleanupCategory category) const {
  const Words words = wordsOf(category).recommendedAction;
  return text(words.korean, words.english);
}

std::string TidewellCopy::safetyName(CleanupSafety safety) const {
  switch (safety) {
    case CleanupSafety::safe:
      return text("안전", "Safe");
    case CleanupSafety::caution:
      return text("주의", "Caution");
    case CleanupSafety::manualReview:
      return text("수동 확인", "Manual Review");
  }
  return {};
}

// What stands behind offering a candidate

std::string TidewellCopy::policyProofCardTitle() const {
  return text("정책 증명 카드", "Policy Proof Card");
}

std::string TidewellCopy::dashboardPolicyNote() const {
  return text("Pebblo는 선택한 항목만 휴지통으로 옮기고, 옮기기 전에 규칙에 맞는지 다시 확인합니다.",
              "Pebblo moves only what you selected, and only to the Trash. It checks each item against its "
              "rules once more before moving it.");
}

std::string TidewellCopy::policyCheckText(CleanupProofRecommendationState state) const {
  switch (state) {
    case CleanupProofRecommendationState::reviewReady:
      return text("현재 후보 정보와 정책상 검토 준비가 된 후보입니다. 실행 전에는 정책을 다시 검증합니다.",
                  "Current candidate policy checks are ready for review. Cleanup still revalidates policy "
                  "before acting.");
    case CleanupProofRecommendationState::manualReviewRequired:
      return text("현재 후보 정보와 정책상 정리 작업 전에 수동 검토가 필요합니다.",
                  "Current candidate policy checks require manual review before any cleanup action.");
    case CleanupProofRecommendationState::blockedByPolicy:
      return text("현재 후보 정보와 정책상 이 경로는 정리 검토에서 차단됩니다.",
                  "Current candidate policy checks block this path from cleanup review.");
  }
  return {};
}

std::string TidewellCopy::proofCheckLine(const CleanupProofCheck& check) const {
  switch (check.kind) {
    case CleanupProofCheckKind::directNoTouchPath:
      return check.state == CleanupProofCheckState::blocked
                 ? text("보호 경로 정책이 이 후보를 차단함", "Blocked by protected-path policy")
                 : text("보호 경로 직접 일치 없음", "No direct protected-path match");
    case CleanupProofCheckKind::manualReviewPolicy:
      return check.state == CleanupProofCheckState::needsReview
                 ? text("수동 검토 정책: 검토 필요", "Manual-review policy requires review")
                 : text("수동 검토 정책 통과", "Manual-review policy passed");
    case CleanupProofCheckKind::cleanupTimeRevalidation:
      return text("실행 전 정책 재검증 필요", "Cleanup-time policy revalidation is required");
  }
  return {};
}

std::string TidewellCopy::candidateReviewBasis(const Candidate& candidate) const {
  const auto& [name, safety, category, size, location, reason, action, context, guidance] = candidate;
  std::string basis =
      language == AppLanguage::korean
          ? fmt::format("검토 기준: 안전 등급 {} · {} · {} · 위치 {}. 선택한 항목만 휴지통으로 이동됩니다.",
                        safety, category, size, location)
          : fmt::format("{} {} {} · {} · {} · {} {}. {}", translateCopy("Review basis:", language),
                        translateCopy("Safety", language), safety, category, size,
                        translateCopy("location", language), location,
                        translateCopy("Only selected reviewed items move to Trash.", language));
  const bool hasContext = saysSomething(context), hasGuidance = saysSomething(guidance);
  if (hasContext && hasGuidance)
    return basis + ' '
           + text("앱 컨텍스트와 개발자 안내를 함께 확인하세요",
                  "App context and developer guidance are included for review");
  if (hasContext)
    return basis + ' ' + text("앱 컨텍스트를 함께 확인하세요", "App context is included for review");
  if (hasGuidance)
    return basis + ' ' + text("개발자 안내를 함께 확인하세요", "Developer guidance is included for review");
  return basis;
}

std::string TidewellCopy::candidateDetailText(const Candidate& candidate) const {
  const auto& [name, safety, category, size, location, reason, action, context, guidance] = candidate;
  std::vector<std::string> sentences = {text("정리할 항목 {}.", "Cleanup candidate {}.", name),
                                        text("안전 등급은 {}입니다.", "Safety: {}.", safety),
                                        text("크기는 {}입니다.", "Size: {}.", size),
                                        text("위치는 {}입니다.", "Location: {}.", location),
                                        text("분류는 {}입니다.", "Category: {}.", category)};
  if (context) sentences.push_back(text("앱 컨텍스트: {}.", "App context: {}.", *context));
  if (guidance)
    sentences.push_back(
        text("개발자 정리 안내: {}.", "Developer cleanup guidance: {}.", withoutFullStop(*guidance)));
  sentences.push_back(text("이유: {}.", "Reason: {}.", withoutFullStop(reason)));
  sentences.push_back(text("추천 조치: {}", "Recommended action: {}", action));
  // Japanese and Chinese have no blank between sentences.
  return fmt::format("{}", fmt::join(sentences, translateCopy(" ", language)));
}

std::optional<std::string> TidewellCopy::appCacheContextLine(
    const std::optional<AppCacheContext>& context) const {
  if (!context) return std::nullopt;
  const bool isShared = context->containerKind == AppCacheContainerKind::groupContainer;
  const std::string& container = context->containerIdentifier;
  std::vector<std::string> parts = {isShared ? text("그룹 식별자 {}", "Group identifier {}", container)
                                             : text("앱 컨테이너 {}", "App container {}", container)};

  if (const auto& matched = context->matchedRunningBundleIdentifier) {
    parts.push_back(text("일치한 번들 {}", "matched bundle {}", *matched));
  } else if (const auto& possible = context->possibleBundleIdentifier) {
    parts.push_back(isShared ? text("일치 가능 번들 {}", "possible matching bundle {}", *possible)
                             : text("번들 {}", "bundle {}", *possible));
  }

  const auto name = context->appName();
  switch (context->runningState) {
    case AppCacheRunningState::notRunning:
      parts.push_back(text("일치 앱 실행 중 아님", "matching app is not running"));
      break;
    case AppCacheRunningState::unknown:
      parts.push_back(text("실행 상태 알 수 없음", "running state unknown"));
      break;
    case AppCacheRunningState::running:
      parts.push_back(name ? text("{} 실행 중", "{} is running", *name)
                           : text("일치 앱 실행 중", "matching app is running"));
      break;
  }
  return fmt::format("{}", fmt::join(parts, " · "));
}

// What to do about missing access

std::string TidewellCopy::permissionIssueCountTitle(StoragePermissionIssueKind kind,
                                                    std::int64_t count) const {
  switch (kind) {
    case StoragePermissionIssueKind::fullDiskAccess:
      return text("읽기 권한 필요 · {}개", "Permission to read needed · {}", count);
    case StoragePermissionIssueKind::filesAndFolders:
      return text("폴더 권한 필요 · {}개", "Folder permission needed · {}", count);
    case StoragePermissionIssueKind::securityScopedAccess:
      return text("저장된 폴더 권한 확인 필요 · {}개", "Saved folder access needs review · {}", count);
    case StoragePermissionIssueKind::authorization:
      return text("사용자 허용 필요 · {}개", "User authorization needed · {}", count);
    case StoragePermissionIssueKind::readOrEnumerateAccess:
      return text("읽을 수 없는 폴더 · {}개", "Folders that can't be read · {}", count);
    case StoragePermissionIssueKind::unreadableAttributes:
      return text("속성 확인 실패 · {}개", "File attributes could not be verified · {}", count);
  }
  return {};
}

std::string TidewellCopy::permissionIssueGuidance(StoragePermissionIssueKind kind) const {
  switch (kind) {
    case StoragePermissionIssueKind::fullDiskAccess:
      return text("파일 관리자에서 이 폴더를 읽을 권한이 있는지 확인하세요.",
                  "Check in the file manager that you have permission to read these folders.");
    case StoragePermissionIssueKind::filesAndFolders:
      return text("파일 관리자에서 이 폴더를 읽을 권한이 있는지 확인하세요.",
                  "Check in the file manager that you have permission to read these folders.");
    case StoragePermissionIssueKind::securityScopedAccess:
      return text("사용자 지정 폴더를 목록에서 뺀 뒤 다시 추가하세요.",
                  "Remove the custom folder and add it again.");
    case StoragePermissionIssueKind::authorization:
      return text(
          "이 폴더를 열 수 있는지 확인하고, 내 폴더라면 권한을 바꾸세요.",
          "Check that you have permission to open this folder, and change its permissions if it is yours.");
    case StoragePermissionIssueKind::readOrEnumerateAccess:
      return text("해당 폴더를 열 수 있는지 확인하고 필요하면 상위 폴더 권한을 부여하세요.",
                  "Verify the folder can be opened and grant access to the parent folder if needed.");
    case StoragePermissionIssueKind::unreadableAttributes:
      return text("경로가 존재하고 파일 속성을 안전하게 읽을 수 있는지 확인하세요.",
                  "Confirm the path still exists and that file attributes can be read safely.");
  }
  return {};
}

std::string TidewellCopy::permissionWizardActionTitle(const StoragePermissionWizardStep& step) const {
  switch (step.role) {
    case StoragePermissionWizardStepRole::reviewBlockedItems:
      if (step.issueKind) return permissionIssueCountTitle(*step.issueKind, step.count);
      return text("건너뛴 항목 확인", "Review skipped items");
    case StoragePermissionWizardStepRole::refreshCustomFolders:
      return text("사용자 지정 폴더 다시 추가", "Refresh custom folders");
    case StoragePermissionWizardStepRole::grantSystemAccess:
      return text("폴더를 읽을 수 있게 하기", "Make the folders readable");
    case StoragePermissionWizardStepRole::rescan:
      return text("다시 스캔해 확인", "Rescan to verify");
  }
  return {};
}

std::string TidewellCopy::permissionWizardGuidance(const StoragePermissionWizardStep& step) const {
  switch (step.role) {
    case StoragePermissionWizardStepRole::reviewBlockedItems:
      if (step.issueKind) return permissionIssueGuidance(*step.issueKind);
      return text("어떤 경로를 건너뛰었는지 확인하세요.", "Check which paths were skipped.");
    case StoragePermissionWizardStepRole::refreshCustomFolders:
      return text("사용자 지정 폴더를 열지 못해 건너뛴 경우 폴더를 제거한 뒤 다시 추가하세요.",
                  "If custom folders were skipped because they couldn't be opened, remove and add those "
                  "folders again.");
    case StoragePermissionWizardStepRole::grantSystemAccess:
      return text(
          "파일 관리자에서 폴더의 속성을 열고 권한을 바꾸세요. 시스템이나 다른 사용자의 폴더는 그대로 "
          "두세요.",
          "In Files, open the folder's properties and change its permissions. Folders of the system or of "
          "another user stay as they are.");
    case StoragePermissionWizardStepRole::rescan:
      return text("권한을 바꾼 뒤 다시 점검하고, 건너뛴 항목이 줄었는지 확인하세요.",
                  "Check again after changing the permissions. Fewer items should be skipped.");
  }
  return {};
}

std::string TidewellCopy::wizardStepTitle(int step, int total) const {
  return text("{1}단계 중 {0}단계", "Step {} of {}", step, total);
}

std::string TidewellCopy::accessGuidanceTitle() const {
  return text("권한 해결 단계", "Access Guidance");
}

std::string TidewellCopy::accessGuidanceMessage() const {
  return text(
      "권한은 직접 바꿔야 합니다. 읽지 못한 경로를 확인하고, 그 폴더를 읽을 수 있게 권한을 바꾼 뒤 다시 "
      "스캔하세요.",
      "Check the skipped paths, give yourself permission to read their folders, then scan again. Pebblo "
      "can't change permissions itself.");
}

std::string TidewellCopy::samplePathsText(std::int64_t count) const {
  return text("샘플 경로 {}개", "Sample paths ({})", count);
}

std::string TidewellCopy::copyPathsTitle() const {
  return text("경로 복사", "Copy paths");
}

std::string TidewellCopy::pathsClipboardText(const std::vector<std::string>& paths) const {
  return fmt::format("{}", fmt::join(paths, "\n"));
}

// Duplicates

std::string TidewellCopy::duplicateKeeperReason(const DuplicateKeeperRecommendation& recommendation) const {
  std::vector<std::string> phrases;
  for (const auto reason : recommendation.reasons) phrases.push_back(keeperReasonPhrase(reason));
  const std::string list = joinedWithAnd(phrases, rawValue(language));
  return text("남겨 둘 이유: {}", "Keeper recommendation: {}", list);
}

std::string TidewellCopy::keeperReasonPhrase(DuplicateKeeperRecommendationReason reason) const {
  switch (reason) {
    case DuplicateKeeperRecommendationReason::preferredLocation:
      return text("권장 위치", "preferred folder");
    case DuplicateKeeperRecommendationReason::olderModificationDate:
      return text("더 오래된 파일", "older copy");
    case DuplicateKeeperRecommendationReason::deterministicPathTieBreak:
      return text("경로 기준 선택", "stable path order");
    case DuplicateKeeperRecommendationReason::originalName:
      return text("원본", "original file");
  }
  return {};
}
