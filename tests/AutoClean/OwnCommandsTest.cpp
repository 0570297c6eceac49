#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/stat.h>

#include "AutoClean/OwnCommands.h"
#include "testsupport/TestHome.h"

namespace fs = std::filesystem;

TEST(OwnCommands, NameProjectsInManyWays) {
  const TestHome home;
  // People know their home by the name of a link.
  const std::string path = home.path().bytes(), link = path + "-link";
  fs::create_directory_symlink(path, link);
  setenv("HOME", link.c_str(), 1);
  const std::pair<std::string, const char*> cases[] = {
      {"cd ~/web && dist/server", "web"},
      {"\"$HOME\"/web/dist/server", "web"},
      {"ExecStart=%h/web/dist/server", "web"},
      {"/home/$USER/web", "web"},
      {"file://" + path + "/web;", "web"},
      {"Exec=" + link + "/web/dist/server", "web"},
      {"\177ELF" + std::string(1, '\0') + path + "/web/dist" + std::string(2 << 20, '\0'), "web"},
      {"MimeType=image/webp;image/web;", nullptr},
      {"~/web2 ~/web-old ~/web.tar", nullptr},
      {"#!/usr/web $HOME/other/web", nullptr},
      {"~/Bob\\'s\\ web/dist/server", "Bob's web"},
      {"\"$HOME/Bob's web/dist/server\"", "Bob's web"},
      {"~/\"Bob's web\"/dist/server", "Bob's web"},
  };
  home.makeFolder(".local");
  home.makeFolder("settings/bin");
  fs::create_directory_symlink("../settings/bin", (home / ".local/bin").bytes());
  fs::create_symlink("../start", (home / "settings/bin/start").bytes());
  for (const auto& [text, project] : cases) {
    home.write("settings/start", text);
    EXPECT_EQ(namedByOwnCommands({home / "web", home / "Bob's web"}, SystemFolders(home.path())),
              project ? std::set<Path>{home / project} : std::set<Path>())
        << text.substr(0, 99);
  }
}

TEST(OwnCommands, KeepNobodyWaiting) {
  const TestHome home;
  home.makeFolder("bin");
  ASSERT_EQ(mkfifo((home / "bin/pipe").c_str(), 0600), 0);
  for (const char* target : {"itself", "/dev/zero", "/nowhere"})
    fs::create_symlink(target, (home / "bin" / Path(target).name()).bytes());
  home.write("web/dist/server");
  fs::create_symlink("../web/dist/server", (home / "bin/server").bytes());
  EXPECT_EQ(namedByOwnCommands({home / "web"}, SystemFolders(home.path())), std::set<Path>{home / "web"});
}

TEST(OwnCommands, AreAlsoThoseForEverybody) {
  const TestHome home;
  const Path system = home.makeFolder("system");
  home.write("web/target/release/backup");
  home.makeFolder("system/usr/local/bin");
  fs::create_symlink((home / "web/target/release/backup").bytes(), (system / "usr/local/bin/backup").bytes());
  home.write("system/etc/systemd/system/sync.service",
             "ExecStart=" + home.path().bytes() + "/sync/dist/sync");
  home.write(".config/systemd/user/mail.service.d/override.conf", "[Service]\nExecStart=%h/mail/dist/mail");
  const std::set<Path> projects = {home / "web", home / "sync", home / "mail"};
  EXPECT_EQ(namedByOwnCommands(projects, SystemFolders(system)), projects);
}
