#include "AgentSpaceNotice/Probes/OwnFileSearch.h"

#include <algorithm>

#include "foundation/Ascii.h"
#include "foundation/Files.h"
#include "foundation/ToolFolders.h"

namespace {

/// Nobody writes into others by hand, such as ".next".
bool isNamedByPeopleToo(std::string_view folder) {
  return folder == "build" || folder == "dist" || folder == "target";
}

/// Endings of what people make and builds only copy.
constexpr std::string_view kindsOfPeople[] = {
    // Papers, notes and scripts.
    "pdf", "doc", "docx", "odt", "rtf", "xls", "xlsx", "ods", "ppt", "pptx", "odp", "md", "org", "rst", "tex",
    "ipynb", "sh", "sql",
    // Pictures and recordings.
    "jpg", "jpeg", "heic", "tif", "tiff", "raw", "dng", "cr2", "cr3", "nef", "arw", "psd", "xcf", "kra",
    "mp4", "mov", "mkv", "avi", "mp3", "m4a", "wav", "flac",
    // Keys and passwords.
    "p12", "pfx", "kdbx", "keyx",
    // Data, and what was learned from it.
    "db", "db3", "sqlite", "sqlite3", "parquet", "npy", "npz", "pkl", "joblib", "pt", "pth", "ckpt", "onnx",
    "safetensors", "h5", "gguf", "keras"};
/// Builds make such files as well, but further down …
constexpr std::string_view kindsOfPeopleAtTheTop[] = {"txt", "py",  "csv",    "tsv", "rb",      "pl",  "bat",
                                                      "ps1", "yml", "yaml",   "env", "png",     "svg", "pem",
                                                      "key", "ppk", "config", "jks", "keystore"};
/// … except for those whose names end so.
constexpr std::string_view builtAtTheTop[] = {"license.txt", "licenses.txt", "cmakecache.txt",
                                              "install_manifest.txt"};

/// Whether a file is of a kind that people make, and builds only copy. What tools fetch isn't.
bool isOfPeople(const FolderWalk::Entry& file) {
  const std::string name = asciiLowercased(file.name());
  const std::string_view ending = std::string_view(name).substr(name.rfind('.') + 1);
  const auto isIn = [&](const auto& endings) {
    return std::ranges::find(endings, ending) != std::end(endings);
  };
  if (isIn(kindsOfPeople) || name == "bblayers.conf") {
    const Path path = file.path();
    const auto names = path.components();
    return std::none_of(names.end() - file.level(), names.end(), isInstalledByTools);
  }
  return file.level() == 1
         && (name.starts_with("dockerfile") || name.starts_with("id_")
             || (isIn(kindsOfPeopleAtTheTop)
                 && std::ranges::none_of(builtAtTheTop, [&](auto end) { return name.ends_with(end); })));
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
  if (isOfPeople(entry)) ofPeople_.push_back(entry.path());
  add({status.created, status.modified});
}

void OwnFileSearch::add(const Arrival& arrival) {
  if (!first_) first_ = arrival;
  first_ = {std::min(first_->created, arrival.created), std::min(first_->modified, arrival.modified)};
}

bool OwnFileSearch::hasFound(const Path& folder, const GitQuerying& git) const {
  if (!first_ || !isNamedByPeopleToo(folder.name())) return false;
  const bool isExpendable = isCache(folder);
  std::vector<Path> files = ofPeople_;
  // Tools put things of all kinds into their caches, but nothing beside the tag.
  if (isExpendable) std::erase_if(files, [&](const Path& file) { return file.parent() != folder; });
  const bool isBuilt =
      isExpendable || wasBegunByCMake(folder, *first_) || git.hadWorkIn(folder.parent(), *first_);
  return !isBuilt || !git.keepsCopiesOf(files);
}
