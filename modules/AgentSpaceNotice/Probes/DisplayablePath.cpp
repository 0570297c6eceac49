#include "AgentSpaceNotice/Probes/DisplayablePath.h"

#include "foundation/Characters.h"
#include "foundation/Files.h"
#include "foundation/Utf8.h"

bool isDisplayablePath(std::string_view path) {
  constexpr int longest = 240;
  if (path.starts_with('-')) return false;
  int length = 0;
  for (size_t at = 0; at < path.size();) {
    const Utf8Step step = nextUtf8(path, at);
    const bool isPlain = step.codePoint < 0x80 && std::string_view(".-_/@+").contains(path[at]);
    if (++length > longest || !step.isValid || !(isPlain || isVisibleLetterOrNumber(step.codePoint)))
      return false;
    at += step.length;
  }
  return true;
}

std::optional<std::string> displayablePath(const Path& item, const std::optional<Path>& steadyFolder) {
  if (isDisplayablePath(item.bytes())) return item.bytes();
  if (!steadyFolder) return std::nullopt;
  const auto realFolder = files::realPath(*steadyFolder);
  if (!realFolder) return std::nullopt;
  std::string path = "./";
  Path shared = *realFolder;
  for (; !shared.strictlyHolds(item); shared = shared.parent()) path = path == "./" ? "../" : path + "../";
  path += *shared.relativeName(item);
  if (!isDisplayablePath(path)) return std::nullopt;
  // From a folder behind a link, "rm" goes up from where that leads, and "cd" back to where the link lies.
  const bool isRightForBoth = files::realPath((*steadyFolder / path).standardized()) == item;
  return isRightForBoth ? std::optional(path) : std::nullopt;
}
