#include "CleanerCore/Model/ScanLocation.h"

#include <algorithm>

#include "foundation/FileStatus.h"
#include "foundation/Utf8.h"
#include "text/Texts.h"

namespace {

double age(double seconds) {
  return seconds >= 0 ? seconds : 0;  // No number at all is none either.
}

std::set<std::string> inLowerCase(const std::set<std::string>& texts) {
  std::set<std::string> result;
  for (const std::string& text : texts) result.insert(lowercased(text));
  return result;
}

ScanLocation withSoundRules(ScanLocation location) {
  location.preselectionMinimumAge = age(location.preselectionMinimumAge);
  location.excludedChildNames = inLowerCase(location.excludedChildNames);
  if (location.maximumInventoryItems)
    location.maximumInventoryItems = std::max<std::int64_t>(*location.maximumInventoryItems, 1);
  location.includedChildPathExtensions = inLowerCase(location.includedChildPathExtensions);
  return location;
}

}  // namespace

ScanLocation ScanLocation::make(ScanLocation fields) {
  fields.rootURL = fields.rootURL.standardized();
  if (fields.displayName.empty()) fields.displayName = validUtf8(fields.rootURL.name());
  fields.minimumModificationAge = age(fields.minimumModificationAge);
  return withSoundRules(std::move(fields));
}

std::expected<ScanLocation, JsonError> ScanLocation::fromJson(const Json& json) {
  auto location = recordFromJson<ScanLocation>(json);
  if (!location) return location;
  return withSoundRules(*std::move(location));
}

bool includedExtensionChildIsRegularFile(const Path& path, const std::set<std::string>& includedExtensions) {
  if (includedExtensions.empty()) return true;
  const auto status = FileStatus::of(path);
  return status && status->isFile();
}
