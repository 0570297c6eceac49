#include "CleanerCore/Trash/SpareRoom.h"

#include <algorithm>
#include <random>

#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/HeldItem.h"

namespace {

constexpr std::int64_t half = 512 << 10;
/// Whoever has less than this needs it for something else.
constexpr std::int64_t enoughSpace = 32 * half;

/// Some disks would pack anything else, and keep hardly any room.
std::string noise(std::int64_t size) {
  std::string bytes(static_cast<size_t>(size), ' ');
  std::minstd_rand next;
  for (char& each : bytes) each = static_cast<char>(next() >> 8);
  return bytes;
}

}  // namespace

void SpareRoom::keep() const {
  for (const Path& file : halves()) {
    const auto status = FileStatus::of(file);
    const bool isWhole = status && status->size >= half;
    if (!isWhole && files::makeFolders(folder) && files::hasRoom(folder, enoughSpace))
      static_cast<void>(files::writeUnsynced(file, noise(half)));
  }
}

bool SpareRoom::isLeft() const {
  return std::ranges::any_of(halves(), itemExists);
}

bool SpareRoom::useIfNeeded() const {
  if (files::hasRoom(folder, half)) return false;
  return std::ranges::any_of(halves(), [](const Path& file) {
    const auto room = HeldItem::at(file);
    return room && files::remove(*room);
  });
}

void SpareRoom::takeBack() const {
  const auto halves = this->halves();
  const auto missing = std::ranges::find_if_not(halves, itemExists);
  if (missing == halves.end()) return;
  for (std::int64_t size = half; size >= half / 2; size -= half / 32)
    if (files::writeUnsynced(*missing, noise(size))) return;
}
