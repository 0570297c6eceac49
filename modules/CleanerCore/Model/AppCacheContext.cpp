#include "CleanerCore/Model/AppCacheContext.h"

#include <algorithm>
#include <vector>

#include "foundation/Utf8.h"
#include "text/Characters.h"
#include "text/Texts.h"

namespace {

/// Absent rather than blank.
std::optional<std::string> filled(std::string_view text) {
  text = trimmed(text);
  return text.empty() ? std::nullopt : std::optional(std::string(text));
}

std::optional<std::string> filled(const std::optional<std::string>& text) {
  return text ? filled(std::string_view(*text)) : std::nullopt;
}

template <class Predicate>
bool allCharacters(std::string_view text, Predicate predicate) {
  for (size_t at = 0; at < text.size();) {
    const Utf8Step step = nextUtf8(text, at);
    if (!predicate(step.codePoint)) return false;
    at += step.length;
  }
  return true;
}

std::vector<std::string_view> splitAtDots(std::string_view text) {
  std::vector<std::string_view> parts;
  for (size_t start = 0; start <= text.size(); start += parts.back().size() + 1)
    parts.push_back(text.substr(start, text.find('.', start) - start));
  return parts;
}

/// "com.example.shared": three parts or more, the first in lower case.
bool looksLikeReverseDNSIdentifier(std::string_view text) {
  const auto parts = splitAtDots(text);
  return parts.size() >= 3
         && std::ranges::all_of(parts,
                                [](std::string_view part) {
                                  return !part.empty() && allCharacters(part, [](char32_t each) {
                                    return isLetter(each) || isNumber(each) || each == '-';
                                  });
                                })
         && allCharacters(parts.front(), [](char32_t each) { return isLowercase(each) || isNumber(each); });
}

std::optional<std::string> bundleIdentifierOfGroupContainer(std::string_view name) {
  constexpr std::string_view prefix = "group.";
  if (!name.starts_with(prefix)) return std::nullopt;
  name.remove_prefix(prefix.size());
  return looksLikeReverseDNSIdentifier(name) ? filled(name) : std::nullopt;
}

/// Where the identifier comes from as long as no running app has it.
AppCacheIdentitySource sourceByName(const AppCacheContext& context) {
  if (!context.possibleBundleIdentifier) return AppCacheIdentitySource::unknown;
  return context.containerKind == AppCacheContainerKind::appContainer
             ? AppCacheIdentitySource::appContainerPath
             : AppCacheIdentitySource::groupContainerPossibleMatch;
}

}  // namespace

AppCacheRunningApplicationIdentity AppCacheRunningApplicationIdentity::make(
    AppCacheRunningApplicationIdentity fields) {
  fields.displayName = filled(fields.displayName);
  fields.bundleIdentifier = filled(fields.bundleIdentifier);
  return fields;
}

AppCacheContext AppCacheContext::ofContainer(AppCacheContainerKind kind, std::string_view folderName) {
  const std::string_view name = trimmed(folderName);
  AppCacheContext context = {.containerKind = kind, .containerIdentifier = std::string(name)};
  context.possibleBundleIdentifier =
      kind == AppCacheContainerKind::appContainer ? filled(name) : bundleIdentifierOfGroupContainer(name);
  context.identitySource = sourceByName(context);
  return context;
}

AppCacheContext AppCacheContext::enriched(const AppCacheRunningApplicationIdentity* match) const {
  AppCacheContext context = {.containerKind = containerKind,
                             .containerIdentifier = containerIdentifier,
                             .applicationName = applicationName};
  context.possibleBundleIdentifier = filled(possibleBundleIdentifier);
  context.identitySource = sourceByName(context);
  if (!context.possibleBundleIdentifier) return context;
  if (match) {
    context.matchedRunningBundleIdentifier = filled(match->bundleIdentifier);
    context.matchedRunningDisplayName = filled(match->displayName);
    context.runningState = AppCacheRunningState::running;
    context.identitySource = AppCacheIdentitySource::runningAppExactMatch;
  } else if (containerKind == AppCacheContainerKind::appContainer) {
    // Of a shared container nobody can say so: its apps have identifiers of their own.
    context.runningState = AppCacheRunningState::notRunning;
  }
  return context;
}

std::optional<std::string> AppCacheContext::possibleAppName() const {
  if (containerKind != AppCacheContainerKind::appContainer || !possibleBundleIdentifier) return std::nullopt;
  return lastIdentifierComponent(*possibleBundleIdentifier);
}

std::optional<std::string> AppCacheContext::appName() const {
  if (applicationName) return applicationName;
  return matchedRunningDisplayName ? matchedRunningDisplayName : possibleAppName();
}

std::optional<std::string> lastIdentifierComponent(std::string_view identifier) {
  identifier = identifier.substr(0, identifier.find_last_not_of('.') + 1);
  return filled(identifier.substr(identifier.rfind('.') + 1));
}
