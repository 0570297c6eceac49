#include "text/PreferredLanguages.h"

#include <cstdlib>

#include "foundation/Parts.h"

namespace {

std::string variable(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

/// The setting for messages; each of these variables overrules the next.
std::string messageLocale() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const std::string value = variable(name); !value.empty()) return value;
  return "";
}

}  // namespace

std::vector<std::string> preferredLanguages() {
  const std::string locale = messageLocale();
  const std::string plainLocale = locale.substr(0, locale.find_first_of(".@"));
  // As everywhere on this desktop, the list in LANGUAGE counts only beside a real locale.
  if (plainLocale.empty() || plainLocale == "C" || plainLocale == "POSIX") return {};

  std::vector<std::string> languages;
  const std::string names = variable("LANGUAGE") + ':' + locale;
  for (const std::string_view name : partsOf(names, ":"))
    if (!name.empty()) languages.emplace_back(name.substr(0, name.find_first_of(".@")));
  return languages;
}
