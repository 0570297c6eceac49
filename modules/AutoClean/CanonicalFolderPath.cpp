#include "AutoClean/CanonicalFolderPath.h"

#include "foundation/Files.h"
#include "foundation/SilentFolders.h"

std::optional<Path> canonicalFolderPath(const Path& folder) {
  if (!folder.isAbsolute()) return std::nullopt;
  if (!doesAnswer(folder)) return folder.standardized();
  return files::realPath(folder).value_or(folder.standardized());
}
