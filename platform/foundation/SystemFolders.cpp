#include "foundation/SystemFolders.h"

#include "foundation/Parts.h"
#include "foundation/SystemText.h"

std::vector<Path> SystemFolders::swapFiles() const {
  const std::string table = systemText(root_ / "proc/swaps");
  std::vector<Path> files;
  for (std::string_view line : partsOf(table, "\n")) {
    const std::string path = unescaped(nextWord(line));
    if (nextWord(line) == "file") files.push_back(Path(root_.bytes() + path).standardized());
  }
  return files;
}
