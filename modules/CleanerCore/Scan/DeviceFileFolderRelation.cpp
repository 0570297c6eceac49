#include "CleanerCore/Scan/DeviceFileFolderRelation.h"

#include "CleanerCore/Safety/ProtectedUserData.h"
#include "CleanerCore/Scan/DeviceFileResolution.h"
#include "CleanerCore/Scan/DeviceFileRootMatch.h"

DeviceFileFolderRelation DeviceFileFolderRelation::classify(const Path& folder) {
  if (DeviceFileRootMatch::isInsideDeviceFileRoot(folder)) return {holdsDeviceFiles};
  const Path place = standardizedLowercasedPath(folder);
  DeviceFileFolderRelation relation;
  for (const auto& [url, category] : DeviceFileResolution::roots(Path("/"))) {
    const Path root = standardizedLowercasedPath(url);
    Path above = root.parent();
    if (place.bytes().ends_with(above.bytes())) return {holdsDeviceFiles};
    while (above != Path("/") && !place.bytes().ends_with(above.bytes())) above = above.parent();
    if (above == Path("/")) continue;
    const std::string_view way = *above.relativeName(root);
    relation.kind = broaderAncestor;
    relation.childNames.emplace(way.substr(0, way.find('/')));
  }
  return relation;
}
