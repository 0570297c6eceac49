/*
 * Describes a running application that might be asked to quit: who it is, what it uses, and
 * whether asking is permitted. A candidate joins an identifier, usage metrics and an eligibility,
 * and the eligibility carries the reason when asking is ruled out. These are plain values that can
 * be compared and that list their fields for records. The identifier is the exception, as it turns
 * itself into a single JSON text.
 */
#pragma once

#include <cstdint>

#include "foundation/Record.h"

/// What one application takes of the machine. Shares go from 0 to 1.
struct ResourceReliefUsageMetrics {
  // Absent means not known, which is different from a share of 0.
  std::optional<double> cpuFractionOfTotalCapacity = {};
  // `make` leaves this as it is; only the two shares are adjusted.
  std::optional<std::uint64_t> residentMemoryBytes = {};
  std::optional<double> memoryFractionOfPhysicalMemory = {};

  /// With shares brought into their range; those that are no finite number are absent.
  static ResourceReliefUsageMetrics make(ResourceReliefUsageMetrics fields);

  // Lists the fields directly, without going through `make`, which is the only place here that
  // brings shares into range.
  static constexpr auto fields() {
    return recordFields(
        field("cpuFractionOfTotalCapacity", &ResourceReliefUsageMetrics::cpuFractionOfTotalCapacity),
        field("residentMemoryBytes", &ResourceReliefUsageMetrics::residentMemoryBytes),
        field("memoryFractionOfPhysicalMemory", &ResourceReliefUsageMetrics::memoryFractionOfPhysicalMemory));
  }
  bool operator==(const ResourceReliefUsageMetrics&) const = default;
};

/// Tells running applications apart: "com.example.app:4242".
struct ResourceReliefCandidateID {
  // Compared byte by byte. Two spellings of a bundle identifier match only after `of` has
  // lowercased and trimmed them.
  std::string rawValue = {};

  // The process number keeps two running copies of one application apart. The bundle identifier
  // helps when a number is used again by another application.
  static ResourceReliefCandidateID of(std::int32_t processIdentifier,
                                      const std::optional<std::string>& bundleIdentifier);

  Json toJson() const { return rawValue; }
  static std::expected<ResourceReliefCandidateID, JsonError> fromJson(const Json& json);
  bool operator==(const ResourceReliefCandidateID&) const = default;
};

/// Why an application isn't asked to quit.
enum class ResourceReliefProtectionReason {
  currentApplication,
  protectedSystemApplication,
  missingUserFacingIdentity,  ///< Nobody would know what to call it.
  alreadyTerminated,
  notUserVisible,
  sandboxUnavailable,  ///< This program may not ask others to quit.
};
// The names stand in the order of the enumerators, so a new case needs its name at the same place.
constexpr auto enumNames(ResourceReliefProtectionReason) {
  return caseNames("currentApplication", "protectedSystemApplication", "missingUserFacingIdentity",
                   "alreadyTerminated", "notUserVisible", "sandboxUnavailable");
}

// Unless set otherwise, an application is not actionable and has no reason, which `statusFor`
// treats as protected. The two factories keep the fields consistent: actionable without a reason,
// or not actionable with one.
struct ResourceReliefEligibility {
  bool isActionable = false;
  std::optional<ResourceReliefProtectionReason> reason = {};

  static ResourceReliefEligibility actionable() { return {true}; }
  static ResourceReliefEligibility protectedBy(ResourceReliefProtectionReason reason) {
    return {false, reason};
  }

  static constexpr auto fields() {
    return recordFields(field("isActionable", &ResourceReliefEligibility::isActionable),
                        field("reason", &ResourceReliefEligibility::reason));
  }
  bool operator==(const ResourceReliefEligibility&) const = default;
};

/// A running application, and whether it may be asked to quit.
struct ResourceReliefCandidate {
  ResourceReliefCandidateID id = {};
  std::string displayName = {};
  // May be absent; the identifier made by `ResourceReliefCandidateID::of` then starts with "pid".
  std::optional<std::string> bundleIdentifier = {};
  std::int32_t processIdentifier = 0;
  bool isFrontmost = false;
  std::optional<Date> launchDate = {};
  ResourceReliefUsageMetrics usage = {};
  // A candidate whose eligibility is never filled in counts as not actionable.
  ResourceReliefEligibility eligibility = {};

  static constexpr auto fields() {
    return recordFields(field("id", &ResourceReliefCandidate::id),
                        field("displayName", &ResourceReliefCandidate::displayName),
                        field("bundleIdentifier", &ResourceReliefCandidate::bundleIdentifier),
                        field("processIdentifier", &ResourceReliefCandidate::processIdentifier),
                        field("isFrontmost", &ResourceReliefCandidate::isFrontmost),
                        field("launchDate", &ResourceReliefCandidate::launchDate),
                        field("usage", &ResourceReliefCandidate::usage),
                        field("eligibility", &ResourceReliefCandidate::eligibility));
  }
  bool operator==(const ResourceReliefCandidate&) const = default;
};
