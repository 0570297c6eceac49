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

/// That home with another name while this object lives, as after a change of the login name. The program had
/// noted it at its start.
class RenamedHome {
 public:
  explicit RenamedHome(const TestHome& home);
  ~RenamedHome();

  Path operator/(std::string_view name) const { return path_ / name; }

 private:
  Path before_, path_;
};

/// Dates everything in `folder`, and the folder itself, as last changed then. Links are dated, not followed.
void setModified(const Path& folder, Date date);
