#include "AgentSpaceNotice/Probes/DisplayablePath.h"

#include "foundation/Characters.h"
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
