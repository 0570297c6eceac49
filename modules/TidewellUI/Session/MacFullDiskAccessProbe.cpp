#include "TidewellUI/Session/MacFullDiskAccessProbe.h"

#include <fcntl.h>

#include "foundation/Descriptor.h"
#include "foundation/FileStatus.h"
#include "foundation/FolderNames.h"

namespace MacFullDiskAccessProbe {

namespace {

bool canRead(const Target& target) {
  const bool isFolder = target.kind == TargetKind::directory;
  const auto opened = Descriptor::open(target.url, O_RDONLY | O_NONBLOCK | (isFolder ? O_DIRECTORY : 0));
  return opened && (!isFolder || FolderNames::in(opened->get()));
}

}  // namespace

std::vector<Target> targets(const Path& homeDirectory) {
  return {{homeDirectory, TargetKind::directory}};
}

TargetResult check(const Target& target) {
  if (!itemExists(target.url)) return {};
  return {.exists = true, .readSucceeded = canRead(target)};
}

MacFullDiskAccessStatus status(const std::vector<Target>& targets) {
  auto status = MacFullDiskAccessStatus::unknown;
  for (const Target& target : targets) {
    const TargetResult result = check(target);
    if (result.readSucceeded) return MacFullDiskAccessStatus::probePassed;
    if (result.exists) status = MacFullDiskAccessStatus::needsReview;
  }
  return status;
}

}  // namespace MacFullDiskAccessProbe
