#include <filesystem>
#include <gtest/gtest.h>

#include "foundation/Files.h"
#include "foundation/HomeMoves.h"
#include "foundation/HostFolders.h"
#include "testsupport/TestHome.h"

TEST(HomeMoves, FindPlacesInAHomeThatGotAnotherName) {
  const TestHome home;
  const Path before = home.path(), neighbour = TestFolder().path();
  const TestFolder data;
  const RenamedHome renamed(home);
  const std::pair<Path, Path> cases[] = {
      {before, HostFolders().home()},
      {before / "a/b", renamed / "a/b"},
      {renamed / "a", renamed / "a"},
      {data / "a", data / "a"},
      {Path("/"), Path("/")},
      {Path("/missing/a"), Path("/missing/a")},
      {neighbour / "a", neighbour / "a"},  // Of somebody whose home is gone.
  };
  for (const auto& [stored, now] : cases) EXPECT_EQ(placeNow(stored), now) << stored.display();
}

TEST(HomeMoves, KeepANoteThatCannotBeReadNow) {
  const TestHome home;
  noteHome();
  std::filesystem::resize_file((*HostFolders().ownData() / "homes").bytes(), files::largestOwnFile + 1);
  const RenamedHome renamed(home);
  noteHome();
  EXPECT_GT(std::filesystem::file_size((*HostFolders().ownData() / "homes").bytes()), files::largestOwnFile);
}

TEST(HomeMoves, KnowNotedHomesThoughTheyAreStillThere) {
  const TestHome home;
  noteHome();
  noteHome();
  const TestHome copy;
  std::filesystem::copy(home.path().bytes(), copy.path().bytes(), std::filesystem::copy_options::recursive);
  const auto stored = [](const Path& place) {
    return Json(JsonObject{{"id", "userCaches:" + place.bytes()},
                           {"note", "It was " + place.bytes()},
                           {"places", Json::Array{place.bytes(), place.fileUrl()}}});
  };
  const Path before = home / "100% \xFF", now = copy / "100% \xFF";
  Json expected = stored(now);
  (*expected.object())["note"] = "It was " + before.bytes();
  EXPECT_EQ(parseStored(stored(before).write().value()), expected);

  const Path disk = Path("/media") / home.path().name() / "Disk";
  EXPECT_EQ(placeNow(disk), Path("/media") / copy.path().name() / "Disk");
}
