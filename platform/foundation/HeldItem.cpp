#include "foundation/HeldItem.h"

#include <fcntl.h>

namespace {

std::expected<Descriptor, FileError> holdFolder(const char* name, int above) {
  auto folder = Descriptor::openEntry(name, above, O_PATH | O_DIRECTORY | O_NOFOLLOW);
  if (folder) return folder;
  // Of a link the system says only that it's no folder.
  const auto status = FileStatus::ofEntry(name, above);
  if (status && status->isLink()) return std::unexpected(FileError{ELOOP});
  return folder;
}

}  // namespace

std::expected<HeldPlace, FileError> HeldPlace::at(const Path& path) {
  Path place = path.standardized();
  if (!place.isAbsolute() || place == Path("/")) return std::unexpected(FileError{EINVAL, path});
  auto folder = Descriptor::openEntry("/", AT_FDCWD, O_PATH | O_DIRECTORY);
  if (!folder) return std::unexpected(folder.error());
  const Path way = place.parent();
  Path step("/");
  for (const std::string_view name : way.components()) {
    if (name == "/") continue;
    step = step / name;
    folder = holdFolder(std::string(name).c_str(), folder->get());
    if (!folder) return std::unexpected(FileError{folder.error().code, step});
  }
  return HeldPlace(std::make_shared<const Descriptor>(*std::move(folder)), std::move(place));
}

HeldPlace HeldPlace::beside(std::string_view name) const {
  return HeldPlace(folder_, path_.parent() / name);
}

std::expected<FileStatus, FileError> HeldPlace::status() const {
  auto status = FileStatus::ofEntry(name(), folder());
  if (!status) status.error().path = path_;
  return status;
}

std::expected<HeldItem, FileError> HeldItem::at(const Path& path) {
  auto place = HeldPlace::at(path);
  if (!place) return std::unexpected(place.error());
  return at(*std::move(place));
}

std::expected<HeldItem, FileError> HeldItem::at(HeldPlace place) {
  auto item = Descriptor::holdingEntry(place.name(), place.folder());
  if (!item) return std::unexpected(FileError{item.error().code, place.path()});
  return HeldItem(std::move(place), *std::move(item));
}

bool HeldItem::isAt(const HeldPlace& place) const {
  const auto held = status(), found = place.status();
  return held && found && held->isSameItemAs(*found);
}
