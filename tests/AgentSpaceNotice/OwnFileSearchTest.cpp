/*
 * Builds real git repositories in a temporary folder and asks whether an ignored folder in them
 * holds something that no tool could bring back. The answer rests on several kinds of evidence:
 * whether the folder was there before the sources were committed, marks left by tools, file names,
 * and copies that git keeps. Many steps depend on their order, since the time at which a file or
 * folder appears is part of what is tested. Where the evidence is missing or contradicts itself,
 * the expected answer is that the folder holds something of its own.
 */
#include <cmath>
#include <filesystem>
#include <gtest/gtest.h>

#include "AgentSpaceNotice/Probes/OwnFileSearch.h"
#include "AgentSpaceNotice/Probes/SystemGit.h"
#include "foundation/ChildProcess.h"
#include "testsupport/TestHome.h"
#include "testsupport/TestRepository.h"

namespace fs = std::filesystem;

/// Goes the ways on which people and tools put something into a folder that git ignores.
class OwnFileSearchTest : public testing::Test {
 protected:
  /// A repository without a commit.
  Path makeRepository(const std::string& name) const {
    // Nothing is committed here, so a test decides what exists before the first commit. The ignore
    // patterns have no slash and therefore also match deeper down, as in part/build.
    git(folder_.path(), {"init", "-q", name});
    folder_.write(name + "/.gitignore", "build\ndist\ntarget\n");
    return folder_ / name;
  }
  void clone(const std::string& origin, const std::string& name) const {
    // With --no-local git transfers the objects as from a remote, instead of copying or linking
    // the files of the origin.
    git(folder_.path(), {"clone", "-q", "--no-local", origin, name});
  }
  void copy(const char* option, const std::string& from, const std::string& to) const {
    // Without -p the copies get new modification times. The -T in "-rT" makes the target the copy
    // itself, even if a folder of that name exists, instead of putting the copy inside it.
    const auto result = ChildProcess{.program = Path("/bin/cp"),
                                     .arguments = {option, (folder_ / from).bytes(), (folder_ / to).bytes()},
                                     .timeout = 60}
                            .run();
    // A failed ASSERT leaves only this helper; the calling test goes on and is marked as failed.
    ASSERT_TRUE(result && result->status == 0);
  }
  /// Lets git's log tell of another day than the folders around it, as in a copy.
  void dateLog(const std::string& project, Date date) const {
    const std::string name = project + "/.git/logs/HEAD";
    std::string log = contentOf(folder_ / name);
    // A line of the log reads "old new Name <mail> 1700000000 +0000", so the time lies between ">
    // " and the next space. Only the first entry is changed, and there has to be one: commit or
    // clone before calling this.
    const size_t time = log.find("> ") + 2;
    log.replace(time, log.find(' ', time) - time, std::to_string(std::llround(date.unixSeconds())));
    folder_.write(name, log);
  }
  /// A file dated long before any repository.
  void writeOld(const std::string& name) const { setModified(folder_.write(name), {0}); }

  bool holdsOwn(const std::string& name) const {
    // A new search for each question, so nothing seen in one folder counts for the next. It has to
    // look at the entries before it is asked for the result.
    OwnFileSearch search;
    auto walk = FolderWalk::of(folder_ / name);
    EXPECT_TRUE(walk) << name;
    if (walk)
      for (const FolderWalk::Entry& entry : *walk) search.look(entry);
    return search.hasFound(folder_ / name, git_);
  }

  const TestFolder folder_;
  const SystemGit git_{Path("/usr/bin/git"), 60};
};

TEST_F(OwnFileSearchTest, FindsWhatCameWithTheSources) {
  folder_.write("unpacked/build/rules.mk");
  EXPECT_TRUE(holdsOwn("unpacked/build")) << "no repository";
  makeRepository("unpacked");
  folder_.write("unpacked/dist/main.o");
  EXPECT_TRUE(holdsOwn("unpacked/build"));
  EXPECT_TRUE(holdsOwn("unpacked/dist")) << "nothing was committed yet, so nobody knows";
  // From here on there is a commit to compare with: build was there before it, target comes only
  // after it.
  commitSourcesTo(folder_ / "unpacked");
  folder_.write("unpacked/target/main.o");
  EXPECT_TRUE(holdsOwn("unpacked/build"));
  EXPECT_FALSE(holdsOwn("unpacked/target"));
  // Changes the date of the folder alone. A later date on it must not hide that it came with the
  // sources.
  setModified(folder_ / "unpacked/build", Date::now() + 60);
  EXPECT_TRUE(holdsOwn("unpacked/build")) << "somebody went on with it";

  git(folder_.path(), {"init", "-q", "--bare", "empty"});
  const Path started = makeRepository("started");
  // A first commit with nothing but such files holds no sources yet, so it must not count as the
  // start of the project. Otherwise the build folder copied in after cloning would seem to come
  // later than the sources.
  for (const char* file : {"README.md", "CODEOWNERS", ".github/check.yml"})
    folder_.write(std::string("started/") + file);
  git(started, {"add", "."});
  git(started, {"commit", "-q", "-m", "Initial commit"});
  for (const char* origin : {"empty", "started"}) {
    const std::string project = std::string("of ") + origin;
    clone(origin, project);
    copy("-rT", "unpacked/build", project + "/build");
    commitSourcesTo(folder_ / project);
    EXPECT_TRUE(holdsOwn(project + "/build")) << origin;
    // This build folder is younger than the first sources of the project but older than those of
    // its own part, and it still has to be found.
    folder_.makeFolder(project + "/part");
    copy("-rT", "unpacked/build", project + "/part/build");
    commitSourcesTo(folder_ / project, {"part"});
    EXPECT_TRUE(holdsOwn(project + "/part/build")) << origin;
  }
}

TEST_F(OwnFileSearchTest, FindsNothingInWhatWasBuiltOrFetched) {
  commitSourcesTo(makeRepository("origin"));
  clone("origin", "clone");
  // In a worktree and in a submodule .git is a file that points to the real folder, so the history
  // has to be found through it.
  git(folder_ / "origin", {"worktree", "add", "-q", "../worktree"});
  const Path whole = makeRepository("whole");
  git(whole, {"submodule", "-q", "add", (folder_ / "origin").bytes(), "module"});
  // The sources arrive by a pull here, not by a commit made in this repository.
  git(whole, {"pull", "-q", (folder_ / "origin").bytes(), "HEAD"});
  for (const char* project : {"origin", "clone", "worktree", "whole", "whole/module"}) {
    // Unpacking an archive can leave old dates on files, so an old file alone proves nothing.
    writeOld(std::string(project) + "/build/fetched.c");
    EXPECT_FALSE(holdsOwn(std::string(project) + "/build")) << project;
  }
}

TEST_F(OwnFileSearchTest, BelievesTheMarksOfTools) {
  // Only in "own" does the build folder exist before CMake writes to it.
  folder_.write("own/build/rules.mk");
  for (const char* project : {"app", "own"}) {
    const std::string name(project);
    folder_.write(name + "/build/CMakeFiles/log");
    // The cache names the folder it was made for, which ties the mark to this place.
    folder_.write(name + "/build/CMakeCache.txt",
                  "# Cache\nCMAKE_CACHEFILE_DIR:INTERNAL=" + (folder_ / name / "build").bytes() + "\n");
    folder_.write(name + "/target/main.o");
    folder_.write(name + "/target/CACHEDIR.TAG", "Signature: 8a477f597d28d172789f06886806bc55\n# By a tool.");
    folder_.write(name + "/dist/CACHEDIR.TAG", "It only has this name.");
    folder_.write(name + "/.next/main.js");
    // The repository comes last on purpose: by age alone all these folders would count as own, so
    // each expected false has to come from a mark or from the folder's name.
    commitSourcesTo(makeRepository(name));
    EXPECT_EQ(holdsOwn(name + "/build"), name == "own") << "CMake came into a folder that was there";
    EXPECT_FALSE(holdsOwn(name + "/target"));
    EXPECT_TRUE(holdsOwn(name + "/dist"));
    EXPECT_FALSE(holdsOwn(name + "/.next")) << "nobody writes there by hand";
  }
  // The cache in the copy still names the folder in app.
  copy("-r", "app", "copy");
  const Date dayAgo = Date::now() - 24 * 60 * 60.0;
  dateLog("copy", dayAgo);
  EXPECT_TRUE(holdsOwn("copy/build")) << "in a copy nobody knows what was first";
  // Here the cache names the right folder, so only the day between CMakeFiles and the build folder
  // around it tells that something is wrong.
  setModified(folder_ / "app/build/CMakeFiles", dayAgo);
  EXPECT_TRUE(holdsOwn("app/build")) << "nor in one that was put back into the old place";
}

TEST_F(OwnFileSearchTest, GoesByDatesInACopyThatKeptThem) {
  commitSourcesTo(makeRepository("made"));
  clone("made", "cloned");
  const Date dayAgo = Date::now() - 24 * 60 * 60.0;
  for (const char* project : {"made", "cloned"}) {
    const std::string name(project);
    const bool isClone = name == "cloned";
    folder_.write(name + "/build/rules.mk");
    folder_.write(name + "/dist/main.o");
    // The log now begins a day before the folders were made, so the two contradict each other.
    dateLog(name, dayAgo);
    EXPECT_EQ(holdsOwn(name + "/dist"), !isClone) << "it lost its dates";
    // Git writes this file when it makes a repository. Dated 10 seconds before the log begins, it
    // agrees with the log again, and dates can decide: build is older than the first entry, dist
    // is younger.
    setModified(folder_ / name / ".git/description", dayAgo - 10);
    setModified(folder_ / name / "build", dayAgo - 10);
    EXPECT_EQ(holdsOwn(name + "/build"), !isClone) << "git clones into an empty folder only";
    EXPECT_FALSE(holdsOwn(name + "/dist"));
  }
}

TEST_F(OwnFileSearchTest, FindsWhatNoBuildBringsBack) {
  commitSourcesTo(makeRepository("app"));
  // The sources are committed first, so age speaks against all of these files and only name and
  // place decide. The same name can go both ways: .config counts at the top of the folder but not
  // in sub, and README.md doesn't count below node_modules.
  const struct {
    const char* file;
    bool isOwn;
  } cases[] = {{"conf/bblayers.conf", true},
               {".config", true},
               {"data/shop.mv.db", true},
               {"sub/.config", false},
               {"notes.txt", true},
               {"CMakeCache.txt", false},
               {"html/objects.txt", false},
               {"ideas/today.md", true},
               {"node_modules/tool/README.md", false},
               {"_deps/tool/README.md", false},
               {"trip/IMG_1.JPG", true},
               {"Dockerfile", true},
               {"app.js.LICENSE.txt", false},
               {"license-key.txt", true},
               {"make_icons.py", true},
               {"lib/app/_version.py", false},
               {"id_ed25519", true},
               {"assets/marker.png", false},
               {"plot.png", true}};
  for (const auto& [file, isOwn] : cases) {
    folder_.write(std::string("app/build/") + file);
    EXPECT_EQ(holdsOwn("app/build"), isOwn) << file;
    // Each file has to be alone in the folder, or an earlier one would answer for it.
    fs::remove_all((folder_ / "app/build").bytes());
  }
}

TEST_F(OwnFileSearchTest, LetsGoWhatGitHasACopyOf) {
  const Path app = makeRepository("app");
  folder_.write("app/public/photo.jpg", "a photo");
  folder_.write("app/draft.md", "a draft");
  git(app, {"add", "."});
  commitSourcesTo(app);
  // It has another name than the committed photo but the same content, and the content is what
  // counts.
  folder_.write("app/dist/assets/photo-1a2b.jpg", "a photo");
  EXPECT_FALSE(holdsOwn("app/dist"));
  folder_.write("app/dist/two\nlines.jpg", "a photo");
  EXPECT_TRUE(holdsOwn("app/dist")) << "git can't be asked about it";
  folder_.write("app/build/paper.pdf", "a paper");
  EXPECT_TRUE(holdsOwn("app/build"));
  // The folder is ignored, so adding needs -f. Afterwards the content is in git's object store,
  // but neither the index nor a commit refers to it, and git may delete it when it cleans up.
  git(app, {"add", "-f", "build"});
  git(app, {"rm", "-q", "--cached", "-r", "build"});
  EXPECT_TRUE(holdsOwn("app/build")) << "git forgets what was added by mistake";

  // What was fetched is in a repository of its own.
  clone("app", "app/target/library");
  EXPECT_FALSE(holdsOwn("app/target"));
  // Not committed in the library, unlike the draft.md that came with the clone.
  folder_.write("app/target/library/notes.md", "some notes");
  EXPECT_TRUE(holdsOwn("app/target"));
  folder_.write("app/target/CACHEDIR.TAG", "Signature: 8a477f597d28d172789f06886806bc55");
  EXPECT_FALSE(holdsOwn("app/target")) << "a tool makes it again";
  // It lies directly beside the tag, while notes.md, which the tag covers, lies deeper.
  folder_.write("app/target/model.onnx", "what was learned");
  EXPECT_TRUE(holdsOwn("app/target")) << "tools put nothing beside their tag";
}
