#include "foundation/Bookmark.h"

#include <atomic>
#include <utility>

#include "foundation/FileStatus.h"
#include "foundation/HomeMoves.h"
#include "foundation/Volume.h"

namespace {

std::atomic<int> heldAccesses = 0;

/// The volume's lasting number and the inode, which together tell one item from any other.
std::expected<std::string, FileError> identityOf(const Path& place) {
  const auto status = FileStatus::of(place);
  if (!status) return std::unexpected(status.error());
  const auto volume = Volume::holding(place);
  if (!volume) return std::unexpected(volume.error());
  return volume->identifier() + " " + std::to_string(status->inode);
}

}  // namespace

// The bytes are "1", the volume, the inode and the path, with a blank between each.

std::expected<Data, FileError> Bookmark::remember(const Path& place) {
  if (!place.isAbsolute()) return std::unexpected(FileError{EINVAL, place});
  const auto identity = identityOf(place);
  if (!identity) return std::unexpected(identity.error());
  return Data{"1 " + *identity + " " + place.bytes()};
}

std::expected<Bookmark, FileError> Bookmark::resolve(const Data& remembered) {
  const std::string& bytes = remembered.bytes;
  const size_t pathStart = bytes.find('/');
  if (!bytes.starts_with("1 ") || pathStart == std::string::npos) return std::unexpected(FileError{EINVAL});
  const Path place = placeNow(Path(bytes.substr(pathStart)));
  const auto identity = identityOf(place);
  if (!identity) return std::unexpected(identity.error());
  const std::string volume = identity->substr(0, identity->find(' ') + 1);
  return Bookmark{.place = place,
                  .isStale = bytes.substr(0, pathStart) != "1 " + *identity + " ",
                  .isOnOtherVolume = !bytes.starts_with("1 " + volume)};
}

ScopedAccess::ScopedAccess(Path place) : place_(std::move(place)) {
  ++heldAccesses;
}

ScopedAccess::ScopedAccess(ScopedAccess&& other) noexcept
    : place_(std::move(other.place_)), isHeld_(std::exchange(other.isHeld_, false)) {}

ScopedAccess::~ScopedAccess() {
  if (isHeld_) --heldAccesses;
}

std::optional<ScopedAccess> ScopedAccess::start(const Path& place) {
  return ScopedAccess(place);
}

int ScopedAccess::held() {
  return heldAccesses;
}
