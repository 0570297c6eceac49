#pragma once

#include "foundation/Date.h"
#include "testsupport/TestFolder.h"

/// A folder that is the user's home while this object lives.
class TestHome : public TestFolder {
 public:
  TestHome();
  ~TestHome();

 private:
  std::string before_;
};

/// Dates everything in `folder`, and the folder itself, as last changed then. Links are dated, not followed.
void setModified(const Path& folder, Date date);
