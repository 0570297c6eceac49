#include "CleanerCore/Safety/Repositories.h"

#include <algorithm>

#include "foundation/FileStatus.h"
#include "foundation/HostFolders.h"

namespace {

constexpr std::string_view marks[] = {".git",   ".hg",    ".jj",       ".svn",     ".bzr",
                                      "_darcs", ".pijul", ".fslckout", "_fossil_", ".fossil"};

}  // namespace

bool Repositories::areMarkedBy(std::string_view name) {
  return std::ranges::any_of(marks, [&](std::string_view mark) { return name.ends_with(mark); });
}

bool Repositories::areMarkedBy(const FolderNames& names) {
  return std::ranges::any_of(
      names, [](std::string_view name) { return std::ranges::find(marks, name) != std::end(marks); });
}

std::optional<Path> Repositories::around(const Path& folder) {
  const Path home = HostFolders().home();
  for (Path step = folder; !step.holds(home); step = step.parent())
    if (std::ranges::any_of(marks, [&](std::string_view mark) { return itemExists(step / mark); }))
      return step;
  return std::nullopt;
}
