#pragma once

#include <map>

#include "testsupport/TestHome.h"

/// A home folder after years of use, for tests that take a whole way through the program: much in it may go,
/// and beside that lies what nobody may lose, sometimes where one wouldn't look for it.
///
/// All of it was last changed 40 days ago, but for the folder "busy" among the caches.
class CrowdedHome : public TestHome {
 public:
  CrowdedHome();

  /// Fails the running test when anything is gone or changed that is no cache and no log.
  void expectNothingPreciousLost() const;

 private:
  std::map<std::string, std::string> precious_;  ///< What each such file holds.
};
