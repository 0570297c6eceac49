/*
 * Tries to open each target and sums the results up in one status. The first success settles it,
 * while a target that exists but can't be read only leads to a review.
 */
#include "TidewellUI/Session/MacFullDiskAccessProbe.h"

#include "foundation/Descriptor.h"
#include "foundation/FileStatus.h"
#include "foundation/FolderNames.h"

namespace MacFullDiskAccessProbe {

namespace {

bool canRead(const Target& target) {
  const auto opened = Descriptor::openToRead(target.url);
  // For a folder, opening isn't enough: its names must be listed as well.
  return opened && (target.kind != TargetKind::directory || FolderNames::in(opened->get()));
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
    // The loop goes on, since a later target may still pass.
    if (result.exists) status = MacFullDiskAccessStatus::needsReview;
  }
  return status;
}

}  // namespace MacFullDiskAccessProbe
