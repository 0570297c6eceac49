#include "AgentSpaceNotice/Probes/BuiltNames.h"

#include <algorithm>
#include <initializer_list>
#include <optional>

#include "foundation/Files.h"
#include "foundation/Parts.h"

namespace {

/// What only tools call so: "*" is any text, and "/" marks a folder that is theirs with all it holds.
struct NamesOfTool {
  std::initializer_list<std::string_view> names;
  /// For names that people use as well: one of these has to lie there, too. Its "*" is the same text.
  std::initializer_list<std::string_view> beside = {};
  /// And this, there or in the folder around.
  std::string_view nearby = {};
};

/// A name that is missing here costs room: the folder stays. One that people give to something of theirs
/// costs them that. So nothing stands here that they write or fetch, such as pages, scripts and archives. A
/// folder stands here only where nobody works, nor any program that was built, or where the tool empties it
/// itself before it builds.
constexpr NamesOfTool namesOfTools[] = {
    // Compilers.
    {{"*.o", "*.d", "*.dwo", "*.dwp", "*.gch", "*.gcno", "*.class", "__pycache__/*.pyc", ".cache/clangd/"}},
    {{"*.gcda"}, {"*.gcno"}},
    // CMake, Ninja, Meson.
    {{"CMakeFiles/", ".cmake/api/", ".qt/", "CMakeCache.txt", "CMakeDoxy*", "cmake_install.cmake",
      ".ninja_log", ".ninja_deps", "meson-info/", "meson-logs/", "meson-private/", "meson-uninstalled/",
      "*.p/*.symbols"}},
    {{"compile_commands.json", "install_manifest.txt", "CPackConfig.cmake", "CPackSourceConfig.cmake",
      "CTestTestfile.cmake", "DartConfiguration.tcl", "*[1]_include.cmake", "*[1]_tests.cmake"},
     {"CMakeFiles", "meson-private"}},
    {{"*ConfigVersion.cmake", "*-config-version.cmake"}},
    {{"*Config.cmake", "*Targets.cmake", "*-config.cmake", "*-targets.cmake", "*.pc"},
     {"*ConfigVersion.cmake", "*-config-version.cmake"}},
    {{"gtest*.pc", "gmock*.pc"}, {"GTestConfigVersion.cmake"}},
    {{"Makefile"}, {"CMakeFiles/progress.marks"}},
    {{"build.ninja"}, {"CMakeFiles/rules.ninja", "meson-private"}},
    {{"build-*.ninja"}, {"CMakeFiles/impl-*.ninja"}},
    {{"*_autogen/"}, {"CMakeFiles/*_autogen.dir"}},
    {{"Temporary/LastTest*.log", "Temporary/CTestCostData.txt"}, {"../../CTestTestfile.cmake"}},
    {{"Testing/TAG"}, {"../CTestTestfile.cmake"}},
    {{"Test.xml"}, {"../TAG"}},
    {{".gitignore", ".hgignore"}, {"meson-private"}},
    // Cargo, which sorts by kinds of files or, in newer versions, by packages. Builds that failed or were
    // stopped leave the last names and the list.
    {{".fingerprint/", ".cargo-lock", ".cargo-build-lock", ".cargo-artifact-lock", ".rustc_info.json",
      ".rustdoc_fingerprint.json", ".future-incompat-report.json", "CACHEDIR.TAG", "*.rlib", "*.rmeta",
      "*.rmeta-link", "*.temp-archive/tmp.a", "*.long-type-*.txt"}},
    {{"rustc*/list"}, {"symbols.o"}},
    {{"incremental/"}, {".fingerprint", ".cargo-build-lock"}},
    {{"build/*/"}, {"../.fingerprint/*"}},
    {{"fingerprint/", "run/"}, {"fingerprint/invoked.timestamp", "run/invoked.timestamp"}},
    {{"out/"}, {"run/invoked.timestamp"}},
    {{"flycheck*/"}, {".rustc_info.json"}},
    {{"doc/*/"}, {"src/*"}, "static.files"},
    {{"doc/src/", "doc/static.files/", "doc/search.index/", "doc/trait.impl/", "doc/type.impl/",
      "doc/crates.js", "doc/help.html", "doc/settings.html", "doc/src-files.js", "doc/.lock"},
     {"static.files"}},
    // Python.
    {{".mypy_cache/", ".pytest_cache/", ".ruff_cache/"}},
    // JavaScript. Servers work in ".next/standalone".
    {{".next/cache/", ".next/dev/", ".next/diagnostics/", ".next/node_modules/", ".next/server/",
      ".next/static/", ".next/types/", ".next/BUILD_ID", ".next/package.json", ".next/trace",
      ".next/trace-build", ".next/turbopack", ".next/export-detail.json", ".next/required-server-files.js",
      ".next/required-server-files.json", ".next/*-manifest.js", ".next/*-manifest.json",
      ".next/*-marker.json", ".next/*.js.nft.json"}},
    {{".next/lock", ".nuxt/", ".parcel-cache/", ".turbo/cache/", ".turbo/daemon/", ".turbo/runs/",
      ".turbo/task-logs/", ".turbo/turbo-*.log"}}};

/// What CMake and Meson keep for each program and library that they make, under its name.
constexpr std::string_view records[] = {"CMakeFiles/*.dir/", "*.p/"};

/// A name to be held against those of tools.
class ItemName {
 public:
  /// `searched` is the folder that is looked through.
  ItemName(const Path& path, bool isFolder, const Path& searched)
      : searched_(searched),
        folder_(path.parent()),
        name_(std::string(path.name()) + (isFolder ? "/" : "")),
        nameWithFolder_(std::string(folder_.name()) + '/' + name_) {}

  /// What stands for the "*" of `pattern`, if this is such a name; for two of them from the first to the
  /// last.
  std::optional<std::string_view> textIn(std::string_view pattern) const {
    const bool hasFolder = pattern.substr(0, pattern.size() - 1).contains('/');
    const std::string_view name = hasFolder ? nameWithFolder_ : name_;
    const size_t first = pattern.find('*'), last = pattern.rfind('*');
    if (first == pattern.npos) return name == pattern ? std::optional(name) : std::nullopt;
    const std::string_view end = pattern.substr(last + 1);
    if (name.size() < first + end.size() || !name.starts_with(pattern.substr(0, first))
        || !name.ends_with(end))
      return std::nullopt;
    const std::string_view text = name.substr(first, name.size() - first - end.size());
    const bool hasMiddle = first == last || text.contains(pattern.substr(first + 1, last - first - 1));
    return hasMiddle ? std::optional(text) : std::nullopt;
  }

  bool isBuilt() const {
    return std::ranges::any_of(namesOfTools, [&](const NamesOfTool& tool) {
      return std::ranges::any_of(tool.names, [&](std::string_view pattern) {
        const auto text = textIn(pattern);
        return text && isConfirmed(tool, *text);
      });
    });
  }

 private:
  bool isConfirmed(const NamesOfTool& tool, std::string_view text) const {
    // What lies around the searched folder says nothing: whoever publishes a project can put it there.
    const auto exists = [&](const Path& place) {
      return searched_.holds(place.standardized()) && itemExists(place);
    };
    const auto liesHere = [&](std::string_view other) {
      std::string name(other);
      if (const size_t star = name.find('*'); star != name.npos) name.replace(star, 1, text);
      return exists(folder_ / name);
    };
    const bool isBeside = tool.beside.size() == 0 || std::ranges::any_of(tool.beside, liesHere);
    return isBeside
           && (tool.nearby.empty() || exists(folder_ / tool.nearby)
               || exists(folder_.parent() / tool.nearby));
  }

  const Path& searched_;
  Path folder_;
  std::string name_, nameWithFolder_;
};

/// What a tool calls that from which it makes the file: "x" for "x", "libx.a" and "libx.so.1.2".
std::string_view targetOf(std::string_view file) {
  const std::string_view unversioned = file.substr(0, file.find_last_not_of("0123456789.") + 1);
  std::string_view target = unversioned.ends_with(".so") ? unversioned : file;
  for (const std::string_view ending : {".so", ".a", ".rlib"})
    if (target.ends_with(ending)) target.remove_suffix(ending.size());
  if (target.starts_with("lib")) target.remove_prefix(3);
  return target;
}

/// Whether a compiler or a linker made the file, going by how it begins.
bool isCompiled(const FolderWalk::Entry& entry) {
  constexpr std::string_view beginnings[] = {"\177ELF",    "!<arch>\n",  "!<thin>\n",
                                             "BC\xC0\xDE", {"\0asm", 4}, "\xCA\xFE\xBA\xBE"};
  if (!entry.status().isFile()) return false;
  const std::string start = files::readPart(entry.path(), entry.status(), 0, 8).value_or("");
  return std::ranges::any_of(beginnings, [&](std::string_view each) { return start.starts_with(each); });
}

/// What a compiler's list of sources says was made beside it: "app" for "/x/target/debug/app: src/main.rs".
/// Of a list that was copied with its folder that's nothing: it names another place in the searched folder.
std::set<std::string> madeBy(const Path& list, const Path& searched) {
  constexpr std::int64_t mostBytes = 1 << 20;
  const auto status = FileStatus::of(list);
  if (!status || !status->isFile()) return {};
  const std::string text = files::readPart(list, *status, 0, std::min(status->size, mostBytes)).value_or("");
  const std::string place = '/' + std::string(searched.parent().relativeName(list.parent()).value_or(""));
  std::set<std::string> made;
  for (const std::string_view line : partsOf(text, "\n")) {
    const Path file('/' + std::string(line.substr(0, line.find(": "))));
    if (file.parent().bytes().ends_with(place)) made.emplace(file.name());
  }
  return made;
}

std::string_view withoutExtension(std::string_view name) {
  return name.substr(0, name.find_last_of('.'));
}

/// Whether it's such a list, though nothing may have come of the build.
bool isListOfSources(const Path& list, const Path& searched) {
  return std::ranges::any_of(madeBy(list, searched), [&](const std::string& made) {
    return withoutExtension(made) == withoutExtension(list.name());
  });
}

/// Whether a list beside the program names it: "app.d" for "app", and "libx.d" or "x.d" for "libx.so". Of a
/// library in several forms it may name another one.
bool isListed(const Path& program, const Path& searched) {
  const std::string name(withoutExtension(program.name()));
  const auto isIn = [&](const std::string& list) {
    const auto isIt = [&](const std::string& made) { return targetOf(made) == targetOf(program.name()); };
    return std::ranges::any_of(madeBy(program.parent() / (list + ".d"), searched), isIt);
  };
  return isIn(name) || (name.starts_with("lib") && isIn(name.substr(3)));
}

/// The same for "my-app" and for "my_app-5ec4b9e74c071d02", as Cargo calls it where it's made.
std::string nameForCargo(std::string name) {
  constexpr size_t hashLength = 17;
  const size_t hash = name.rfind('-');
  if (hash != name.npos && withoutExtension(name).size() == hash + hashLength) name.erase(hash, hashLength);
  std::ranges::replace(name, '-', '_');
  return name;
}

/// Whether the file holds what its name promises. People keep other things under some names of compilers'
/// files: batch systems are told to write results as "48121.o". An empty one holds nothing.
bool isWhatItIsCalled(const FolderWalk::Entry& entry, const Path& searched) {
  const std::string_view name = entry.name();
  if (entry.status().isFile() && entry.status().size == 0) return true;
  if (name.ends_with(".d")) return isListOfSources(entry.path(), searched);
  constexpr std::string_view ofCompiled[] = {".o", ".class", ".dwo", ".dwp"};
  return std::ranges::none_of(ofCompiled, [&](std::string_view ending) { return name.ends_with(ending); })
         || isCompiled(entry);
}

}  // namespace

BuiltNames::BuiltNames(const Path& folder)
    : folder_(folder), isToolsOwn_(ItemName(folder, true, folder).isBuilt()) {}

void BuiltNames::look(const FolderWalk::Entry& entry) {
  if (isToolsOwn_ || other_) return;
  const bool isFolder = entry.status().isFolder();
  const ItemName item(entry.path(), isFolder, folder_);
  for (const std::string_view record : records)
    if (const auto name = item.textIn(record)) recorded_.emplace(targetOf(*name));
  if (toolLevel_ > 0 && entry.level() > toolLevel_) return;
  const bool isBuilt = item.isBuilt() && isWhatItIsCalled(entry, folder_);
  toolLevel_ = isFolder && isBuilt ? entry.level() : 0;
  if (isFolder || isBuilt) return;
  const bool mayBeProgram = (entry.status().permissions & 0100) || entry.name().ends_with(".a");
  const bool isProgram = mayBeProgram && isCompiled(entry);
  if (isProgram && isListed(entry.path(), folder_)) {
    listed_.insert(nameForCargo(std::string(entry.name())));
  } else if (isProgram && itemExists(entry.path().parent() / ".cargo-lock")) {
    handedOut_.emplace(entry.name());
  } else if (isProgram || entry.status().isLink()) {
    programs_[std::string(entry.name())] += isProgram;
  } else {
    other_ = entry.name();
  }
}

std::optional<std::string> BuiltNames::other() const {
  if (other_) return other_;
  // Cargo hands programs out beside its lock. The list there comes last: not at all for programs that only
  // tests needed, nor when anything else failed.
  for (const std::string& program : handedOut_)
    if (!listed_.contains(nameForCargo(program))) return program;
  // Programs are also fetched, and people keep copies of their own, so each needs a record. A link to one is
  // called like it.
  for (const auto& [program, count] : programs_)
    if (recorded_.count(targetOf(program)) < std::max<size_t>(count, 1)) return program;
  return std::nullopt;
}
