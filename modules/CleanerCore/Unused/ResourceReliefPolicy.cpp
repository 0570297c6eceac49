#include "CleanerCore/Unused/ResourceReliefPolicy.h"

#include <algorithm>

#include "text/Collation.h"
#include "text/PreferredLanguages.h"
#include "text/Texts.h"

namespace {

std::string normalized(std::string_view identifier) {
  return lowercased(trimmed(identifier));
}

std::string normalized(const std::optional<std::string>& identifier) {
  return identifier ? normalized(std::string_view(*identifier)) : "";
}

}  // namespace

std::optional<std::string> ResourceReliefProcessSnapshot::resolvedDisplayName() const {
  for (const auto* name : {&displayName, &bundleIdentifier})
    if (*name && !trimmed(**name).empty()) return std::string(trimmed(**name));
  return std::nullopt;
}

ResourceReliefPolicy::ResourceReliefPolicy(std::int32_t currentProcessIdentifier,
                                           std::optional<std::string> currentBundleIdentifier,
                                           ResourceReliefCapability capability,
                                           const std::set<std::string>& protectedBundleIdentifiers)
    : currentProcessIdentifier_(currentProcessIdentifier),
      currentBundleIdentifier_(std::move(currentBundleIdentifier)),
      capability_(capability) {
  for (const std::string& identifier : protectedBundleIdentifiers)
    protectedBundleIdentifiers_.insert(normalized(std::string_view(identifier)));
}

const std::set<std::string>& ResourceReliefPolicy::defaultProtectedBundleIdentifiers() {
  static const std::set<std::string> identifiers = {
      "com.apple.finder",         "com.apple.systempreferences",
      "com.apple.systemsettings", "com.apple.dock",
      "com.apple.loginwindow",    "com.apple.windowmanager",
      "com.apple.controlcenter",  "com.apple.notificationcenterui",
      "com.apple.systemuiserver", "org.gnome.nautilus",
      "org.gnome.settings",       "org.gnome.shell",
      "org.kde.dolphin",          "org.kde.systemsettings",
      "org.kde.plasmashell",      "systemsettings",
  };
  return identifiers;
}

ResourceReliefEligibility ResourceReliefPolicy::eligibility(
    const ResourceReliefProcessSnapshot& snapshot) const {
  using enum ResourceReliefProtectionReason;
  const auto refuse = ResourceReliefEligibility::protectedBy;
  const std::string bundle = normalized(snapshot.bundleIdentifier);
  if (snapshot.processIdentifier == currentProcessIdentifier_) return refuse(currentApplication);
  if (currentBundleIdentifier_ && !currentBundleIdentifier_->empty()
      && normalized(currentBundleIdentifier_) == bundle)
    return refuse(currentApplication);
  if (snapshot.isTerminated) return refuse(alreadyTerminated);
  if (!snapshot.isUserVisible) return refuse(notUserVisible);
  if (!snapshot.resolvedDisplayName()) return refuse(missingUserFacingIdentity);
  if (protectedBundleIdentifiers_.contains(bundle)) return refuse(protectedSystemApplication);
  return capability_.canRequestQuitOtherApplications ? ResourceReliefEligibility::actionable()
                                                     : refuse(sandboxUnavailable);
}

std::optional<ResourceReliefCandidate> ResourceReliefPolicy::candidate(
    const ResourceReliefProcessSnapshot& snapshot) const {
  const auto name = snapshot.resolvedDisplayName();
  if (!name) return std::nullopt;
  return ResourceReliefCandidate{
      .id = ResourceReliefCandidateID::of(snapshot.processIdentifier, snapshot.bundleIdentifier),
      .displayName = *name,
      .bundleIdentifier = snapshot.bundleIdentifier,
      .processIdentifier = snapshot.processIdentifier,
      .isFrontmost = snapshot.isFrontmost,
      .launchDate = snapshot.launchDate,
      .usage = snapshot.usage,
      .eligibility = eligibility(snapshot)};
}

std::vector<ResourceReliefCandidate> ResourceReliefPolicy::candidates(
    const std::vector<ResourceReliefProcessSnapshot>& snapshots) const {
  std::vector<ResourceReliefCandidate> found;
  for (const auto& snapshot : snapshots)
    if (auto each = candidate(snapshot)) found.push_back(*std::move(each));

  const auto languages = preferredLanguages();
  const auto names = Collation::ignoringCase(languages.empty() ? "en" : languages.front());
  std::ranges::stable_sort(found, [&](const auto& left, const auto& right) {
    if (left.isFrontmost != right.isFrontmost) return left.isFrontmost;
    if (const auto order = names.compare(left.displayName, right.displayName); order != 0) return order < 0;
    const auto rest = [](const ResourceReliefCandidate& each) {
      return std::pair(each.bundleIdentifier.value_or(""), each.processIdentifier);
    };
    return rest(left) < rest(right);
  });
  return found;
}

bool ResourceReliefPolicy::matches(const ResourceReliefProcessSnapshot& snapshot,
                                   const ResourceReliefCandidate& candidate) {
  return snapshot.processIdentifier == candidate.processIdentifier
         && normalized(snapshot.bundleIdentifier) == normalized(candidate.bundleIdentifier)
         && snapshot.resolvedDisplayName() == candidate.displayName
         && snapshot.launchDate == candidate.launchDate;
}
