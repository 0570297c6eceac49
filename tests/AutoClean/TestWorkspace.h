#pragma once

#include <string>

#include "AutoClean/AutoCleanTarget.h"
#include "testsupport/TestHome.h"
#include "testsupport/TestRepository.h"

/// A home folder with repositories in which nobody has worked for a month.
class TestWorkspace : public TestHome {
 public:
  static constexpr Date now = {800'000'000};
  static constexpr Date monthAgo = now - 30 * 24 * 60 * 60;
  static constexpr Date staleBefore = now - 14 * 24 * 60 * 60;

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
