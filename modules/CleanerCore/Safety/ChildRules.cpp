#include "CleanerCore/Safety/ChildRules.h"

#include "text/Texts.h"

bool ChildRules::admitName(std::string_view name) const {
  if (!includedNames.empty() && !includedNames.contains(std::string(name))) return false;
  if (!excludedNames.empty() && excludedNames.contains(lowercased(name))) return false;
  return includedExtensions.empty()
         || includedExtensions.contains(lowercased(Path(std::string(name)).extension()));
}
