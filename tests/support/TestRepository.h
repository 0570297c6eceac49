#pragma once

#include <string>
#include <vector>

#include "testsupport/TestFolder.h"

/// Runs the real git in `folder`; fails the running test when git fails.
void git(const Path& folder, std::vector<std::string> arguments);

/// A repository of its own for one test.
struct TestRepository : TestFolder {
  TestRepository() { git(path(), {"init", "-q"}); }

  /// Adds a pattern to what git ignores here.
  void ignore(const std::string& pattern) const { write(".gitignore", patterns_ += pattern + '\n'); }
  void track(const std::string& name) const { git(path(), {"add", "-f", "--", name}); }

 private:
  mutable std::string patterns_;
};
