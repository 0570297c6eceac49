#include "CleanerCore/Safety/TrashPlaces.h"

#include "CleanerCore/Safety/ProtectedUserData.h"
#include "foundation/FileStatus.h"
#include "foundation/Trash.h"

namespace {

/// Somebody's own Trash is called ".Trash-1000". That for everybody, ".Trash", means nothing but at the root
/// of a volume.
bool isTrashOfVolume(const Path& folder) {
  constexpr std::string_view own = ".Trash-";
  const std::string_view name = folder.name();
  if (name.starts_with(own) && name.size() > own.size())
    return name.find_first_not_of("0123456789", own.size()) == name.npos;
  if (name != ".Trash") return false;
  const auto around = FileStatus::of(folder.parent());
  return around && around->isMountPoint;
}

}  // namespace

TrashPlaces::TrashPlaces() : home_(standardizedLowercasedPath(Trash::ofHome().folder().parent())) {}

bool TrashPlaces::hold(const Path& place) const {
  if (home_.holds(standardizedLowercasedPath(place))) return true;
  const Path path = place.standardized();
  if (!path.bytes().contains("/.Trash")) return false;
  for (Path step = path; step != step.parent(); step = step.parent())
    if (isTrashOfVolume(step)) return true;
  return false;
}

bool TrashPlaces::touch(const Path& place) const {
  return hold(place) || standardizedLowercasedPath(place).holds(home_);
}
