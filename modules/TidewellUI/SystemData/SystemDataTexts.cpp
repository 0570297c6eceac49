#include "TidewellUI/SystemData/SystemDataTexts.h"

#include "TidewellUI/Wording/SizeTexts.h"

namespace {

std::string systemManagedCaution(const TidewellCopy& copy) {
  return copy.text("시스템이 스스로 관리하고, 이 앱은 비우지 않아요.",
                   "The system's own programs look after them, and this app doesn’t clear them.");
}

}  // namespace

SystemDataPieceText SystemDataPieceText::of(SystemDataPieceKind kind, const TidewellCopy& copy) {
  switch (kind) {
    case SystemDataPieceKind::userCaches:
      return {.title = copy.text("사용자 캐시", "User caches"),
              .summary = copy.text("앱이 다시 만들 수 있는 것을 빨리 쓰려고 남겨 둔 파일이에요. 점검은 이 "
                                   "가운데 비워도 되는 것을 찾아요.",
                                   "Files apps keep so they can reuse things they could rebuild. The check "
                                   "finds the ones that are safe to clear.")};
    case SystemDataPieceKind::userLogs:
      return {.title = copy.text("사용자 로그", "User logs"),
              .summary = copy.text("앱이 무엇을 했는지 적어 둔 기록이에요. 점검은 이 가운데 비워도 되는 것을 "
                                   "찾아요.",
                                   "Records of what apps have done. The check finds the ones that are safe "
                                   "to clear.")};
    case SystemDataPieceKind::xcodeBuildData:
      return {
          .title = copy.text("Xcode 빌드 데이터·시뮬레이터 캐시", "Xcode build data and simulator caches"),
          .summary = copy.text("Xcode가 빌드하며 만든 데이터(DerivedData)와 시뮬레이터 캐시예요. 빌드할 "
                               "때마다 쌓여요.",
                               "Data Xcode makes while building (DerivedData) and simulator caches. They "
                               "pile up with every build."),
          .caution = copy.text("점검은 이 가운데 비울 수 있는 것을 찾고, 여기 센 것이 모두 비워지는 것은 "
                               "아니에요.",
                               "The check finds what it can clear; not everything counted here can be "
                               "cleared.")};
    case SystemDataPieceKind::developerCaches:
      return {.title = copy.text("개발 도구 캐시·빌드 산출물", "Developer caches and build outputs"),
              .summary = copy.text("pip, npm, Cargo 같은 패키지 매니저와 개발 도구의 캐시예요. 그 도구가 "
                                   "다시 내려받거나 만들 수 있어요.",
                                   "Caches of package managers and developer tools such as pip, npm and "
                                   "Cargo. The tools can download or build them again."),
              .caution = copy.text(
                  "Poetry 환경이나 내려받은 모델처럼 프로젝트에 아직 필요한 것이 있을 수 있어요.",
                  "Projects may still need some of it, such as Poetry’s environments or downloaded models.")};
    case SystemDataPieceKind::appContainers:
      return {.title = copy.text("앱 컨테이너", "App containers"),
              .summary = copy.text("앱이 자기 데이터와 캐시를 두는 곳이에요. 캐시 말고는 대개 그 앱의 "
                                   "데이터예요.",
                                   "Where apps keep their data and caches. Apart from caches, it’s mostly "
                                   "that app’s data."),
              .howTo = copy.text("그 앱 안에서 정리해요. 점검은 캐시만 골라 보여 줘요.",
                                 "Clean it up inside that app. The check offers just its cache.")};
    case SystemDataPieceKind::applicationSupport:
      return {.title = copy.text("앱 지원 파일", "App support files"),
              .summary = copy.text("앱이 설정, 내려받은 자료, 데이터베이스 등을 두는 곳이에요.",
                                   "Where apps keep settings, downloaded content, databases and more."),
              .howTo = copy.text("그 앱 안에서 정리해요.", "Clean it up inside that app."),
              .caution = copy.text("지우면 그 앱의 데이터가 사라질 수 있어요.",
                                   "Deleting it can lose that app’s data.")};
    case SystemDataPieceKind::deviceBackups:
      return {
          .title = copy.text("iPhone·iPad 백업", "iPhone and iPad backups"),
          .summary = copy.text("이 컴퓨터에 만든 iPhone·iPad 백업이에요. 기기마다 하나씩 남고 클 수 있어요.",
                               "iPhone and iPad backups made on this computer. Each device keeps its own, "
                               "and they can be large."),
          .howTo = copy.text("파일 관리자에서 폴더를 열고 필요 없는 백업을 지우세요.",
                             "Open the folder in Files and delete the backup you don't need."),
          .warning = copy.text("지운 백업은 되살릴 수 없어요.", "A backup you delete can’t be recovered.")};
    case SystemDataPieceKind::deviceSoftwareUpdates:
      return {
          .title = copy.text("iPhone·iPad 업데이트 파일", "iPhone and iPad update files"),
          .summary = copy.text("이 컴퓨터로 iPhone·iPad를 업데이트하거나 복원할 때 내려받은 파일이에요.",
                               "Files downloaded when this computer updated or restored an iPhone or iPad."),
          .howTo = copy.text("파일 관리자에서 폴더를 열고 필요 없는 파일을 지우세요.",
                             "Open the folder in Files and delete the files you don't need."),
          .warning = copy.text("이 목록의 백업을 지우면 되살릴 수 없어요.",
                               "If you delete a backup in this list, it can’t be recovered.")};
    case SystemDataPieceKind::containerAndVMImages:
      return {.title = copy.text("컨테이너·가상 머신 데이터", "Container and virtual machine data"),
              .summary = copy.text(
                  "홈 폴더에 있는 컨테이너(Podman, Docker)와 가상 머신(Boxes, VirtualBox 등)의 데이터예요.",
                  "Data of containers (Podman, Docker) and virtual machines (Boxes, VirtualBox and others) "
                  "in your home folder."),
              .howTo = copy.text("이미지는 \"podman rmi\"나 \"docker rmi\" 뒤에 이미지 이름을 붙여 지워요. "
                                 "가상 머신은 그것을 만든 앱에서 지워요.",
                                 "Images: “podman rmi” or “docker rmi” with the image's name. Virtual "
                                 "machines: delete them in the app that made them."),
              .warning = copy.text("쓰는 중인 이미지를 지우려면 그 컨테이너를 먼저 지워야 하고, 지운 "
                                   "컨테이너의 데이터는 되살릴 수 없어요.",
                                   "To delete an image in use, you delete its container first, and that "
                                   "container’s data can’t be recovered."),
              .caution = copy.text("대부분은 큰 디스크 이미지 파일이고, 이 앱은 건드리지 않아요.",
                                   "Most of it is large disk image files, and this app never touches them.")};
    case SystemDataPieceKind::swapAndSleepImage:
      return {.title = copy.text("디스크로 옮긴 메모리", "Memory moved to disk"),
              .summary = copy.text(
                  "메모리가 모자랄 때 시스템이 메모리 내용을 디스크에 옮겨 두는 파일이에요.",
                  "Files in which the system keeps memory contents on disk when memory runs short."),
              .caution = systemManagedCaution(copy)};
    case SystemDataPieceKind::systemCachesAndLogs:
      return {
          .title = copy.text("시스템 캐시·로그·임시 파일", "System caches, logs and temporary files"),
          .summary = copy.text(
              "시스템과 이 컴퓨터의 모든 사용자가 쓰는 캐시, 시스템 로그, 임시 파일이에요.",
              "Caches, system logs and temporary files used by the system and every user of this computer."),
          .caution = systemManagedCaution(copy)};
    case SystemDataPieceKind::operatingSystem:
      return {
          .title = copy.text("시스템의 프로그램", "The system's programs"),
          .summary = copy.text("패키지 관리자가 설치한 것이에요.", "What the package manager has installed."),
          .caution = copy.text("프로그램은 ‘소프트웨어’에서 지우세요. 이 앱은 건드리지 않아요.",
                               "Remove programs in Software; this app doesn’t touch them.")};
  }
  return {};
}

MacSystemDataCheckCoverage MacSystemDataCheckCoverage::of(SystemDataPieceKind kind,
                                                          bool checkAlsoLooksAtDeveloperTools,
                                                          const TidewellCopy& copy) {
  using enum Extent;
  switch (kind) {
    case SystemDataPieceKind::userCaches:
    case SystemDataPieceKind::userLogs:
    case SystemDataPieceKind::xcodeBuildData:
      return {full};
    case SystemDataPieceKind::developerCaches:
      if (checkAlsoLooksAtDeveloperTools)
        return {full, copy.text("점검도 이 가운데 비울 수 있는 것을 찾아요.",
                                "The check also looks here for what it can clear.")};
      return {partial, copy.text("점검은 이 가운데 Xcode 기기 지원 파일을 비울 수 있어요.",
                                 "The check can clear Xcode device support files from this.")};
    case SystemDataPieceKind::appContainers:
      return {partial};
    case SystemDataPieceKind::deviceBackups:
      return {checkAlsoLooksAtDeveloperTools ? full : none};
    case SystemDataPieceKind::deviceSoftwareUpdates:
      if (!checkAlsoLooksAtDeveloperTools) return {none};
      return {partial, copy.text("점검은 이 가운데 .ipsw 업데이트 파일을 비울 수 있어요.",
                                 "The check can clear the .ipsw update files in this.")};
    default:
      return {none};
  }
}

std::string actionText(SystemDataAction action, const TidewellCopy& copy) {
  switch (action) {
    case SystemDataAction::appCanClear:
      return copy.text("이 앱이 비울 수 있음", "This app can clear it");
    case SystemDataAction::guidance:
      return copy.text("직접 하는 방법", "How to do it yourself");
    case SystemDataAction::systemManaged:
      return copy.text("시스템이 관리해요", "Managed by the system");
    case SystemDataAction::cannotReduce:
      return copy.text("프로그램을 지우면 줄어요", "Shrinks when you remove programs");
  }
  return {};
}

std::string reducerTitle(MacSystemDataReducer reducer, const TidewellCopy& copy) {
  switch (reducer) {
    case MacSystemDataReducer::thisApp:
      return actionText(SystemDataAction::appCanClear, copy);
    case MacSystemDataReducer::user:
      return copy.text("직접 줄일 수 있음", "You can reduce it yourself");
    case MacSystemDataReducer::macOS:
      return actionText(SystemDataAction::systemManaged, copy);
  }
  return {};
}

std::string measurementText(const SystemDataMeasurement& measurement, const TidewellCopy& copy) {
  switch (measurement.kind) {
    case SystemDataMeasurement::exact:
      return formattedByteCount(measurement.bytes, copy);
    case SystemDataMeasurement::atLeast:
      if (measurement.bytes > 0) return boundedSize(measurement.bytes, MacCheckBound::lowerBound, copy);
      return copy.couldNotMeasureText();
    case SystemDataMeasurement::unknown:
      return copy.couldNotMeasureText();
    case SystemDataMeasurement::absent:
      return copy.noneText();
    case SystemDataMeasurement::notMeasuredYet:
      return copy.notMeasuredYetText();
  }
  return {};
}

std::string notLookedIntoText(const TidewellCopy& copy) {
  return copy.text("메일, 키링, 브라우저 프로필은 앱 컨테이너 안에 있는 것만 세요.",
                   "Mail, key rings and browser profiles are counted only inside app containers.");
}

std::string measuringProgressText(std::int64_t completed, std::int64_t total, const TidewellCopy& copy) {
  return copy.text("재는 중 {}/{}", "Measuring… {}/{}", completed, total);
}

std::string measuringStoppedText(const TidewellCopy& copy) {
  return copy.text("재기를 멈췄어요. 그때까지 잰 것만 보여요.",
                   "Measuring stopped. Only what was measured until then is shown.");
}

std::string usedSpacePhrase(const std::string& size, const TidewellCopy& copy) {
  return copy.text("이 컴퓨터에서 쓰인 {} 중", "of {} in use on this computer", size);
}

std::string usedSpaceLine(const std::string& size, const TidewellCopy& copy) {
  return copy.text(
      "이 컴퓨터에서 쓰인 공간은 {}예요. 위에 없는 나머지에는 이 화면이 들여다보지 않은 곳(문서, 사진, 앱 "
      "등)과 다 재지 못한 몫이 들어 있어요.",
      "This computer has {} in use. What isn’t listed above includes places this screen doesn’t look into "
      "(documents, photos, apps and more) and what couldn’t be fully measured.",
      size);
}

std::string purgeableSpaceLine(const std::string& size, const TidewellCopy& copy) {
  return copy.text(
      "시스템이 필요할 때 스스로 비우는 공간 {}는 이미 \"남은 공간\"에 들어 있어요.",
      "The {} that the system frees on its own when it needs room is already counted in “free space”.", size);
}

std::string unreadablePlacesLine(std::int64_t count, bool showsFullDiskAccessGuidance,
                                 const TidewellCopy& copy) {
  if (showsFullDiskAccessGuidance)
    return copy.text("읽지 못한 곳 {}곳 · 전체 디스크 접근을 켜면 더 잴 수 있어요",
                     "Places that couldn’t be read: {} · Turning on Full Disk Access can measure more",
                     count);
  return copy.text("읽지 못한 곳 {}곳", "Places that couldn’t be read: {}", count);
}
