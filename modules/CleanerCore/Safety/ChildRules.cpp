/*
 * Judges a child by its name alone, without asking the disk; each rule that is set can refuse it.
 */
#include "CleanerCore/Safety/ChildRules.h"

#include <algorithm>

#include "CleanerCore/Safety/NamePattern.h"
#include "text/Texts.h"

bool ChildRules::admitName(std::string_view name) const {
  // Compared as written, upper and lower case included, unlike the two rules below.
  if (!includedNames.empty() && !includedNames.contains(std::string(name))) return false;
  if (isExcluded(name)) return false;
  return includedExtensions.empty()
         || includedExtensions.contains(lowercased(Path(std::string(name)).extension()));
}

bool ChildRules::isExcluded(std::string_view name) const {
  if (excludedNames.empty()) return false;
  // The patterns are in lower case already, so only the name has to be adapted.
  const std::string lowercasedName = lowercased(name);
  return std::ranges::any_of(
      excludedNames, [&](const std::string& pattern) { return matchesPattern(lowercasedName, pattern); });
}
