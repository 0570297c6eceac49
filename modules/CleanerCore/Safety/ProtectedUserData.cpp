#include "CleanerCore/Safety/ProtectedUserData.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "CleanerCore/Safety/Repositories.h"
#include "foundation/CurrentProcess.h"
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

/// "com.apple" itself, or anything that begins with it and a dot.
bool isOfMaker(std::string_view identifier, std::string_view maker) {
  return identifier.starts_with(maker)
         && (identifier.size() == maker.size() || identifier[maker.size()] == '.');
}

bool isProtectedItem(std::string_view name) {
  return isOneOf(diskImages, name)
         || std::ranges::any_of(suffixes, [&](std::string_view suffix) { return name.ends_with(suffix); });
}

}  // namespace

Path standardizedLowercasedPath(const Path& path) {
  return Path(lowercased(path.standardized().bytes()));
}

bool isProtectedUserDataPath(const Path& path) {
  return ProtectedUserDataTrail(path).isProtected();
}

ProtectedUserDataTrail::ProtectedUserDataTrail(const Path& path) : user_(CurrentProcess::userId()) {
  const Path standardized = path.standardized();
  for (const std::string_view name : standardized.components()) *this = below(name);
}

ProtectedUserDataTrail ProtectedUserDataTrail::withRepositories(bool areProtected) const {
  ProtectedUserDataTrail trail = *this;
  trail.protectsRepositories_ = areProtected;
  return trail;
}

ProtectedUserDataTrail ProtectedUserDataTrail::below(std::string_view name) const {
  const std::string lowercasedName = lowercased(name);
  ProtectedUserDataTrail trail = *this;
  trail.isInRepository_ =
      isInRepository_ || (protectsRepositories_ && Repositories::areMarkedBy(lowercasedName));
  trail.linked_ = linked_ ? linked_->find(lowercasedName) : nullptr;
  trail.isProtected_ = isProtected_ || trail.isInRepository_ || isProtectedItem(lowercasedName)
                       || protects(lowercasedName) || (trail.linked_ && trail.linked_->isProtected());
  trail.isInCloudTrash_ = isInCloudTrash_ || (place_ == Place::cloudDocuments && lowercasedName == ".trash");
  trail.place_ = placeBelow(lowercasedName);
  trail.desktop_ = desktop_.below(lowercasedName);
  return trail;
}

ProtectedUserDataTrail::Place ProtectedUserDataTrail::placeBelow(std::string_view name) const {
  if (name == "library") return Place::library;
  if (place_ != Place::library) return Place::anywhere;
  if (name == "containers") return Place::containers;
  if (name == "group containers") return Place::groupContainers;
  if (name == "application support") return Place::applicationSupport;
  if (name == "mobile documents" && !isInCloudTrash_) return Place::cloudDocuments;
  return Place::anywhere;
}

bool ProtectedUserDataTrail::protects(std::string_view name) const {
  switch (place_) {
    case Place::containers:
      return isOfMaker(name, "com.apple");
    case Place::groupContainers:
      return isOfMaker(name, "com.apple") || isOfMaker(name, "group.com.apple");
    // The cloud's own Trash may be emptied, whatever the names in it are.
    case Place::cloudDocuments:
      return name != ".trash";
    case Place::library:
      return !isInCloudTrash_ && (isOneOf(libraryFolders, name) || isOneOf(fileProviderFolders, name));
    case Place::applicationSupport:
      return !isInCloudTrash_ && (name == "clouddocs" || isOneOf(fileProviderFolders, name));
    case Place::anywhere:
      return false;
  }
  return false;
}
