#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/Record.h"

enum class AppCacheContainerKind {
  appContainer,    ///< The container of one app.
  groupContainer,  ///< One that several apps of a maker share.
};
constexpr auto enumNames(AppCacheContainerKind) {
  return caseNames("appContainer", "groupContainer");
}

enum class AppCacheRunningState {
  running,
  notRunning,
  unknown,  ///< Nobody asked yet, or the container doesn't tell whose it is.
};
constexpr auto enumNames(AppCacheRunningState) {
  return caseNames("running", "notRunning", "unknown");
}

/// Where the bundle identifier of the app behind a container comes from.
enum class AppCacheIdentitySource {
  appContainerPath,
  groupContainerPossibleMatch,
  runningAppExactMatch,
  unknown,
};
constexpr auto enumNames(AppCacheIdentitySource) {
  return caseNames("appContainerPath", "groupContainerPossibleMatch", "runningAppExactMatch", "unknown");
}

/// A running app, as the desktop reports it.
struct AppCacheRunningApplicationIdentity {
  std::optional<std::string> displayName = {};
  std::optional<std::string> bundleIdentifier = {};
  std::int32_t processIdentifier = 0;
  bool isFrontmost = false;
  bool isTerminated = false;
  bool isUserVisible = false;  ///< An ordinary app with windows, no helper.

  /// With trimmed texts, absent rather than blank.
  static AppCacheRunningApplicationIdentity make(AppCacheRunningApplicationIdentity fields);

  static constexpr auto fields() {
    using Identity = AppCacheRunningApplicationIdentity;
    return recordFields(
        field("displayName", &Identity::displayName), field("bundleIdentifier", &Identity::bundleIdentifier),
        field("processIdentifier", &Identity::processIdentifier),
        field("isFrontmost", &Identity::isFrontmost), field("isTerminated", &Identity::isTerminated),
        field("isUserVisible", &Identity::isUserVisible));
  }
  bool operator==(const AppCacheRunningApplicationIdentity&) const = default;
};

/// Whose cache lies in a container, as far as its name tells, and whether that app is running.
struct AppCacheContext {
  AppCacheContainerKind containerKind = {};
  std::string containerIdentifier = {};  ///< The name of the container's folder.
  /// What the desktop calls the app.
  std::optional<std::string> applicationName = {};
  std::optional<std::string> possibleBundleIdentifier = {};
  std::optional<std::string> matchedRunningBundleIdentifier = {};
  std::optional<std::string> matchedRunningDisplayName = {};
  AppCacheRunningState runningState = AppCacheRunningState::unknown;
  AppCacheIdentitySource identitySource = AppCacheIdentitySource::unknown;

  /// What the name of a container's folder tells: that of an app container is the app's bundle
  /// identifier, "group.com.example.shared" suggests "com.example.shared".
  static AppCacheContext ofContainer(AppCacheContainerKind kind, std::string_view folderName);

  /// The same container now that `match` was found among the running apps, or nothing was. What an
  /// earlier search had found is forgotten.
  AppCacheContext enriched(const AppCacheRunningApplicationIdentity* match) const;

  /// "Notes" for the container "com.example.Notes". Shared containers name no app.
  std::optional<std::string> possibleAppName() const;
  /// What people call the app, as well as anybody knows.
  std::optional<std::string> appName() const;

  static constexpr auto fields() {
    return recordFields(
        field("containerKind", &AppCacheContext::containerKind),
        field("containerIdentifier", &AppCacheContext::containerIdentifier),
        field("applicationName", &AppCacheContext::applicationName),
        field("possibleBundleIdentifier", &AppCacheContext::possibleBundleIdentifier),
        field("matchedRunningBundleIdentifier", &AppCacheContext::matchedRunningBundleIdentifier),
        field("matchedRunningDisplayName", &AppCacheContext::matchedRunningDisplayName),
        field("runningState", &AppCacheContext::runningState),
        field("identitySource", &AppCacheContext::identitySource));
  }
  bool operator==(const AppCacheContext&) const = default;
};

/// The last part of an identifier with dots: "Notes" of "com.example.Notes".
std::optional<std::string> lastIdentifierComponent(std::string_view identifier);
