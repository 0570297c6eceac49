/*
 * Turns the category and path of something to be cleaned up into advice for a developer: what it
 * is, whether it comes back, what its loss costs and what to do first. The category-based `of`
 * first asks `advisoryKind` for a kind, which may be none, and then hands that kind to the other
 * `of`, which holds the wording. The path matters for simulator caches alone, where
 * `isSimulatorDeviceCachePath` tells the caches of one virtual device from the rest.
 * `combinedText` later joins the finished strings into one. No state is kept between calls, so the
 * same input leads to the same choice of kind.
 */
#include "TidewellUI/Session/DeveloperCleanupAdvisory.h"

#include <algorithm>

namespace {

/// Whether the path is or lies in the caches of a virtual device.
bool isSimulatorDeviceCachePath(const Path& path) {
  // The slash at the end makes this match a whole folder name, so
  // ".../CoreSimulator/DevicesOld/..." isn't taken for it.
  constexpr std::string_view devices = "/Library/Developer/CoreSimulator/Devices/";
  // The leading slash keeps the match at the start of a folder name. It also means that
  // ".../Devices/data/Library/Caches", with no device folder in between, doesn't match: after
  // "Devices/" only "data/Library/Caches" is left.
  constexpr std::string_view caches = "/data/Library/Caches";
  std::string text = path.bytes();
  // Works on a copy of the path's bytes, so `path` is unchanged. With backslashes turned into
  // slashes, the two patterns above serve for both kinds of separator.
  std::ranges::replace(text, '\\', '/');
  const size_t device = text.find(devices);
  if (device == std::string::npos) return false;
  // The search starts behind "Devices/", so the caches must lie below that folder. In
  // ".../CoreSimulator/Devices/ABC/data/Library/Caches/app" it skips over "ABC" and finds the
  // second pattern there. ".../Devices/ABC/data/Library" has no such part and is turned down.
  const size_t cache = text.find(caches, device + devices.size());
  if (cache == std::string::npos) return false;
  // A view into `text`, which therefore has to outlive it and stay unmodified from here on.
  const std::string_view rest = std::string_view(text).substr(cache + caches.size());
  // The match must end where a folder name ends. "/data/Library/Caches" leaves nothing and
  // "/data/Library/Caches/app" leaves "/app", so both count; "/data/Library/CachesOld" leaves
  // "Old" and doesn't.
  return rest.empty() || rest.starts_with('/');
}

// Maps a category to the kind of advice, or to nothing when there is none to give. Both enums
// share several names: the qualified ones in the case labels are categories, while the bare ones
// that are returned are advisory kinds, brought in by `using enum`.
std::optional<DeveloperCleanupAdvisoryKind> advisoryKind(CleanupCategory category, const Path& path) {
  using enum DeveloperCleanupAdvisoryKind;
  // There is no `default`, and categories without advice are listed by name. A compiler that warns
  // about unhandled enumerators will then point here when a category is added, and someone has to
  // decide whether it needs advice.
  switch (category) {
    case CleanupCategory::xcodeDerivedData:
      return xcodeDerivedData;
    case CleanupCategory::simulatorCaches:
      // The one category that splits in two. ".../CoreSimulator/Devices/ABC/data/Library/Caches"
      // gets the advice about a single virtual device, while
      // "/Library/Developer/CoreSimulator/Caches" lacks the "Devices/" part and gets the general
      // one.
      return isSimulatorDeviceCachePath(path) ? simulatorDeviceCaches : simulatorCaches;
    case CleanupCategory::xcodeDeviceSupport:
      return xcodeDeviceSupport;
    case CleanupCategory::developerToolCaches:
      return developerToolCaches;
    case CleanupCategory::packageManagerCaches:
      return packageManagerCaches;
    case CleanupCategory::buildArchives:
      return buildArchives;
    case CleanupCategory::userCaches:
    case CleanupCategory::userLogs:
    case CleanupCategory::appSandboxCaches:
    case CleanupCategory::appContainerCaches:
    case CleanupCategory::groupContainerCaches:
    case CleanupCategory::temporaryFiles:
    case CleanupCategory::customFolder:
    case CleanupCategory::deviceBackups:
    case CleanupCategory::deviceSoftwareUpdates:
      break;
  }
  // Reached by the categories that break out above, and by a value that is no enumerator at all.
  return std::nullopt;
}

}  // namespace

// Builds the advice by position: kind, title, summary, regeneration, impact, prerequisite, action,
// in the order in which the struct declares them. The last six are all strings, so swapping two of
// them or reordering the members still compiles but puts text under the wrong heading. Each
// `copy.text` takes the Korean wording first and the English second. Where a sentence is split
// over several literals, the compiler joins them as they are, so the space between words has to
// stand inside one of them.
DeveloperCleanupAdvisory DeveloperCleanupAdvisory::of(DeveloperCleanupAdvisoryKind kind,
                                                      const TidewellCopy& copy) {
  switch (kind) {
    case DeveloperCleanupAdvisoryKind::xcodeDerivedData:
      return {
          kind,
          copy.text("Xcode 빌드 산출물 안내", "Xcode build artifact guidance"),
          copy.text(
              "DerivedData는 Xcode가 프로젝트별 인덱스와 빌드 중간 결과를 보관하는 폴더입니다.",
              "DerivedData stores per-project indexes and intermediate build products created by Xcode."),
          copy.text("필요하면 Xcode가 다시 만들 수 있습니다.",
                    "Xcode can rebuild these artifacts when the project needs them again."),
          copy.text(
              "삭제 후 첫 인덱싱과 빌드는 더 오래 걸리고, 진행 중인 빌드는 다시 시작해야 할 수 있습니다.",
              "The next indexing pass or build may take longer, and active builds may need to restart."),
          copy.text("Xcode에서 실행 중인 빌드와 테스트를 멈춘 뒤 현재 작업 프로젝트인지 확인하세요.",
                    "Stop active Xcode builds and tests, then confirm the project artifacts are disposable."),
          copy.text("Pebblo에서는 스캔된 항목을 검토한 다음 필요 없을 때만 휴지통으로 이동하세요.",
                    "In Pebblo, review scanned items and move them to Trash only when you no longer need the "
                    "current build state.")};
    // Meant for simulator caches that aren't tied to one device. The wording says "most" of it
    // comes back, so it shouldn't be read as a promise for each file.
    case DeveloperCleanupAdvisoryKind::simulatorCaches:
      return {kind,
              copy.text("iOS 시뮬레이터 캐시 안내", "iOS Simulator cache guidance"),
              copy.text("CoreSimulator 캐시는 iOS 시뮬레이터가 런타임과 앱 실행 중 다시 만들 수 있는 "
                        "데이터를 보관합니다.",
                        "CoreSimulator caches hold data the iOS Simulator can recreate while runtimes and "
                        "apps launch."),
              copy.text("시뮬레이터가 필요하면 대부분 다시 생성합니다.",
                        "Simulator can recreate most of this cache when it is needed again."),
              copy.text("다음 시뮬레이터 실행이나 앱 설치가 잠시 느려질 수 있습니다.",
                        "The next Simulator launch or app install may be slower for a short time."),
              copy.text("실행 중인 시뮬레이터와 Xcode 테스트 세션을 먼저 종료하세요.",
                        "Quit running Simulators and Xcode test sessions before reviewing these items."),
              copy.text("확인된 캐시만 선택해 휴지통으로 이동하세요.",
                        "Move only reviewed Simulator cache items to Trash.")};
    // Chosen by the path, not by a category of its own. The impact text tells the user that these
    // items aren't selected automatically, so it has to change whenever that behaviour does.
    case DeveloperCleanupAdvisoryKind::simulatorDeviceCaches:
      return {
          kind,
          copy.text("시뮬레이터 기기별 캐시 안내", "Per-device Simulator cache guidance"),
          copy.text(
              "CoreSimulator/Devices 아래의 data/Library/Caches는 특정 가상 기기의 앱별 실행 캐시입니다.",
              "data/Library/Caches under CoreSimulator/Devices belongs to one virtual device and its "
              "installed apps."),
          copy.text("해당 시뮬레이터 기기를 다시 실행하면 앱과 런타임이 필요한 캐시를 다시 만들 수 있습니다.",
                    "That Simulator device can recreate needed app and runtime cache data after relaunch."),
          copy.text("앱별 로그인 상태나 테스트 준비 시간이 달라질 수 있어 자동 선택하지 않습니다.",
                    "App-specific state or test setup time can change, so these items stay manual-review."),
          copy.text("그 가상 기기를 사용 중인 테스트와 시뮬레이터를 종료하고, 보관할 기기인지 확인하세요.",
                    "Quit tests and Simulators using that virtual device, then confirm the device path is no "
                    "longer important."),
          copy.text("기기 식별 경로를 검토한 뒤 더 이상 필요 없는 캐시만 휴지통으로 이동하세요.",
                    "Review the device identifier path and move only unneeded cache items to Trash.")};
    // The cost depends on which devices are still in use, so the prerequisite here is about what
    // to keep, not about what to quit.
    case DeveloperCleanupAdvisoryKind::xcodeDeviceSupport:
      return {
          kind,
          copy.text("Xcode 기기 지원 파일 안내", "Xcode DeviceSupport guidance"),
          copy.text(
              "DeviceSupport는 Xcode가 실기기 디버깅과 심볼 처리를 위해 보관하는 버전별 지원 파일입니다.",
              "DeviceSupport folders store version-specific files Xcode uses for physical-device debugging "
              "and symbols."),
          copy.text("필요하면 Xcode가 다시 받거나 준비할 수 있습니다.",
                    "Xcode can usually fetch or prepare support files again when a device requires them."),
          copy.text(
              "삭제한 iOS 버전의 기기를 다시 연결하면 다음 디버깅 준비가 느려질 수 있습니다.",
              "Reconnecting a device for a removed iOS version may make the next debugging setup slower."),
          copy.text("계속 디버깅하는 기기와 iOS 버전의 폴더는 보관하세요.",
                    "Keep folders for devices and iOS versions you still debug."),
          copy.text("오래된 지원 폴더라고 확인한 항목만 휴지통으로 이동하세요.",
                    "Move only confirmed old support folders to Trash.")};
    case DeveloperCleanupAdvisoryKind::developerToolCaches:
      return {
          kind,
          copy.text("개발 도구 캐시 안내", "Developer tool cache guidance"),
          copy.text("개발 도구 캐시는 빌드, 인덱싱, 테스트 준비 중 생긴 중간 파일입니다.",
                    "Developer tool caches are intermediate files created during builds, indexing, and test "
                    "preparation."),
          copy.text("필요하면 도구가 작업 과정에서 다시 만들 수 있습니다.",
                    "The owning tools can recreate needed cache data during later work."),
          copy.text(
              "정리 후 다음 빌드나 인덱싱 준비가 더 오래 걸릴 수 있습니다.",
              "The next build, index, or test setup may take longer after these caches are moved aside."),
          copy.text("실행 중인 빌드, 테스트, 편집기 작업을 멈추고 현재 프로젝트가 쓰는 위치인지 확인하세요.",
                    "Stop active builds, tests, and editor tasks, then confirm the path is not part of "
                    "current work."),
          copy.text("현재 작업에 필요 없다고 확인한 캐시만 휴지통으로 이동하세요.",
                    "Move only developer tool caches you have reviewed as unnecessary to Trash.")};
    // Unlike build products, these come back by download and not by local work. That is why the
    // texts make regeneration depend on the network and registries, and ask about offline work and
    // lockfiles.
    case DeveloperCleanupAdvisoryKind::packageManagerCaches:
      return {
          kind,
          copy.text("패키지 매니저 캐시 안내", "Package-manager cache guidance"),
          copy.text(
              "Homebrew, pip, Poetry, npm, pnpm, Yarn, Gradle, Cargo 같은 도구가 내려받은 패키지 캐시입니다.",
              "Package-manager caches can include downloads from Homebrew, pip, Poetry, npm, pnpm, Yarn, "
              "Gradle, and Cargo."),
          copy.text("네트워크와 저장소가 가능하면 필요한 패키지를 다시 받을 수 있습니다.",
                    "Packages can usually be downloaded again when networks and registries are available."),
          copy.text("오프라인 빌드, 고정 버전, 큰 의존성 설치가 느려지거나 다시 준비가 필요할 수 있습니다.",
                    "Offline builds, pinned versions, or large dependency installs may take longer or need "
                    "setup again."),
          copy.text("잠금 파일, 사내 저장소, 오프라인 작업에 필요한 캐시인지 확인하세요.",
                    "Confirm whether lockfiles, internal registries, or offline work still depend on the "
                    "cached packages."),
          copy.text("다시 받을 수 있다고 판단한 캐시만 휴지통으로 이동하세요.",
                    "Move only cache entries you expect to download again to Trash.")};
    // The most cautious of the texts: a rebuilt archive may differ from the one removed, so
    // regeneration is worded as partial and the prerequisite asks whether the record is still
    // needed.
    case DeveloperCleanupAdvisoryKind::buildArchives:
      return {
          kind,
          copy.text("빌드 아카이브 안내", "Build archive guidance"),
          copy.text("빌드 아카이브는 배포 기록, 심볼 처리, 다시 배포할 산출물을 보관할 수 있습니다.",
                    "Build archives may hold release history, symbolication material, and redistributable "
                    "artifacts."),
          copy.text(
              "일부 산출물은 같은 소스와 설정으로 다시 만들 수 있지만 결과가 완전히 같지 않을 수 있습니다.",
              "Some artifacts can be rebuilt from the same source and settings, but exact results can "
              "differ."),
          copy.text("아카이브를 치우면 과거 릴리스 확인이나 심볼 조사에 시간이 더 걸릴 수 있습니다.",
                    "Removing archives can make past release checks or symbol investigations slower."),
          copy.text("배포, 심볼 처리, 고객 지원에 필요한 기록인지 먼저 확인하세요.",
                    "Confirm whether release, symbolication, or support workflows still need the archive."),
          copy.text("보관 가치가 없다고 확인한 아카이브만 휴지통으로 이동하세요.",
                    "Move only archives you have reviewed as no longer needed to Trash.")};
  }
  // Each enumerator returns above, so only a value outside the enum gets here. The result has
  // empty texts, and its kind is the zero value, which is `xcodeDerivedData`; the kind alone
  // therefore doesn't show that nothing was found.
  return {};
}

std::optional<DeveloperCleanupAdvisory> DeveloperCleanupAdvisory::of(CleanupCategory category,
                                                                     const Path& path,
                                                                     const TidewellCopy& copy) {
  const auto kind = advisoryKind(category, path);
  // The call with two arguments picks the overload that takes a kind. `*kind` is read only when
  // there is one.
  return kind ? std::optional(of(*kind, copy)) : std::nullopt;
}

// Joins the title and the five texts with single spaces, in the order of the members; the kind
// isn't part of it. A part that is empty still adds its space.
std::string DeveloperCleanupAdvisory::combinedText() const {
  std::string text = title;
  // Goes through pointers because a braced list of the strings themselves would copy each one.
  for (const std::string* part : {&summary, &regeneration, &impact, &prerequisite, &action})
    text += " " + *part;
  return text;
}
