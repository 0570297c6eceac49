#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>

#include "foundation/HostFolders.h"
#include "testsupport/TestHome.h"

TEST(HostFolders, GivesTheHomeWithLinksResolvedAndMakesNothing) {
  const TestFolder folder;
  const Path home = folder.makeFolder("real");
  std::filesystem::create_directory_symlink("real", (folder / "link").bytes());
  const std::string before = std::getenv("HOME");
  setenv("HOME", (folder / "link").c_str(), 1);
  const HostFolders folders;
  setenv("HOME", before.c_str(), 1);
  EXPECT_EQ(folders.home(), home);
  EXPECT_EQ(folders.ownData(), home / ".local/share/Tidewell");
  EXPECT_TRUE(std::filesystem::is_empty(home.bytes()));
  EXPECT_EQ(HostFolders(folder / "missing").ownData(), std::nullopt);
}

TEST(HostFolders, KeepPebblosOwnFilesWhereTheyAre) {
  const TestHome home;
  setenv("XDG_DATA_HOME", (home / "data").c_str(), 1);
  setenv("XDG_CONFIG_HOME", (home / "settings").c_str(), 1);
  const HostFolders folders;
  unsetenv("XDG_DATA_HOME");
  unsetenv("XDG_CONFIG_HOME");
  home.makeFolder("Library/Application Support/AnotherProgram");
  home.write("Library/Preferences/another.json");
  EXPECT_EQ(folders.ownData(), home / ".local/share/Tidewell");
  EXPECT_EQ(folders.ownSettings(), home / ".config/com.veltmark.Tidewell.json");

  const Path data = home.makeFolder("Library/Application Support/Tidewell"),
             settings = home.write("Library/Preferences/com.veltmark.Tidewell.json");
  EXPECT_EQ(folders.ownData(), data);
  EXPECT_EQ(folders.ownSettings(), settings);
}

TEST(HostFolders, TakesTheNamesThatTheDesktopUses) {
  const TestFolder home;
  const HostFolders folders(home.path());
  EXPECT_EQ(folders[UserFolder::downloads], home / "Downloads");
  home.write(".config/user-dirs.dirs",
             "# XDG_MUSIC_DIR=\"$HOME/comment\"\n"
             "XDG_DESKTOP_DIR=\"$HOME/Schreib\\\"tisch\"\n"
             "XDG_DOWNLOAD_DIR=\"/data/Downloads/\"\n"
             "XDG_DOCUMENTS_DIR=\"$HOME/\"\n"
             "XDG_PICTURES_DIR=\"/\"\n"
             "  XDG_VIDEOS_DIR=\"$HOME/Filme/\"");
  EXPECT_EQ(folders[UserFolder::desktop], home / "Schreib\"tisch");
  EXPECT_EQ(folders[UserFolder::downloads], Path("/data/Downloads"));
  EXPECT_EQ(folders[UserFolder::movies], home / "Filme");
  EXPECT_EQ(folders[UserFolder::music], home / "Music");
  // A folder that is, or holds, the home folder would put everything in it under another name.
  EXPECT_EQ(folders[UserFolder::documents], home / "Documents");
  EXPECT_EQ(folders[UserFolder::pictures], home / "Pictures");
}

TEST(HostFolders, FollowsTheUsersFoldersToALargerDisk) {
  const TestFolder home, disk;
  std::filesystem::create_directory_symlink(disk.path().bytes(), (home / "Downloads").bytes());
  std::filesystem::create_directory_symlink(home.path().bytes(), (home / "Documents").bytes());
  const HostFolders folders(home.path());
  EXPECT_EQ(folders[UserFolder::downloads], disk.path());
  EXPECT_EQ(folders[UserFolder::documents], home / "Documents") << "the home folder is none of them";
}

TEST(HostFolders, AbbreviatesTheHomeFolderOnlyAsAWholeName) {
  const HostFolders folders(Path("/missing/ann"));
  EXPECT_EQ(folders.abbreviated(Path("/missing/ann")), "~");
  EXPECT_EQ(folders.abbreviated(Path("/missing/ann/a\xFF")), "~/a\uFFFD");
  EXPECT_EQ(folders.abbreviated(Path("/missing/anna/x")), "/missing/anna/x");
}

TEST(HostFolders, FindWhatMovedWithTheDesktopsFolders) {
  const TestHome home;
  setenv("XDG_CACHE_HOME", (home / "elsewhere").c_str(), 1);
  const HostFolders folders, ofAnother(Path("/missing/ann"));
  unsetenv("XDG_CACHE_HOME");
  EXPECT_EQ(folders.actualPlace(".cache"), home / "elsewhere");
  EXPECT_EQ(folders.actualPlace(".cache/pip"), home / "elsewhere/pip");
  EXPECT_EQ(folders.usualPlace(home / "elsewhere/pip"), home / ".cache/pip");
  EXPECT_EQ(folders.actualPlace(".npm/_logs"), home / ".npm/_logs");
  EXPECT_EQ(ofAnother.actualPlace(".cache/pip"), Path("/missing/ann/.cache/pip"));

  const TestFolder disk;
  std::filesystem::create_directory_symlink(disk.path().bytes(), (home / ".cache").bytes());
  EXPECT_EQ(HostFolders(home.path()).actualPlace(".cache/pip"), disk / "pip");
  EXPECT_EQ(HostFolders(home.path()).usualPlace(disk / "pip"), home / ".cache/pip");
}
