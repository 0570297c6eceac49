#include <gtest/gtest.h>
#include <unistd.h>

#include "CleanerCore/Safety/CleanupScope.h"
#include "CleanerCore/Safety/SafePathPolicy.h"
#include "testsupport/ErrorOf.h"
#include "testsupport/TestHome.h"

namespace {

bool isAcceptable(const Path& folder, const Path& home) {
  return SafePathPolicy::validateCustomRoot(folder, home).has_value();
}

}  // namespace

TEST(SafePathPolicy, AcceptsFoldersInsideTheHomeWhereverThatIs) {
  const TestFolder folder;
  const Path home = folder.makeFolder("home"), caches = folder.makeFolder("home/Library/Caches");
  EXPECT_TRUE(isAcceptable(caches, home));
  EXPECT_TRUE(isAcceptable(Path(caches.bytes() + "/./"), home));
  EXPECT_TRUE(isAcceptable(Path("/opt"), home));

  const Path linked = folder / "linked";
  ASSERT_EQ(symlink(home.c_str(), linked.c_str()), 0);
  EXPECT_TRUE(isAcceptable(caches, linked)) << "the home is the place that HOME leads to";
  EXPECT_FALSE(isAcceptable(linked / "Library/Caches", home)) << "a link on the way can be turned elsewhere";
}

TEST(SafePathPolicy, RefusesWhatIsNotTheUsersOwn) {
  const TestFolder folder;
  const Path home = folder.makeFolder("home");
  ASSERT_EQ(symlink(folder.makeFolder("home/real").c_str(), (home / "link").c_str()), 0);
  for (const Path& each : {home, folder.path(), folder.makeFolder("home/Library/Mail"),
                           folder.write("home/file"), home / "missing", home / "link"})
    EXPECT_FALSE(isAcceptable(each, home)) << each.bytes();
  for (const char* each :
       {"/", "/home", "/usr", "/usr/share", "/usr/../etc", "/lib", "/var/log", "/tmp", "/proc"})
    EXPECT_FALSE(isAcceptable(Path(each), home)) << each;
  // A home at the top owns none of the system's places, one in a critical place nothing beside itself.
  EXPECT_FALSE(isAcceptable(Path("/usr/share"), Path("/")));
  EXPECT_FALSE(isAcceptable(Path("/var/log"), Path("/var/lib")));

  EXPECT_EQ(errorOf(SafePathPolicy::validateCustomRoot(home / "link", home)),
            (CleaningError{CleaningError::pathNotAllowed, home / "real"}));
}

TEST(SafePathPolicy, TakesHoldOnlyOfWhatLiesInARoot) {
  using enum CleaningError::Kind;
  const TestFolder folder;
  const Path home = folder.makeFolder("home"), root = folder.makeFolder("home/root");
  const Path file = folder.write("home/root/inner/file");
  folder.write("home/elsewhere/file");
  for (const auto& [name, target] :
       {std::pair("root/link", "inner"), {"root/out", "../elsewhere"}, {"way", "root"}})
    ASSERT_EQ(symlink(target, (home / name).c_str()), 0);
  const SafePathPolicy policy({home, folder / "missing", root}, home);
  EXPECT_EQ(policy.validate(file)->path(), file);
  const std::tuple<Path, CleaningError::Kind, Path> cases[] = {
      {home, criticalPath, home},
      {folder.path(), criticalPath, folder.path()},
      {root, pathNotAllowed, root},
      {home / "elsewhere/file", pathNotAllowed, home / "elsewhere/file"},
      {home / "way/inner/file", pathNotAllowed, file},
      {root / "out/file", pathNotAllowed, home / "elsewhere/file"},
      {root / "link", symbolicLink, root / "link"},
      {root / "link/file", symbolicLink, root / "link"},
      {root / "missing/file", unreadableAttributes, root / "missing"},
      {root / "Library/Keychains/x", protectedUserData, root / "Library/Keychains/x"},
      {Path("/etc/passwd"), criticalPath, Path("/etc/passwd")},
      {Path("/home/another/file"), criticalPath, Path("/home/another/file")}};
  for (const auto& [path, kind, named] : cases)
    EXPECT_EQ(errorOf(policy.validate(path)), (CleaningError{kind, named})) << path.bytes();

  EXPECT_EQ(policy.validateRestoreDestination(root / "inner/new")->path(), root / "inner/new");
  EXPECT_EQ(errorOf(policy.validateRestoreDestination(root / "a/b/new")),
            (CleaningError{unreadableAttributes, root / "a/b"}));
  EXPECT_EQ(errorOf(policy.validateRestoreDestination(root / "link/new")),
            (CleaningError{symbolicLink, root / "link"}));
  EXPECT_EQ(errorOf(policy.validateRestoreDestination(home)), (CleaningError{criticalPath, home}));
}

TEST(SafePathPolicy, TakesNothingOfTheHomeFolderItselfButItsLogs) {
  const TestHome home;
  const auto location = [&](std::set<std::string> names, std::set<std::string> extensions) {
    return ScanLocation::make({.rootURL = home.path(),
                               .includedChildPathExtensions = std::move(extensions),
                               .includedChildNames = std::move(names)});
  };
  const Path log = home.write(".xsession-errors.old"), notes = home.write("notes.old");
  const ScanLocation logs = location({".xsession-errors.old"}, {"old"});
  const ScanLocation others[] = {location({}, {}),
                                 location({}, {"old"}),
                                 location({"notes.old"}, {"old"}),
                                 location({".xsession-errors.old", "notes.old"}, {"old"}),
                                 location({".xsession-errors*"}, {"old"}),
                                 location({".xsession-errors.old"}, {})};
  const auto isScanned = [&](const ScanLocation& each) {
    return SafePathPolicy::isAcceptableRoot(each, home.path(), SafePathPolicy::criticalPathKeys());
  };
  const auto allows = [](const ScanLocation& each, const Path& item) {
    return SafePathPolicy(std::vector{each}).validate(item).has_value();
  };
  EXPECT_TRUE(isScanned(logs));
  EXPECT_TRUE(allows(logs, log));
  EXPECT_TRUE(SafePathPolicy(std::vector{logs}).validateRestoreDestination(log));
  for (const Path& item : {notes, home.path(), home.write("folder/.xsession-errors.old")}) {
    EXPECT_FALSE(allows(logs, item)) << item.bytes();
    EXPECT_FALSE(SafePathPolicy(std::vector{logs}).validateRestoreDestination(item)) << item.bytes();
    EXPECT_FALSE(CleanupScope({logs}).policy().isEligible(item)) << item.bytes();
  }
  for (const ScanLocation& other : others) {
    EXPECT_FALSE(isScanned(other));
    EXPECT_FALSE(CleanupScope({other}).policy().isEligible(log));
    EXPECT_FALSE(allows(other, log));
  }
}
