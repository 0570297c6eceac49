/*
 * Brings measured shares into their range and builds the identifiers of candidates. Identifiers
 * read from JSON are taken as they stand, without the normalising that `of` does.
 */
#include "CleanerCore/Unused/ResourceReliefCandidate.h"

#include <algorithm>
#include <cmath>

#include "foundation/Utf8.h"
#include "text/Characters.h"
#include "text/Texts.h"

ResourceReliefUsageMetrics ResourceReliefUsageMetrics::make(ResourceReliefUsageMetrics fields) {
  for (auto* share : {&fields.cpuFractionOfTotalCapacity, &fields.memoryFractionOfPhysicalMemory}) {
    // Has to come before clamping, which would let a NaN through. An infinite share becomes absent
    // too, not 1, while 1.7 becomes 1.
    if (*share && !std::isfinite(**share)) share->reset();
    if (*share) *share = std::clamp(**share, 0.0, 1.0);
  }
  return fields;
}

ResourceReliefCandidateID ResourceReliefCandidateID::of(std::int32_t processIdentifier,
                                                        const std::optional<std::string>& bundleIdentifier) {
  const std::string identifier = lowercased(trimmed(bundleIdentifier.value_or("")));
  std::string name;
  // Goes by code points, so that a letter of several bytes is kept or dropped as a whole.
  for (size_t at = 0; at < identifier.size();) {
    const Utf8Step step = nextUtf8(identifier, at);
    if (isLetter(step.codePoint) || isNumber(step.codePoint)
        || std::u32string_view(U".-_").contains(step.codePoint))
      name += identifier.substr(at, step.length);
    at += step.length;
  }
  // " Com.Example.App " with 4242 gives "com.example.app:4242". A bundle identifier that is
  // absent, or of which nothing is left, gives "pid:4242".
  return {(name.empty() ? "pid" : name) + ":" + std::to_string(processIdentifier)};
}

std::expected<ResourceReliefCandidateID, JsonError> ResourceReliefCandidateID::fromJson(const Json& json) {
  auto text = ::fromJson<std::string>(json);
  if (!text) return std::unexpected(std::move(text.error()));
  return ResourceReliefCandidateID{*std::move(text)};
}
