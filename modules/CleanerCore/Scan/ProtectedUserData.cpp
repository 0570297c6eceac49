#include "CleanerCore/Scan/ProtectedUserData.h"

#include <algorithm>
#include <array>
#include <string_view>
#include <vector>

#include "text/Texts.h"

namespace {

constexpr std::array<std::string_view, 4> libraryFolders = {"keychains", "mail", "messages", "cloudstorage"};
constexpr std::array<std::string_view, 2> fileProviderFolders = {"fileprovider", "file provider"};
constexpr std::array<std::string_view, 5> suffixes = {".photoslibrary", ".musiclibrary", ".tvlibrary",
                                                      ".backup", ".origin"};
constexpr std::array<std::string_view, 8> diskImages = {
    "rootfs.img", "main.img", "data.img", "storage.img", "userdata.img", "system.img", "disk.img", "vm.img"};

bool isOneOf(const auto& names, std::string_view name) {
  return std::ranges::find(names, name) != names.end();
}

/// What follows a "library" folder on the way; empty where the way ends.
struct InLibrary {
  std::string_view folder;
  std::string_view inside;
};

std::vector<InLibrary> librariesOn(const std::vector<std::string_view>& names) {
  const auto nameAt = [&](size_t index) { return index < names.size() ? names[index] : ""; };
  std::vector<InLibrary> libraries;
  for (size_t index = 0; index < names.size(); ++index)
    if (names[index] == "library") libraries.push_back({nameAt(index + 1), nameAt(index + 2)});
  return libraries;
}

/// "com.apple" itself, or anything that begins with it and a dot.
bool isOfMaker(std::string_view identifier, std::string_view maker) {
  return identifier.starts_with(maker) &&
         (identifier.size() == maker.size() || identifier[maker.size()] == '.');
}

bool isAppleContainer(const InLibrary& place) {
  if (place.folder == "containers") return isOfMaker(place.inside, "com.apple");
  return place.folder == "group containers" &&
         (isOfMaker(place.inside, "com.apple") || isOfMaker(place.inside, "group.com.apple"));
}

bool isInProtectedLibrary(const std::vector<InLibrary>& libraries) {
  for (const auto& [folder, inside] : libraries) {
    // The cloud's own Trash may be emptied, whatever the names in it are.
    if (folder == "mobile documents") return inside != ".trash";
    if (isOneOf(libraryFolders, folder) || isOneOf(fileProviderFolders, folder)) return true;
    if (folder == "application support" && (inside == "clouddocs" || isOneOf(fileProviderFolders, inside)))
      return true;
  }
  return false;
}

bool isProtectedItem(std::string_view name) {
  return isOneOf(diskImages, name) ||
         std::ranges::any_of(suffixes, [&](std::string_view suffix) { return name.ends_with(suffix); });
}

}  // namespace

Path standardizedLowercasedPath(const Path& path) {
  return Path(lowercased(path.standardized().bytes()));
}

bool isProtectedUserDataPath(const Path& path) {
  const Path lowercasedPath = standardizedLowercasedPath(path);
  const auto names = lowercasedPath.components();
  const auto libraries = librariesOn(names);
  return std::ranges::any_of(libraries, isAppleContainer) || isInProtectedLibrary(libraries) ||
         std::ranges::any_of(names, isProtectedItem);
}
