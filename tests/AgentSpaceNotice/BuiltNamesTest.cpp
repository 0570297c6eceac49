#include <gtest/gtest.h>
#include <sys/stat.h>

#include "AgentSpaceNotice/Probes/BuiltNames.h"
#include "testsupport/TestFolder.h"

namespace {

bool holdsOthers(const Path& folder) {
  BuiltNames names(folder);
  auto walk = FolderWalk::of(folder);
  EXPECT_TRUE(walk);
  if (walk)
    for (const FolderWalk::Entry& entry : *walk) names.look(entry);
  return names.haveFoundOthers();
}

}  // namespace

TEST(BuiltNames, TellWhatToolsWroteFromWhatPeoplePutThere) {
  const struct {
    const char* name;
    std::vector<const char*> files;
    bool holdsOthers;
  } cases[] = {
      {"nothing", {}, false},
      {"CMake's",
       {"CMakeCache.txt", "CMakeFiles/progress.marks", "CMakeFiles/any", "Makefile", "lib/libx.so.1"},
       false},
      {"Cargo's", {"CACHEDIR.TAG", "debug/.fingerprint/any", "debug/deps/any", "debug/app.d"}, false},
      {"a bundler's", {"main.js", "main.js.map", "main.d.ts"}, false},
      {"Gradle's",
       {"../build.gradle.kts", "tmp/jar/any", "libs/app.jar", "scripts/app", "scripts/app.bat"},
       false},
      {"jars without Gradle", {"libs/app.jar"}, true},
      {"a note", {"main.o", "notes"}, true},
      {"a makefile of one's own", {"main.o", "Makefile"}, true},
      {"a source among objects", {"obj/main.o", "obj/main.c"}, true},
      {"results beside the program", {"src/CMakeFiles/any", "src/run.dat"}, true},
      {"settings beside the program", {"debug/.fingerprint/any", "debug/app.conf"}, true},
      {"a repository", {"CMakeFiles/any", "_deps/x/.git/HEAD"}, true},
  };
  for (const auto& [name, files, expected] : cases) {
    const TestFolder project;
    const Path build = project.makeFolder("build");
    for (const char* file : files) project.write(std::string("build/") + file);
    EXPECT_EQ(holdsOthers(build), expected) << name;
  }
}

TEST(BuiltNames, KnowProgramsFromScripts) {
  const TestFolder project;
  const Path program = project.write("build/run",
                                     "\x7f"
                                     "ELF…");
  EXPECT_TRUE(holdsOthers(project / "build")) << "it can't be run, as the memory of a program that failed";
  ASSERT_EQ(chmod(program.c_str(), 0755), 0);
  EXPECT_FALSE(holdsOthers(project / "build"));
  project.write("build/run", "#!/bin/sh");
  EXPECT_TRUE(holdsOthers(project / "build"));
}

TEST(BuiltNames, TakeAllInFoldersThatNobodyElseWritesInto) {
  const TestFolder project;
  project.write(".next/any");
  EXPECT_FALSE(holdsOthers(project / ".next"));
  project.write(".next/part/.git/HEAD");
  EXPECT_TRUE(holdsOthers(project / ".next"));
}
