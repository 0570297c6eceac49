#include "CleanerCore/Trash/SpareRoom.h"

#include <algorithm>
#include <random>

#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/HeldItem.h"

namespace {

constexpr std::int64_t pieceSize = 32 << 10;
constexpr int piecesOfHalf = 16;
constexpr std::int64_t halfSize = piecesOfHalf * pieceSize;
/// What the note beside a thing in the Trash takes up on most disks.
constexpr std::int64_t noteSize = 4 << 10;
/// Whoever has less than this needs it for something else.
constexpr std::int64_t enoughSpace = 32 * halfSize;

Path piece(const Path& half, int number) {
  return half / std::to_string(number);
}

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
  std::minstd_rand next;
  for (int number = 0; number < piecesOfHalf; ++number) {
    // Some disks would pack anything else, and keep hardly any room.
    std::string noise(pieceSize, ' ');
    for (char& each : noise) each = static_cast<char>(next() >> 8);
    const Path file = piece(half, number);
    if (itemExists(file) || files::writeNew(file, noise)) continue;
    remove(file);
    remove(half);  // Unless it holds some.
    return;
  }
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
  return !files::hasRoom(folder, std::max(notes * noteSize, halfSize));
}

bool SpareRoom::useIfNeeded(std::int64_t notes) const {
  if (!isNeededFor(notes)) return false;
  return std::ranges::any_of(halves(), [](const Path& half) {
    for (int number = 0; number < piecesOfHalf; ++number) remove(piece(half, number));
    return remove(half);
  });
}

void SpareRoom::takeBack() const {
  const auto halves = this->halves();
  const auto missing = std::ranges::find_if_not(halves, isWhole);
  if (missing != halves.end()) fill(*missing);
}
