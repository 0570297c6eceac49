#include "AgentSpaceNotice/Probes/OwnFileSearch.h"

#include <algorithm>

#include "foundation/Files.h"

namespace {

/// Nobody writes into others by hand, such as ".next".
bool isNamedByPeopleToo(std::string_view folder) {
  return folder == "build" || folder == "dist" || folder == "target";
}

/// Whether somebody chose what is built, or a program that is being written keeps its data there.
bool isOfSetup(const FolderWalk::Entry& entry) {
  const std::string_view name = entry.name();
  return name == "bblayers.conf" || (name == ".config" && entry.level() == 1) || name.ends_with(".mv.db");
}

/// Whether a tool says that all of the folder can be made again.
bool isCache(const Path& folder) {
  return files::read(folder / "CACHEDIR.TAG")
      .value_or("")
      .starts_with("Signature: 8a477f597d28d172789f06886806bc55");
}

/// Whether CMake began the folder, and this is no copy of it. People have it build among other things, too.
bool wasBegunByCMake(const Path& folder, const Arrival& first) {
  const auto start = FileStatus::of(folder / "CMakeFiles");
  return start && start->created && start->created <= first.created && start->created <= start->modified
         && files::read(folder / "CMakeCache.txt")
                .value_or("")
                .contains("\nCMAKE_CACHEFILE_DIR:INTERNAL=" + folder.bytes() + '\n');
}

}  // namespace

void OwnFileSearch::look(const FolderWalk::Entry& entry) {
  const FileStatus& status = entry.status();
  if (!status.isFile()) return;
  isSetUp_ |= isOfSetup(entry);
  add({status.created, status.modified});
}

void OwnFileSearch::add(const Arrival& arrival) {
  if (!first_) first_ = arrival;
  first_ = {std::min(first_->created, arrival.created), std::min(first_->modified, arrival.modified)};
}

bool OwnFileSearch::hasFound(const Path& folder, const GitQuerying& git) const {
  if (isSetUp_) return true;
  if (!first_ || !isNamedByPeopleToo(folder.name()) || isCache(folder)) return false;
  return !wasBegunByCMake(folder, *first_) && !git.hadWorkIn(folder.parent(), *first_);
}
