#include "foundation/Leftovers.h"

#include <fcntl.h>

#include "foundation/FileStatus.h"
#include "foundation/FolderNames.h"
#include "foundation/Uuid.h"

namespace files {
namespace {

constexpr std::string_view draftBeginning = ".pebblo-draft-", removedBeginning = ".pebblo-removed-";
constexpr double longestWriting = 24 * 60 * 60;

Path beside(const Path& path, const std::string& name) {
  const Path folder = path.parent();
  return (folder.isEmpty() ? Path(".") : folder) / (name + Uuid::random().text());
}

std::string removedName(std::uint64_t inode) {
  return std::string(removedBeginning) + std::to_string(inode) + "-";
}

}  // namespace

Path temporaryBeside(const Path& path) {
  return beside(path, ".pebblo-");
}

Path draftBeside(const Path& path) {
  return beside(path, std::string(draftBeginning));
}

Path removedBeside(const Path& path, std::uint64_t inode) {
  return beside(path, removedName(inode));
}

void removeLeftovers(const Path& folder) {
  if (const auto opened = Descriptor::open(folder, O_RDONLY | O_DIRECTORY)) removeLeftovers(*opened);
}

void removeLeftovers(const Descriptor& folder) {
  const auto names = FolderNames::in(folder.get());
  if (!names) return;
  for (const char* each : *names) {
    const std::string_view name = each;
    const bool isDraft = name.starts_with(draftBeginning);
    if (!isDraft && !name.starts_with(removedBeginning)) continue;
    const auto status = FileStatus::ofEntry(each, folder.get());
    if (!status) continue;
    const bool isDead = isDraft ? status->isFile() && Date::now() - status->modified > longestWriting
                                : name.starts_with(removedName(status->inode));
    if (!isDead) continue;
    // A folder on its way out was empty. If it isn't, somebody had it open.
    static_cast<void>(status->isFolder() ? removeEmptyFolder(each, folder.get())
                                         : removeFile(each, folder.get()));
  }
}

}  // namespace files
