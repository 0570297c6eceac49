#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

#include "AgentSpaceNotice/Probes/BuiltNames.h"
#include "foundation/Parts.h"
#include "testsupport/TestFolder.h"

namespace fs = std::filesystem;

namespace {

bool isAllBuilt(const Path& folder) {
  BuiltNames names(folder);
  auto walk = FolderWalk::of(folder);
  EXPECT_TRUE(walk);
  if (walk)
    for (const FolderWalk::Entry& entry : *walk) names.look(entry);
  return names.areAllBuilt();
}

/// Writes the files of a list into `folder`. "name*" is a compiled program, "name@" is a link, and "x.d:x.so"
/// a compiler's list that says it made "x.so".
void write(const Path& folder, std::string_view files) {
  for (const std::string_view file : partsOf(files, " ")) {
    const char mark = file.back();
    const size_t nameEnd = std::min(file.find_first_of("*@:"), file.size());
    const Path path = folder / file.substr(0, nameEnd);
    fs::create_directories(fs::path(path.bytes()).parent_path());
    if (mark == '@') {
      fs::create_symlink("anything", path.bytes());
    } else if (nameEnd < file.size() && file[nameEnd] == ':') {
      std::ofstream list(path.bytes());
      for (const std::string_view made : partsOf(file.substr(nameEnd + 1), ","))
        list << (path.parent() / made).bytes() << ": src/x.rs\n\n";
    } else {
      std::ofstream(path.bytes()) << compiled(8);
    }
    if (mark == '*') fs::permissions(path.bytes(), fs::perms::owner_all);
  }
}

// What the tools write, as far as it matters here.
constexpr const char
    *ofCMake =
        "CMakeCache.txt CMakeFiles/progress.marks CMakeFiles/x.dir/any Makefile "
        "CMakeFiles/impl-Debug.ninja build-Debug.ninja CMakeDoxyfile.in "
        "libx.so@ libx.so.1.2* bin/app* src/CMakeFiles/app.dir/any "
        "src/CMakeFiles/notes.dir/any CTestTestfile.cmake "
        "Testing/Temporary/LastTest.log Testing/TAG Testing/20270103-0915/Test.xml .cache/clangd/index/x.idx "
        "x-config-version.cmake x-config.cmake x.pc",
    *ofMeson =
        "build.ninja .ninja_log meson-private/any app* app.p/main.cpp.o app.p/x.h.gch "
        "libx.so.p/libx.so.symbols .gitignore",
    *ofCargo =
        "CACHEDIR.TAG .future-incompat-report.json debug/.fingerprint/x-12/any debug/incremental/any "
        "debug/build/x-12/any debug/deps/x-12* debug/deps/x-12.d:x-12.d,x-12 "
        "debug/deps/liby-3.rlib debug/deps/y-3.d:y-3.d,liby-3.rlib "
        "debug/deps/libz-4.so* debug/deps/z-4.d:z-4.d,libz-4.so debug/libz.so* debug/libz.d:libz.rlib "
        "debug/my-app* debug/my-app.d:my-app debug/deps/x-12.dwp "
        "debug/.cargo-lock debug/for-tests* debug/deps/for_tests-5ec4b9e74c071d02* "
        "debug/deps/for_tests-5ec4b9e74c071d02.d:for_tests-5ec4b9e74c071d02 "
        "wasm32/debug/.fingerprint/x-12/any wasm32/debug/x.wasm* wasm32/debug/x.d:x.wasm "
        "doc/static.files/any doc/src/my_app/main.rs.html doc/my_app/index.html "
        "doc/crates.js",
    *ofNewCargo =
        "debug/.cargo-build-lock debug/.cargo-artifact-lock debug/incremental/any "
        "debug/build/x/1/fingerprint/invoked.timestamp debug/build/x/1/out/x-1* "
        "debug/build/x/1/out/x-1.d:x-1.d,x-1 debug/build/x/2/run/invoked.timestamp "
        "debug/build/x/2/fingerprint/any debug/build/x/2/out/any "
        "debug/my-app* debug/my-app.d:my-app",
    *ofNext = ".next/BUILD_ID .next/routes-manifest.json .next/cache/any .next/server/any";

}  // namespace

TEST(BuiltNames, KnowWhatNobodyButToolsWrites) {
  const struct {
    const char *name, *files;
    bool isAllBuilt;
  } cases[] = {
      {"nothing", "", true},
      {"CMake's", ofCMake, true},
      {"Meson's", ofMeson, true},
      {"Cargo's", ofCargo, true},
      {"Cargo's in its newer order", ofNewCargo, true},
      {"what builds left that failed or were stopped",
       "deps/x-1.d:x-1.d,x-1 deps/x-1.long-type-23.txt deps/rustcA1/list deps/rustcA1/symbols.o "
       "deps/.tmpB2.temp-archive/tmp.a",
       true},
      {"classes", "classes/a/A.class", true},
      {"classes and an archive", "classes/a/A.class libs/a.jar", false},
      {"a program that may have been fetched", "kubectl*", false},
      {"a bundle that somebody may have edited", "index.html assets/main.js", false},
      {"a wheel", "app-1.0-py3-none-any.whl app-1.0.tar.gz", false},
      {"lists of one's own", "compile_commands.json build.ninja Makefile", false},
      {"the maps of a release", "main.js.map", false},
      {"a page's sources beside its pictures", "static.files/logo.svg src/main.c", false},
      {"a script and what it wrote", "run.sh run.log", false},
  };
  for (const auto& [name, files, expected] : cases) {
    const TestFolder build;
    write(build.path(), files);
    EXPECT_EQ(isAllBuilt(build.path()), expected) << name;
  }
}

/// Each of these is something of people's own, or written by the program that was built.
TEST(BuiltNames, FindWhatPeoplePutAmongOutput) {
  const std::pair<const char*, const char*> cases[] = {
      {ofCMake,
       "notes notes.txt notes.d song.mod data.map model.bin todo.lst Main.O 메모 .main.o.swp main.o~ "
       "src/results.dat src/Makefile src/keys/id bin/notes bin/app.conf bin/app.old* bin/kubectl* "
       "release-1.0/app* build-mine.ninja libx.so.old* libother.so* data@ config.h app.d Testing/notes.log "
       "old/work/main.c "
       "CMakefiles/notes x.git/HEAD other.pc other-config.cmake"},
      {ofMeson, "app.p/main.cpp sub/.gitignore other* kept/app*"},
      {ofCargo,
       "debug/notes.d debug/deps/notes.d debug/deps/results.db debug/build/notes debug/build/y/notes "
       "debug/my-app.conf debug/tool* kept/my-app* debug/other.wasm incremental/notes doc/notes.html "
       "package/x.crate debug/my-app.old* debug/notes.d:other kept/x.d:../debug/x kept/x-12* "
       "kept/debug/my-app.d:../../debug/my-app kept/for-tests* debug/for-tests-1* debug/for* "
       "debug/libz.so.1*"},
      {ofNewCargo,
       "debug/build/notes debug/build/x/notes debug/build/x/1/out/notes debug/fingerprint/notes debug/tool* "
       "kept/my-app*"},
  };
  for (const auto& [output, own] : cases)
    for (const std::string_view file : partsOf(own, " ")) {
      const TestFolder build;
      write(build.path(), output);
      write(build.path(), file);
      EXPECT_FALSE(isAllBuilt(build.path())) << file;
    }
}

TEST(BuiltNames, TrustNoFolderWholeInWhichProgramsRunOrPeopleWork) {
  const std::pair<const char*, bool> cases[] = {
      {".mypy_cache/any", true},
      {ofNext, true},
      {".nuxt/any", true},
      {".turbo/cache/any", true},
      {"__pycache__/a.pyc", true},
      {"__pycache__/notes", false},
      {".next/dev.db", false},
      {".turbo/config.json", false},
      {".next/standalone/.env", false},
      {".build/App*", false},
  };
  for (const auto& [file, expected] : cases) {
    const TestFolder project;
    write(project.path(), file);
    EXPECT_EQ(isAllBuilt(project / partsOf(file, "/")[0]), expected) << file;
  }
}

TEST(BuiltNames, TakeOnlyWhatCompilersWriteForCompiled) {
  const struct {
    const char* name;
    std::string content;
    bool isBuilt;
  } cases[] = {{"main.o", "BC\xC0\xDE and more", true},
               {"web.o", {"\0asm", 4}, true},
               {"A.class", "\xCA\xFE\xBA\xBE and more", true},
               {"48121.o", "Job 48121: energy -1.5 eV", false},
               {"plant.dwp", "the project of another program", false},
               {"measured.o", {"\0\0\x80\x3F\0\0\0\x40", 8}, false},
               {"results.class", {"\1\0\2\0", 4}, false}};
  for (const auto& [name, content, isBuilt] : cases) {
    const TestFolder build;
    build.write(name, content);
    EXPECT_EQ(isAllBuilt(build.path()), isBuilt) << name;
  }
}

/// Whoever publishes a project can put anything around the folder.
TEST(BuiltNames, GoByNothingThatLiesOutside) {
  const TestFolder project;
  write(project.path(),
        "doc/static.files/x doc/src/build/x .fingerprint/notes doc/build/notes build/notes/x");
  for (const char* folder : {"doc/build", "build"}) EXPECT_FALSE(isAllBuilt(project / folder)) << folder;
}
