#include <filesystem>
#include <gtest/gtest.h>

#include "CleanerCore/Safety/ProtectedUserData.h"
#include "testsupport/TestHome.h"

namespace {

void link(const TestHome& home, std::string_view name, std::string_view target) {
  std::filesystem::create_directories((home / name).parent().bytes());
  std::filesystem::create_symlink(target, (home / name).bytes());
}

}  // namespace

TEST(LinkedUserData, ProtectsWhatLinksInProtectedPlacesLeadTo) {
  const TestHome home;
  const Path elsewhere = home.makeFolder("Documents/settings");
  for (const char* file :
       {"Documents/chats/db", "Documents/Keys/work", "Documents/mail/1", "Documents/letter", "Downloads/film",
        "dotfiles/data/keyrings/login", "dotfiles/data/fonts/1", "Documents/settings/Element/db",
        "disk/music/song", "Musik/song"})
    home.write(file);
  link(home, ".config/Signal", "../Documents/chats");
  link(home, ".ssh", (home / "Documents/Keys").bytes());
  link(home, ".thunderbird/me.default", "../Documents/mail");
  link(home, ".local/share", "../dotfiles/data");
  // As sandboxed apps have them, and one that leads back.
  link(home, "snap/app/1/Downloads", "../../../Downloads");
  link(home, "Music", "disk/music");
  link(home, "snap/app/1/Music", "../../../Music");
  link(home, "snap/app/1/Musik", "../../../Musik");
  link(home, ".thunderbird/music", "../Music");
  link(home, ".config/again", "..");
  const auto isProtected = [&](const char* place) { return isProtectedUserDataPath(home / place); };
  EXPECT_FALSE(isProtected("Documents/chats"));

  LinkedUserData::lookUp();
  for (const char* place : {"Documents/chats", "Documents/chats/db", "Documents/Keys/work",
                            "Documents/mail/1", "dotfiles/data/keyrings"})
    EXPECT_TRUE(isProtected(place)) << place;
  for (const char* place :
       {"Documents", "Documents/letter", "Documents/chats of old", "Downloads/film", "dotfiles/data/fonts",
        "Documents/settings/Element", "disk/music/song", "Musik/song"})
    EXPECT_FALSE(isProtected(place)) << place;

  std::filesystem::remove((home / ".config/Signal").bytes());
  setenv("XDG_CONFIG_HOME", elsewhere.c_str(), 1);
  LinkedUserData::lookUp();
  unsetenv("XDG_CONFIG_HOME");
  EXPECT_FALSE(isProtected("Documents/chats"));
  EXPECT_TRUE(isProtected("Documents/settings/Element"));
}
