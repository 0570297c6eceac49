#include <filesystem>
#include <gtest/gtest.h>

#include "foundation/Bookmark.h"
#include "testsupport/TestFolder.h"

TEST(Bookmark, KnowsItsPlaceAndWhetherSomethingElseLiesThere) {
  const TestFolder folder;
  const Path place = folder.makeFolder("line\nbreak \xFF 12");
  const auto remembered = Bookmark::remember(place);
  ASSERT_TRUE(remembered);
  EXPECT_EQ(Bookmark::resolve(*remembered)->place, place);
  EXPECT_FALSE(Bookmark::resolve(*remembered)->isStale);

  std::filesystem::rename(place.bytes(), (folder / "moved").bytes());
  EXPECT_EQ(Bookmark::resolve(*remembered).error().code, ENOENT);
  std::filesystem::create_directory(place.bytes());
  EXPECT_TRUE(Bookmark::resolve(*remembered)->isStale);

  EXPECT_FALSE(Bookmark::remember(folder / "missing"));
  for (const char* damaged : {"", "1 ", "bplist00/x", "2 0 0 /tmp"})
    EXPECT_FALSE(Bookmark::resolve(Data{damaged})) << damaged;
}

TEST(ScopedAccess, IsHeldExactlyAsLongAsItsOwner) {
  auto first = ScopedAccess::start(Path("/a"));
  {
    const auto second = ScopedAccess::start(Path("/b"));
    const ScopedAccess newOwner = *std::move(first);
    EXPECT_EQ(newOwner.place(), Path("/a"));
    EXPECT_EQ(ScopedAccess::held(), 2);
  }
  EXPECT_EQ(ScopedAccess::held(), 0);
}
