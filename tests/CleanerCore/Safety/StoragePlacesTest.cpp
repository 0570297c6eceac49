#include <gtest/gtest.h>

#include "CleanerCore/Safety/StoragePlaces.h"
#include "testsupport/TestHome.h"

TEST(StoragePlaces, TellWhoseAnItemIs) {
  const std::pair<const char*, const char*> programs[] = {
      {"Library/Caches/pip/wheels", "pip"},
      {"LIBRARY/Caches/PyPoetry/x", "Poetry"},
      {".cache/pip", "pip"},
      {".cache/google-chrome-beta", "Chrome"},
      {".cache/JetBrains/IdeaIC2024.1", "JetBrains"},
      {".cache/JetBrains/IdeaIC2024.1/index", "IdeaIC2024.1"},
      {".cache/deno/deps", "Deno"},
      {".npm/_cacache", "npm"},
      {".local/share/xorg/Xorg.0.log.old", "Xorg"},
      {"Library/Developer/Xcode/DerivedData/App-x", "DerivedData"},
      {".cache/unheard-of", "~/.cache"},
      {"Library/Caches/pip/wheels/abc", ""},
      {"Library/Caches/unheard-of", ""},
      {".cache/pip/wheels", ""},
      {"projects/pip", ""},
  };
  for (const auto& [item, program] : programs)
    EXPECT_EQ(StoragePlaces::programOf(Path("/home/ann") / item).value_or(""), program) << item;

  // What nobody has listed is called after its folder.
  const TestHome home;
  EXPECT_EQ(StoragePlaces::programOf(home / ".cache/torch/kernels"), "torch");
  EXPECT_EQ(StoragePlaces::programOf(home / ".config/discord/GPUCache"), "discord");
  EXPECT_EQ(StoragePlaces::programOf(home / ".config/discord/Preferences"), std::nullopt);
}

TEST(StoragePlaces, KnowTheCommandsOfMeasuredFolders) {
  const TestHome home;
  const auto command = [](std::string_view folder) {
    const auto place = StoragePlaces::clearedByCommand(folder);
    return place ? place->command : "";
  };
  EXPECT_EQ(command("~/Library/Caches/Homebrew"), "brew cleanup");
  EXPECT_EQ(command("~/.cache/go-build"), "go clean -cache");
  EXPECT_EQ(command("~/.npm/_cacache"), "npm cache clean --force");
  for (const auto* none : {"~/.gradle/caches", "~/.cache/yarn", "~/.cache", "/.npm/_cacache", ""})
    EXPECT_EQ(command(none), "");
}

TEST(StoragePlaces, KnowWhereSandboxedAppsKeepTheirThings) {
  const TestHome home;
  for (const char* inside :
       {"Library/Containers/x", "library/group containers/x", ".var/app", "snap/firefox"})
    EXPECT_TRUE(StoragePlaces::isInAppContainers(home / inside)) << inside;
  for (const char* outside : {"Library/Caches/x", ".var", "projects/snap/x", "snapshots"})
    EXPECT_FALSE(StoragePlaces::isInAppContainers(home / outside)) << outside;
}
