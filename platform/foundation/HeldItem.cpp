/*
 * Ties later questions about a name to an open folder rather than to a path. `HeldPlace::at`
 * settles the path and opens the folder above its last name without following links, and
 * `HeldItem::at` then opens the entry through that descriptor. From there a place looks its name
 * up anew, while an item asks its own descriptor, and `isAt` compares the two answers.
 */
#include "foundation/HeldItem.h"

#include <fcntl.h>

#include "foundation/SilentFolders.h"

namespace {

std::expected<Descriptor, FileError> openStep(const char* name, int above) {
  auto folder = Descriptor::openEntry(name, above, O_PATH | O_DIRECTORY | O_NOFOLLOW);
  if (folder) return folder;
  // Of a link the system says only that it's no folder.
  const auto status = FileStatus::ofEntry(name, above);
  // When this second look fails or finds no link, the first error stands.
  if (status && status->isLink()) return std::unexpected(FileError{ELOOP});
  return folder;
}

/// The same step by step, to tell at which one it fails.
std::expected<Descriptor, FileError> openStepByStep(const Path& folder) {
  auto opened = Descriptor::openEntry("/", AT_FDCWD, O_PATH | O_DIRECTORY);
  Path step("/");
  for (const std::string_view name : folder.components()) {
    if (!opened) return opened;
    if (name == "/") continue;
    // Grows along with the descriptors, so that a link at "b" in "/a/b/c" is reported as "/a/b".
    step = step / name;
    opened = openStep(std::string(name).c_str(), opened->get());
    if (!opened) opened.error().path = step;
  }
  return opened;
}

}  // namespace

std::expected<HeldPlace, FileError> HeldPlace::at(const Path& path) {
  Path place = path.standardized();
  if (!place.isAbsolute() || place == Path("/")) return std::unexpected(FileError{EINVAL, path});
  if (auto answer = expectAnswer(place, LastLink::itself); !answer)
    return std::unexpected(std::move(answer.error()));
  Descriptor folder = Descriptor::withoutLinks(place.parent(), O_PATH | O_DIRECTORY);
  if (!folder) {
    // This may succeed where the quick way failed; its descriptor then serves just as well.
    auto found = openStepByStep(place.parent());
    if (!found) return std::unexpected(found.error());
    folder = *std::move(found);
  }
  return HeldPlace(std::make_shared<const Descriptor>(std::move(folder)), std::move(place));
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

std::expected<FileStatus, FileError> HeldItem::status() const {
  auto status = FileStatus::ofDescriptor(item_.get());
  if (!status) status.error().path = path();
  return status;
}

// False also when either status can't be had, so it doesn't prove that another item has the name.
bool HeldItem::isAt(const HeldPlace& place) const {
  const auto held = status(), found = place.status();
  return held && found && held->isSameItemAs(*found);
}
