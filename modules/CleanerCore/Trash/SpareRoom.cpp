#include "CleanerCore/Trash/SpareRoom.h"

#include <algorithm>

#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/HeldItem.h"

namespace {

constexpr std::int64_t halfSize = 512 << 10;
constexpr int piecesOfHalf = 16;
/// What the note beside a thing in the Trash takes up on most disks.
constexpr std::int64_t noteSize = 4 << 10;
/// Whoever has less than this needs it for something else. Nor is more asked for before a move, since some
/// disks have to be written to for an answer.
constexpr std::int64_t enoughSpace = 32 * halfSize;

Path piece(const Path& half, int number) {
  return half / std::to_string(number);
}

/// The last piece is made last, and goes first.
bool isWhole(const Path& half) {
  return itemExists(piece(half, piecesOfHalf - 1));
}

bool remove(const Path& item) {
  const auto held = HeldItem::at(item);
  return held && files::remove(*held);
}

/// Makes what is missing, as far as there is room.
void fill(const Path& half) {
  if (!folderExists(half)) remove(half);  // Earlier versions had a file there.
  if (!files::makeFolders(half)) return;
  const std::string content = files::incompressible(halfSize / piecesOfHalf);
  for (int number = 0; number < piecesOfHalf; ++number) {
    const Path file = piece(half, number);
    if (itemExists(file) || files::writeUnsynced(file, content)) continue;
    remove(half);  // Unless it holds some.
    return;
  }
}

/// Whether there was something to give up.
bool giveUp(const Path& half) {
  bool isFreed = false;
  for (int number = piecesOfHalf; number-- > 0;) isFreed |= remove(piece(half, number));
  return remove(half) || isFreed;
}

}  // namespace

void SpareRoom::keep() const {
  for (const Path& half : halves())
    if (!isWhole(half) && files::makeFolders(folder) && files::hasRoom(folder, enoughSpace)) fill(half);
}

bool SpareRoom::isLeft() const {
  return std::ranges::any_of(halves(), itemExists);
}

bool SpareRoom::isNeededFor(std::int64_t notes) const {
  return !files::hasRoom(folder, std::clamp(notes * noteSize, halfSize, enoughSpace));
}

bool SpareRoom::useIfNeeded(std::int64_t notes) const {
  return isNeededFor(notes) && std::ranges::any_of(halves(), giveUp);
}

void SpareRoom::takeBack() const {
  const auto halves = this->halves();
  const auto missing = std::ranges::find_if_not(halves, isWhole);
  if (missing != halves.end()) fill(*missing);
}
