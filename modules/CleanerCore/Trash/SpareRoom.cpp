#include "CleanerCore/Trash/SpareRoom.h"

#include <algorithm>
#include <random>

#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/HeldItem.h"
#include "foundation/Volume.h"

namespace {

constexpr std::int64_t half = 512 << 10;
/// Whoever has less than this needs it for something else.
constexpr std::int64_t enoughSpace = 32 * half;

std::int64_t freeBytesAt(const Path& folder) {
  const auto space = VolumeSpace::at(folder);
  return space ? space->freeBytes : 0;
}

/// Some disks would pack anything else, and keep hardly any room.
std::string noise() {
  std::string bytes(half, ' ');
  std::minstd_rand next;
  for (char& each : bytes) each = static_cast<char>(next() >> 8);
  return bytes;
}

}  // namespace

void SpareRoom::keep() const {
  for (const Path& file : halves())
    if (!FileStatus::of(file) && files::makeFolders(folder) && freeBytesAt(folder) >= enoughSpace)
      static_cast<void>(files::writeUnsynced(file, noise()));
}

bool SpareRoom::isLeft() const {
  return std::ranges::any_of(halves(), itemExists);
}

void SpareRoom::useIfNeeded() const {
  if (freeBytesAt(folder) >= half) return;
  for (const Path& file : halves())
    if (const auto room = HeldItem::at(file); room && files::remove(*room)) return;
}
