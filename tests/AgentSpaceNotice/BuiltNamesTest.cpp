#include <filesystem>
#include <gtest/gtest.h>

#include "AgentSpaceNotice/Probes/BuiltNames.h"
#include "testsupport/TestFolder.h"

namespace fs = std::filesystem;

namespace {

enum Verdict { allBuilt, mixed, nothingBuilt };

Verdict verdictOn(const Path& folder) {
  BuiltNames names(folder);
  auto walk = FolderWalk::of(folder);
  EXPECT_TRUE(walk);
  if (walk)
    for (const FolderWalk::Entry& entry : *walk) names.look(entry);
  return !names.haveFoundOthers() ? allBuilt : names.haveFoundOnlyOthers() ? nothingBuilt : mixed;
}

/// Writes files into `folder`. "name*" is a compiled program, "name%" has one long line, "name@" is a link.
void write(const TestFolder& home, const std::string& folder, const std::vector<std::string>& files) {
  const std::string program =
                        "\x7f"
                        "ELF and more",
                    bundle(2000, 'x');
  for (const std::string& file : files) {
    const char mark = file.back();
    const std::string name = folder + '/' + file.substr(0, file.find_last_not_of("*%@") + 1);
    home.write(name, mark == '*' ? program : mark == '%' ? bundle : "text");
    if (mark == '*') fs::permissions((home / name).bytes(), fs::perms::owner_all);
    if (mark != '@') continue;
    fs::remove((home / name).bytes());
    fs::create_symlink("anything", (home / name).bytes());
  }
}

/// What the tools write, as far as it matters here.
const std::vector<std::string> ofCMake = {"CMakeCache.txt",
                                          "CMakeFiles/progress.marks",
                                          "CMakeFiles/x.dir/any",
                                          "Makefile",
                                          "libx.so@",
                                          "libx.so.1.2*",
                                          "src/CMakeFiles/app.dir/any",
                                          "src/CMakeFiles/notes.dir/any",
                                          "CTestTestfile.cmake",
                                          "bin/app*",
                                          "Testing/Temporary/LastTest.log"},
                               ofMeson = {"build.ninja", ".ninja_log",       "meson-private/any",
                                          "app*",        "app.p/main.cpp.o", ".gitignore"},
                               ofCargo = {"CACHEDIR.TAG",           "debug/.fingerprint/x-12/any",
                                          "debug/incremental/any",  "debug/build/x-12/any",
                                          "debug/deps/x-12*",       "debug/deps/x-12.d",
                                          "debug/deps/liby-3.rlib", "debug/deps/y-3.d",
                                          "debug/my-app*",          "debug/my-app.d"};

}  // namespace

TEST(BuiltNames, TellThreeKindsOfFoldersApart) {
  const struct {
    const char* name;
    std::vector<std::string> files;
    Verdict verdict;
  } cases[] = {
      {"nothing", {}, allBuilt},
      {"CMake's", ofCMake, allBuilt},
      {"Meson's", ofMeson, allBuilt},
      {"Cargo's", ofCargo, allBuilt},
      {"classes", {"classes/a/A.class"}, allBuilt},
      {"classes and a library", {"classes/a/A.class", "libs/a.jar"}, mixed},
      {"a program that may have been fetched", {"kubectl*"}, mixed},
      {"a bundle that somebody may have edited", {"main.js", "main.js.map"}, mixed},
      {"a bundle without a map", {"index.html", "assets/index-DlyObTIw.js%"}, mixed},
      {"a site of one's own", {"index.html", "main.js", "logo.svg"}, nothingBuilt},
      {"lists of one's own", {"compile_commands.json", "build.ninja", "Makefile"}, nothingBuilt},
      {"maps of a release alone", {"main.js.map"}, nothingBuilt},
      {"a script and what it wrote", {"run.sh", "run.log"}, nothingBuilt},
  };
  for (const auto& [name, files, verdict] : cases) {
    const TestFolder home;
    home.makeFolder("build");
    write(home, "build", files);
    EXPECT_EQ(verdictOn(home / "build"), verdict) << name;
  }
}

/// In each of these ways something of people's own has come into a folder of build output.
TEST(BuiltNames, FindWhatPeoplePutAmongOutput) {
  const std::pair<const std::vector<std::string>*, std::vector<const char*>> cases[] = {
      {&ofCMake, {"notes",
                  "notes.txt",
                  "notes.d",
                  "song.mod",
                  "data.map",
                  "model.bin",
                  "todo.lst",
                  "Main.O",
                  "메모",
                  ".main.o.swp",
                  "main.o~",
                  "src/results.dat",
                  "src/Makefile",
                  "src/keys/id",
                  "bin/notes",
                  "bin/app.conf",
                  "bin/app.old*",
                  "bin/kubectl*",
                  "libx.so.old*",
                  "libother.so*",
                  "data@",
                  "config.h",
                  "app.d",
                  "Testing/notes.log",
                  "old/work/main.c",
                  "CMakefiles/notes",
                  "x.git/HEAD"}},
      {&ofMeson, {"app.p/main.cpp", "sub/.gitignore", "other*"}},
      {&ofCargo,
       {"debug/notes.d", "debug/deps/notes.d", "debug/deps/results.db", "debug/build/notes",
        "debug/build/y/notes", "debug/my-app.conf", "debug/tool*", "incremental/notes", "doc/notes.html",
        "package/x.crate"}},
  };
  for (const auto& [output, own] : cases)
    for (const char* file : own) {
      const TestFolder home;
      write(home, "build", *output);
      write(home, "build", {file});
      EXPECT_EQ(verdictOn(home / "build"), mixed) << file;
    }
}

TEST(BuiltNames, TrustNoFolderWholeInWhichProgramsRunOrPeopleWork) {
  const std::pair<const char*, Verdict> cases[] = {
      {".mypy_cache/any", allBuilt},           {".next/cache/any", allBuilt},
      {"__pycache__/a.pyc", allBuilt},         {"__pycache__/notes", nothingBuilt},
      {".next/dev.db", nothingBuilt},          {".turbo/config.json", nothingBuilt},
      {".next/standalone/.env", nothingBuilt}, {".build/App*", mixed},
  };
  for (const auto& [file, verdict] : cases) {
    const TestFolder home;
    write(home, ".", {file});
    EXPECT_EQ(verdictOn(home / std::string_view(file).substr(0, std::string_view(file).find('/'))), verdict)
        << file;
  }
}
