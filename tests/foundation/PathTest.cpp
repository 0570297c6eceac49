/*
 * Checks the text operations of Path: tidying, splitting into name, extension and parent,
 * containment, and the way to a file URL and back. Where a test loops over literal cases, the
 * input is streamed into the failure, so that the broken row can be told from the others.
 */
#include <gtest/gtest.h>

#include "foundation/Path.h"

// At the root ".." is dropped, so "/a/../../b" gives "/b", while a relative path keeps what it
// can't resolve: "../a/../.." gives "../..".
TEST(Path, StandardizesTheTextOnly) {
  const struct {
    const char *given, *expected;
  } cases[] = {
      {"/a/./b//c/", "/a/b/c"}, {"/a/../../b", "/b"},       {"/..", "/"}, {"//", "/"}, {"a/..", ""},
      {"../a/../..", "../.."},  {"/a/..b/.c", "/a/..b/.c"},
  };
  for (const auto& [given, expected] : cases) EXPECT_EQ(Path(given).standardized(), Path(expected)) << given;
}

TEST(Path, TellsNameExtensionAndParent) {
  const struct {
    const char *path, *name, *extension, *parent;
  } cases[] = {
      {"/a/b.tar.gz", "b.tar.gz", "gz", "/a"},
      {"/a/.profile", ".profile", "", "/a"},
      {"/a/b/", "b", "", "/a"},
      {"/a", "a", "", "/"},
      {"/", "/", "", "/"},
      {"a", "a", "", ""},
      {"", "", "", ""},
  };
  for (const auto& [path, name, extension, parent] : cases) {
    EXPECT_EQ(Path(path).name(), name) << path;
    EXPECT_EQ(Path(path).extension(), extension) << path;
    EXPECT_EQ(Path(path).parent(), Path(parent)) << path;
  }
}

TEST(Path, HoldsOnlyWholeComponents) {
  EXPECT_TRUE(Path("/a/b").holds(Path("/a/b/c")));
  EXPECT_TRUE(Path("/a/b").holds(Path("/a/b")));
  // A comparison of plain text would accept this, since "/a/bc" begins with "/a/b".
  EXPECT_FALSE(Path("/a/b").holds(Path("/a/bc")));
  EXPECT_FALSE(Path("/a/b").strictlyHolds(Path("/a/b")));
  EXPECT_TRUE(Path("/").strictlyHolds(Path("/a")));
  EXPECT_FALSE(Path("/").strictlyHolds(Path("/")));
  EXPECT_EQ(Path("/a").relativeName(Path("/a/b/c")), "b/c");
}

TEST(Path, SurvivesItsUrlWhateverItsBytes) {
  for (const char* bytes : {"/a b/100%/ü?#;[x]", "/line\nbreak", "/latin1-\xE9\xFF", "/"}) {
    const std::string url = Path(bytes).fileUrl();
    EXPECT_EQ(Path::fromFileUrl(url), Path(bytes)) << url;
  }
  EXPECT_EQ(Path("/a b/é").fileUrl(), "file:///a%20b/%C3%A9");
  EXPECT_EQ(Path::fromFileUrl("file://localhost/a/"), Path("/a"));
  // Another scheme, a foreign host, a cut or non-hexadecimal escape and an encoded zero byte give
  // no path at all.
  for (const char* url : {"http://x/a", "file://host/a", "file:///a%0", "file:///a%00b", "file:///%zz", "/a"})
    EXPECT_EQ(Path::fromFileUrl(url), std::nullopt) << url;
}
