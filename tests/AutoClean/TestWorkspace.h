#pragma once

#include <cmath>
#include <string>

#include "AgentSpaceNotice/Probes/GitQuerying.h"
#include "testsupport/TestHome.h"
#include "testsupport/TestRepository.h"

/// A home folder with repositories in which nobody has worked for a month.
class TestWorkspace : public TestHome {
 public:
  /// What a test writes is dated by the real clock, so its own starts there, too.
  static inline const Date now = {std::floor(Date::now().seconds)};
  static inline const Date monthAgo = now - 30 * 24 * 60 * 60;
  static inline const Date staleBefore = now - 14 * 24 * 60 * 60;

  /// A repository that ignores what `patterns` say.
  Path makeRepository(const std::string& name, const std::string& patterns = "build\ndist\n") const {
    const Path repository = makeFolder(name);
    git(repository, {"init", "-q"});
    write(name + "/.gitignore", patterns);
    return repository;
  }

  /// A file of `size` bytes in a folder that was last touched a month ago. Returns that folder.
  Path makeOutput(const std::string& folder, size_t size = 10'000, const std::string& file = "main.o") const {
    write(folder + "/" + file, std::string(size, 'x'));
    setModified(*this / folder, monthAgo);
    return *this / folder;
  }
};

/// Takes every folder for a repository that ignores all in it, without starting a program. The real git tells
/// nobody but a repository's owner.
struct FriendlyGit : GitQuerying {
  std::optional<Path> topLevel(const Path& folder) const override { return folder; }
  std::optional<std::set<Path>> ignoredPaths(const std::vector<Path>& candidates,
                                             const Path& repository) const override {
    std::set<Path> ignored(candidates.begin(), candidates.end());
    ignored.erase(repository);
    return ignored;
  }
};
