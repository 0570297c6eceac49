#pragma once

#include <set>
#include <vector>

#include "CleanerCore/Unused/ResourceReliefCandidate.h"

/// A running application as the system shows it.
struct ResourceReliefProcessSnapshot {
  std::optional<std::string> displayName = {};
  std::optional<std::string> bundleIdentifier = {};
  std::int32_t processIdentifier = 0;
  bool isFrontmost = false;
  bool isTerminated = false;
  bool isUserVisible = false;
  std::optional<Date> launchDate = {};
  ResourceReliefUsageMetrics usage = {};

  /// What to call it, if there is anything.
  std::optional<std::string> resolvedDisplayName() const;

  bool operator==(const ResourceReliefProcessSnapshot&) const = default;
};

/// Whether this program may ask others to quit.
struct ResourceReliefCapability {
  enum class Reason { supported, appSandbox, unknown };
  friend constexpr auto enumNames(Reason) { return caseNames("supported", "appSandbox", "unknown"); }

  bool canRequestQuitOtherApplications = false;
  Reason reason = Reason::unknown;

  static ResourceReliefCapability supported() { return {true, Reason::supported}; }
  static ResourceReliefCapability appSandbox() { return {false, Reason::appSandbox}; }
  static ResourceReliefCapability unknown() { return {}; }

  static constexpr auto fields() {
    return recordFields(
        field("canRequestQuitOtherApplications", &ResourceReliefCapability::canRequestQuitOtherApplications),
        field("reason", &ResourceReliefCapability::reason));
  }
  bool operator==(const ResourceReliefCapability&) const = default;
};

/// Decides which running applications may be asked to quit, to relieve the machine.
class ResourceReliefPolicy {
 public:
  /// Identifiers are compared without regard to letter case and to blanks around them.
  ResourceReliefPolicy(
      std::int32_t currentProcessIdentifier, std::optional<std::string> currentBundleIdentifier,
      ResourceReliefCapability capability,
      const std::set<std::string>& protectedBundleIdentifiers = defaultProtectedBundleIdentifiers());

  /// Applications of the system, which never quit.
  static const std::set<std::string>& defaultProtectedBundleIdentifiers();

  ResourceReliefEligibility eligibility(const ResourceReliefProcessSnapshot& snapshot) const;
  /// Nothing for an application without a name.
  std::optional<ResourceReliefCandidate> candidate(const ResourceReliefProcessSnapshot& snapshot) const;
  /// All that have a name, the frontmost first, then as readers of the user's language expect.
  std::vector<ResourceReliefCandidate> candidates(
      const std::vector<ResourceReliefProcessSnapshot>& snapshots) const;

  /// Whether it's still the same running application.
  static bool matches(const ResourceReliefProcessSnapshot& snapshot,
                      const ResourceReliefCandidate& candidate);

 private:
  std::int32_t currentProcessIdentifier_;
  std::optional<std::string> currentBundleIdentifier_;
  ResourceReliefCapability capability_;
  std::set<std::string> protectedBundleIdentifiers_;
};
