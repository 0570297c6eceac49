#include "AgentSpaceNotice/Probes/BuiltNames.h"

#include <algorithm>
#include <array>
#include <initializer_list>
#include <string>

#include "foundation/Files.h"
#include "foundation/NamePattern.h"

namespace {

/// How tools call what they write. "*" is any text, and "/" marks a folder that is theirs with all it holds.
struct NamesOfTool {
  std::initializer_list<std::string_view> names;
  /// For names that people use as well: one of these has to lie there, too. Its "*" is the same text.
  std::initializer_list<std::string_view> beside = {};
};

/// A name that is missing here costs space: the folder stays. One that people use as well costs them a file.
constexpr NamesOfTool namesOfTools[] = {
    // Compilers. Programs are known by their content.
    {{"*.o", "*.a", "*.so", "*.so.*", "*.class", "*.rlib", "*.rmeta", "*.gcno", "*.gcda"}},
    {{"*.d", "*.ali", "*.hi", "*.lst", "*.mod", "*.ppu"}, {"*.o"}},
    {{"*.bin", "*.hex", "*.map"}, {"*.elf"}},
    // JavaScript.
    {{"*.js.map", "*.mjs.map", "*.cjs.map", "*.css.map", "*.tsbuildinfo"}},
    {{"*"}, {"*.map"}},
    {{"*.d.ts"}, {"*.js.map"}},
    // CMake, with its tests and packages, and what it does for Qt.
    {{"CMakeFiles/", "CMakeCache.txt", "cmake_install.cmake", "install_manifest.txt",
      "compile_commands.json"}},
    {{"CTestTestfile.cmake", "DartConfiguration.tcl", "CPackConfig.cmake", "CPackSourceConfig.cmake", ".qt/",
      "*_autogen/"}},
    {{"*.pc", "*onfig.cmake", "*ersion.cmake", "*argets*.cmake", "*ninstall.cmake"},
     {"CMakeFiles", "../CMakeFiles"}},
    {{"config.h"}, {"../config.h.in", "../cmake/config.h.in", "../../cmake/config.h.in"}},
    {{"Makefile"}, {"CMakeFiles/progress.marks"}},
    {{"Temporary/"}, {"../CTestTestfile.cmake"}},
    // Ninja, Meson.
    {{"build.ninja", ".ninja_log", ".ninja_deps", "meson-info/", "meson-logs/", "meson-private/"}},
    {{".gitignore", ".hgignore", "*.p/"}, {"meson-info"}},
    // Autotools, qmake.
    {{"config.status", "config.log", "libtool", "stamp-h1", ".deps/", ".libs/", ".qmake.stash"}},
    {{"Makefile", "config.h"}, {"config.status", ".qmake.stash"}},
    // Cargo.
    {{".rustc_info.json", ".rustdoc_fingerprint.json", "CACHEDIR.TAG", ".cargo-lock", ".fingerprint/"}},
    {{"deps/", "build/", "incremental/"}, {".fingerprint"}},
    {{"*.d", "*.wasm"}, {".fingerprint", "../.fingerprint"}},
    {{"rust-analyzer/"}, {".rustc_info.json"}},
    // Maven, Gradle.
    {{"classes/", "test-classes/", "generated-sources/", "generated-test-sources/", "maven-archiver/",
      "maven-status/", "surefire-reports/", "*.jar"},
     {"../pom.xml"}},
    {{"distributions/", "generated/", "intermediates/", "kotlin/", "test-results/"},
     {"../build.gradle", "../build.gradle.kts"}},
    {{"compileJava/", "compileTestJava/", "jar/"}, {"../tmp/compileJava", "../tmp/jar"}},
    {{"java/", "kotlin/", "main/", "test/", "javadoc/", "*.jar", "*.bat"},
     {"../tmp/compileJava", "../tmp/jar"}},
    {{"*"}, {"*.bat"}},
    // Cabal, Python.
    {{"setup-config", "package.conf.inplace/", "build/"}, {"setup-config"}},
    {{"lib.linux-*/", "temp.linux-*/", "bdist.linux-*/"}},
    // Documentation: rustdoc, Doxygen, Sphinx.
    {{"*/", "*.html", "*.js", ".lock"}, {"static.files"}},
    {{"search/", "*.html", "*.css", "*.js", "*.png", "*.svg", "*.map", "*.md5"}, {"doxygen.css"}},
    {{"CMakeDoxyfile.in", "CMakeDoxygenDefaults.cmake", "Doxyfile.*"}, {"CMakeDoxyfile.in"}},
    {{"*/", "*.html", "*.js", ".buildinfo", "objects.inv"}, {"objects.inv"}},
    {{"doctrees/"}, {"html/objects.inv"}}};

bool isCalledAsBuilt(const FolderWalk::Entry& entry) {
  const std::string name = std::string(entry.name()) + (entry.status().isFolder() ? "/" : "");
  for (const auto& [patterns, beside] : namesOfTools)
    for (const std::string_view pattern : patterns) {
      if (name.ends_with('/') != pattern.ends_with('/') || !matchesPattern(name, pattern)) continue;
      const std::string text = name.substr(0, name.size() - (pattern.size() - 1));
      const bool isConfirmed = std::ranges::any_of(beside, [&](std::string_view other) {
        const bool hasText = other.starts_with('*');
        return itemExists(entry.path().parent()
                          / ((hasText ? text : "") + std::string(other.substr(hasText))));
      });
      if (beside.size() == 0 || isConfirmed) return true;
    }
  return false;
}

/// Whether a file is a program for Linux or Windows, and no script.
bool isProgram(const FolderWalk::Entry& entry) {
  if (!entry.status().isFile() || (entry.status().permissions & 0100) == 0) return false;
  std::array<char, 4> start = {};
  const auto file = files::openUnchanged(entry.path(), entry.status());
  if (!file || !files::readAt(*file, 0, start)) return false;
  return start == std::array{'\x7f', 'E', 'L', 'F'} || start == std::array{'M', 'Z', '\x90', '\0'};
}

}  // namespace

BuiltNames::BuiltNames(const Path& folder)
    : isNamedByPeopleToo_(folder.name() == "build" || folder.name() == "dist" || folder.name() == "target"),
      hasFoundBuilt_(!isNamedByPeopleToo_) {}

void BuiltNames::look(const FolderWalk::Entry& entry) {
  if (entry.name() == ".git") hasFoundOthers_ = true;
  const bool isKnown = (hasFoundOthers_ && hasFoundBuilt_) || !isNamedByPeopleToo_;
  if (isKnown || (toolLevel_ > 0 && entry.level() > toolLevel_)) return;
  const bool isFolder = entry.status().isFolder(), isBuilt = isCalledAsBuilt(entry) || isProgram(entry);
  toolLevel_ = isFolder && isBuilt ? entry.level() : 0;
  hasFoundBuilt_ |= isBuilt;
  hasFoundOthers_ |= !isFolder && !isBuilt;
}
