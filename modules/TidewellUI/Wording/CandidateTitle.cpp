#include "TidewellUI/Wording/CandidateTitle.h"

#include <algorithm>
#include <utility>

#include "CleanerCore/Model/CleanupCandidate.h"
#include "CleanerCore/Safety/StoragePlaces.h"
#include "foundation/Ascii.h"
#include "foundation/VisibleText.h"

namespace {

/// Whose things are that belong to no single program, in Korean and in English as `StoragePlaces` has it.
constexpr std::pair<std::string_view, std::string_view> sharedOwners[] = {
    {"글꼴", "Fonts"},
    {"그래픽", "Graphics"},
    {"미디어 플레이어", "Media Players"},
    {"지도", "Maps"},
    {"문서 스캐너", "Document Scanner"},
    {"데스크톱 세션", "Desktop Session"},
};

std::string translated(const std::string& owner, const TidewellCopy& copy) {
  const auto shared =
      std::ranges::find(sharedOwners, owner, &std::pair<std::string_view, std::string_view>::second);
  return shared == std::end(sharedOwners) ? owner : copy.text(shared->first, shared->second);
}

/// The app behind a cache that lies in its container.
std::string appName(const std::optional<AppCacheContext>& context) {
  return context ? context->appName().value_or(context->containerIdentifier) : "";
}

std::string ownerName(const CleanupCandidate& candidate, const TidewellCopy& copy) {
  switch (candidate.category) {
    case CleanupCategory::simulatorCaches:
      return "Simulator";
    case CleanupCategory::xcodeDeviceSupport:
      return copy.text("iOS 기기 지원", "iOS DeviceSupport");
    case CleanupCategory::buildArchives:
      return copy.text("Xcode 아카이브", "Xcode Archives");
    case CleanupCategory::userCaches:
    case CleanupCategory::userLogs:
      return StoragePlaces::programOf(candidate.url, candidate.category).value_or("");
    case CleanupCategory::xcodeDerivedData:
    case CleanupCategory::developerToolCaches:
    case CleanupCategory::packageManagerCaches:
      return StoragePlaces::programOf(candidate.url).value_or("");
    case CleanupCategory::appContainerCaches:
    case CleanupCategory::groupContainerCaches:
      return appName(candidate.appCacheContext);
    case CleanupCategory::appSandboxCaches:
    case CleanupCategory::temporaryFiles:
    case CleanupCategory::customFolder:
    case CleanupCategory::deviceBackups:
    case CleanupCategory::deviceSoftwareUpdates:
      break;
  }
  return "";
}

}  // namespace

std::string candidateTitle(const CleanupCandidate& candidate, const TidewellCopy& copy) {
  const std::string name = visibleText(candidate.displayName);
  const std::string owner = ownerName(candidate, copy);
  // Many are called after their owner already.
  if (owner.empty() || asciiLowercased(name).contains(asciiLowercased(owner))) return name;
  return name + " (" + translated(owner, copy) + ")";
}
