#include "AutoClean/CanonicalFolderPath.h"

#include "foundation/Files.h"

std::optional<Path> canonicalFolderPath(const Path& folder) {
  if (!folder.isAbsolute()) return std::nullopt;
  return files::realPath(folder).value_or(folder.standardized());
}
