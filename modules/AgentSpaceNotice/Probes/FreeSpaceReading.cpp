#include "AgentSpaceNotice/Probes/FreeSpaceReading.h"

#include "foundation/Files.h"
#include "foundation/Utf8.h"
#include "foundation/Volume.h"

FreeSpaceReading::FreeSpaceReading(std::optional<std::int64_t> important,
                                   std::optional<std::int64_t> immediate, std::optional<std::string> name,
                                   std::optional<bool> isLocal)
    : importantBytes(important),
      immediateBytes(immediate),
      volumeName(std::move(name)),
      isLocalVolume(isLocal) {
  if (importantBytes && immediateBytes && *importantBytes < *immediateBytes) importantBytes.reset();
}

FreeSpaceReading FreeSpaceReading::ofVolumeAt(const Path& item) {
  const auto target = files::realPath(item);
  const auto volume = target ? Volume::holding(*target) : std::unexpected(target.error());
  if (!volume) return {};
  // File systems that count nothing, such as a tmpfs without a limit, have no size and no free room. They
  // aren't full.
  const auto space = VolumeSpace::at(item);
  std::optional<std::int64_t> freeBytes;
  if (space && space->totalBytes > 0) freeBytes = space->freeBytes;
  return {std::nullopt, freeBytes, validUtf8(volume->name), volume->isLocal};
}
