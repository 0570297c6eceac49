#include "foundation/SystemFolders.h"

#include "foundation/SystemText.h"

std::vector<Path> SystemFolders::swapFiles() const {
  const std::string table = systemText(root_ / "proc/swaps");
  std::vector<Path> files;
  for (std::string_view rest = table; !rest.empty();) {
    std::string_view line = rest.substr(0, rest.find('\n'));
    rest.remove_prefix(std::min(line.size() + 1, rest.size()));
    const std::string path = unescaped(nextWord(line));
    if (nextWord(line) == "file") files.push_back(Path(root_.bytes() + path).standardized());
  }
  return files;
}
