/*
 * Describes how a request to quit an application ended, as a record with the application's
 * identifier and name. `statusFor` derives a status from eligibility alone, so it never yields
 * `failedToSend` or `staleCandidate`; these have to come from elsewhere.
 */
#pragma once

#include "CleanerCore/Unused/ResourceReliefCandidate.h"

/// What came of asking an application to quit.
enum class ResourceReliefActionStatus {
  requestSent,
  failedToSend,
  unavailableInSandbox,
  alreadyExited,
  isProtected,
  staleCandidate,  ///< Another application runs under its number by now.
};
constexpr auto enumNames(ResourceReliefActionStatus) {
  // These stand in the order of the enumerators. The fifth differs from its enumerator, since
  // `protected` is a C++ keyword.
  return caseNames("requestSent", "failedToSend", "unavailableInSandbox", "alreadyExited", "protected",
                   "staleCandidate");
}

/// What comes of asking an application of which this is known.
constexpr ResourceReliefActionStatus statusFor(const ResourceReliefEligibility& eligibility) {
  using enum ResourceReliefActionStatus;
  // A reason outweighs `isActionable`, which counts only where no reason is given. Neither a
  // reason nor permission means protected.
  if (!eligibility.reason) return eligibility.isActionable ? requestSent : isProtected;
  if (*eligibility.reason == ResourceReliefProtectionReason::alreadyTerminated) return alreadyExited;
  if (*eligibility.reason == ResourceReliefProtectionReason::sandboxUnavailable) return unavailableInSandbox;
  // The four remaining reasons share this status, so the exact one can't be told from the result.
  return isProtected;
}

struct ResourceReliefActionResult {
  Uuid id = {};
  ResourceReliefCandidateID candidateID = {};
  std::string displayName = {};
  // Left unset, this is `requestSent`, the first enumerator.
  ResourceReliefActionStatus status = {};
  Date occurredAt = {};

  static constexpr auto fields() {
    return recordFields(field("id", &ResourceReliefActionResult::id),
                        field("candidateID", &ResourceReliefActionResult::candidateID),
                        field("displayName", &ResourceReliefActionResult::displayName),
                        field("status", &ResourceReliefActionResult::status),
                        field("occurredAt", &ResourceReliefActionResult::occurredAt));
  }
  bool operator==(const ResourceReliefActionResult&) const = default;
};
