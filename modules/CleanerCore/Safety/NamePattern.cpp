#include "CleanerCore/Safety/NamePattern.h"

#include "foundation/FolderWalk.h"

std::set<std::string> itemsNamed(std::string_view pattern, const Path& folder) {
  std::set<std::string> names;
  if (!pattern.contains('*')) {
    const auto status = FileStatus::of(folder / pattern);
    if (status && !status->isLink()) names.emplace(pattern);
    return names;
  }
  auto walk = FolderWalk::of(folder, {.isShallow = true});
  if (!walk) return names;
  for (const FolderWalk::Entry& entry : *walk)
    if (!entry.status().isLink() && matchesPattern(entry.name(), pattern)) names.emplace(entry.name());
  return names;
}
