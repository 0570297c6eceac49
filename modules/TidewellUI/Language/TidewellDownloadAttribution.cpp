/*
 * Collects the addresses that two extended attributes hold on a bundle and on a few places in it.
 * `originURLs` goes through the places from the outside in and takes the property list of each
 * before its quarantine fields, so a caller that stops at the first useful address prefers the
 * outer places. Repeated addresses stay, and an attribute that is missing or can't be read adds
 * nothing.
 */
#include "TidewellUI/Language/TidewellDownloadAttribution.h"

#include <algorithm>
#include <string_view>

#include "foundation/Files.h"
#include "foundation/Utf8.h"
#include "foundation/WebAddress.h"
#include "propertylist/Bundle.h"

namespace TidewellDownloadAttribution {

namespace {

/// A property list with an array of addresses.
constexpr std::string_view whereFromsAttributeName = "com.apple.metadata:kMDItemWhereFroms";
/// Fields between semicolons, of which one can be an address.
constexpr std::string_view quarantineAttributeName = "com.apple.quarantine";

std::vector<Path> candidateBundleURLs(const Bundle& bundle) {
  const Path contents = bundle.path() / "Contents";
  std::vector<Path> places = {bundle.path(), contents, contents / "MacOS"};
  if (const auto executable = bundle.executable()) places.push_back(*executable);
  return places;
}

std::vector<std::string> whereFromURLs(const Path& place) {
  const auto bytes = files::extendedAttribute(place, whereFromsAttributeName);
  const auto list = bytes ? PropertyList::parse(*bytes) : std::nullopt;
  if (!list || !list->array()) return {};

  std::vector<std::string> urls;
  for (const PropertyList& element : *list->array()) {
    // One element that isn't text voids the whole list, also the addresses gathered before it.
    if (!element.text()) return {};
    urls.push_back(*element.text());
  }
  return urls;
}

std::vector<std::string> quarantineOriginURLs(const Path& place) {
  const auto bytes = files::extendedAttribute(place, quarantineAttributeName);
  if (!bytes || !isValidUtf8(*bytes)) return {};

  std::vector<std::string> urls;
  for (size_t start = 0; start < bytes->size();) {
    // `find` gives `npos` behind the last semicolon, and the size stands in for it. In "a;b" the
    // fields end at 1 and 3, then `start` is 4 and the loop stops.
    const size_t end = std::min(bytes->find(';', start), bytes->size());
    std::string field = bytes->substr(start, end - start);
    start = end + 1;
    const auto address = WebAddress::parse(field);
    if (address && (address->scheme == "http" || address->scheme == "https"))
      urls.push_back(std::move(field));
  }
  return urls;
}

}  // namespace

std::vector<std::string> originURLs(const Bundle& bundle) {
  std::vector<std::string> urls;
  for (const Path& place : candidateBundleURLs(bundle)) {
    std::ranges::move(whereFromURLs(place), std::back_inserter(urls));
    std::ranges::move(quarantineOriginURLs(place), std::back_inserter(urls));
  }
  return urls;
}

}  // namespace TidewellDownloadAttribution
