#pragma once

#include <cmath>
#include <string>

#include "AgentSpaceNotice/Probes/GitQuerying.h"
#include "testsupport/TestHome.h"
#include "testsupport/TestRepository.h"

/// A home folder with repositories in which nobody has worked for a month.
///
/// When a file came to its place can't be dated back. So a test takes place two months from now, and what it
/// writes has been there for long.
class TestWorkspace : public TestHome {
 public:
  static inline const Date now = {std::floor(Date::now().seconds) + 60 * 24 * 60 * 60};
  static inline const Date monthAgo = now - 30 * 24 * 60 * 60;
  static inline const Date staleBefore = now - 14 * 24 * 60 * 60;

  /// A repository that ignores what `patterns` say.
  Path makeRepository(const std::string& name, const std::string& patterns = "build\ndist\n") const {
    const Path repository = makeFolder(name);
    git(repository, {"init", "-q"});
    write(name + "/.gitignore", patterns);
    return repository;
  }

  /// A file that somebody, or a compiler, has just written.
  Path writeNow(const std::string& file, const std::string& content = compiled(8)) const {
    write(file, content);
    setModified(*this / file, now);
    return *this / file;
  }

  /// A file of `size` bytes in a folder that was last touched a month ago. Returns that folder.
  Path makeOutput(const std::string& folder, size_t size = 10'000, const std::string& file = "main.o") const {
    write(folder + "/" + file, compiled(size));
    setModified(*this / folder, monthAgo);
    return *this / folder;
  }
};

/// Takes every folder for a repository that ignores build output in it, without starting a program. The real
/// git tells nobody but a repository's owner.
struct FriendlyGit : GitQuerying {
  std::optional<Path> topLevel(const Path& folder) const override { return folder; }
  std::optional<std::set<Path>> ignoredPaths(const std::vector<Path>& candidates,
                                             const Path& repository) const override {
    std::set<Path> ignored;
    for (const Path& candidate : candidates)
      if (candidate != repository && (candidate.name() == "build" || candidate.name() == "dist"))
        ignored.insert(candidate);
    return ignored;
  }
};
