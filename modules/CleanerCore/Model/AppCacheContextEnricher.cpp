#include "CleanerCore/Model/AppCacheContextEnricher.h"

#include <algorithm>
#include <tuple>
#include <unordered_map>

#include "text/Texts.h"

namespace {

using Identity = AppCacheRunningApplicationIdentity;

std::string keyOf(const std::optional<std::string>& bundleIdentifier) {
  return bundleIdentifier ? lowercased(trimmed(*bundleIdentifier)) : "";
}

/// The key of the container in which the app keeps its things. The apps of a snap, "code_url-handler", share
/// the one that is called after it; a snap's name has no dots, which other identifiers have.
std::string containerKeyOf(const Identity& identity) {
  std::string key = keyOf(identity.bundleIdentifier);
  if (!key.contains('.')) key.resize(std::min(key.find('_'), key.size()));
  return key;
}

/// Of several processes with one identifier, people know the app by the smallest.
auto rank(const Identity& identity) {
  return std::tuple(identity.isTerminated, !identity.isUserVisible, !identity.displayName,
                    !identity.isFrontmost, identity.processIdentifier);
}

std::unordered_map<std::string, const Identity*> byBundleIdentifier(const std::vector<Identity>& identities) {
  std::unordered_map<std::string, const Identity*> index;
  for (const Identity& identity : identities) {
    const std::string key = containerKeyOf(identity);
    if (key.empty()) continue;
    const auto [entry, isNew] = index.try_emplace(key, &identity);
    if (!isNew && rank(identity) < rank(*entry->second)) entry->second = &identity;
  }
  return index;
}

}  // namespace

std::vector<CleanupCandidate> AppCacheContextEnricher::enrich(
    std::vector<CleanupCandidate> candidates, const std::vector<Identity>& runningApplications) {
  const auto hasContext = [](const CleanupCandidate& candidate) {
    return candidate.appCacheContext.has_value();
  };
  if (std::ranges::none_of(candidates, hasContext)) return candidates;

  const auto index = byBundleIdentifier(runningApplications);
  for (CleanupCandidate& candidate : candidates) {
    if (!hasContext(candidate)) continue;
    const auto match = index.find(keyOf(candidate.appCacheContext->possibleBundleIdentifier));
    candidate = candidate.replacingAppCacheContext(
        candidate.appCacheContext->enriched(match == index.end() ? nullptr : match->second));
  }
  return candidates;
}
