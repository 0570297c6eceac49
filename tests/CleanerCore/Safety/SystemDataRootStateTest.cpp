#include <gtest/gtest.h>
#include <unistd.h>

#include "CleanerCore/Safety/SystemDataRootState.h"
#include "testsupport/TestFolder.h"

using SystemDataPaths::rootState;

TEST(SystemDataRootState, TrustsNoLinkBelowTheBase) {
  const TestFolder folder;
  const Path root = folder.makeFolder("home/Library/Backup");
  const Path home = folder / "home";
  const Path linkedHome = folder / "linked";
  ASSERT_EQ(symlink(home.c_str(), linkedHome.c_str()), 0);

  EXPECT_EQ(rootState(root, {home}), std::nullopt);
  EXPECT_EQ(rootState(linkedHome / "Library", {linkedHome}), std::nullopt);
  EXPECT_EQ(rootState(linkedHome / "Library", {folder.path()}), SystemDataRootState::symlinked);
  EXPECT_EQ(rootState(linkedHome / "Library", {}), SystemDataRootState::symlinked);
  EXPECT_EQ(rootState(home / "Missing/More", {home}), SystemDataRootState::missing);
  EXPECT_EQ(rootState(folder.write("home/file") / "below", {home}), SystemDataRootState::missing);
  EXPECT_EQ(rootState(home / std::string(300, 'x'), {home}), SystemDataRootState::unreadable);
  // The innermost base counts, wherever it stands in the list.
  EXPECT_EQ(rootState(linkedHome / "Library", {linkedHome, folder.path()}), std::nullopt);
  EXPECT_EQ(rootState(linkedHome / "Library", {folder.path(), linkedHome}), std::nullopt);
}
