#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "CleanerCore/Trash/TrashContentsMeasurer.h"
#include "CleanerCore/Trash/TrashPresence.h"
#include "foundation/FileStatus.h"
#include "foundation/Trash.h"
#include "testsupport/Fork.h"
#include "testsupport/TestHome.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// A home folder with a Trash that holds what a test writes there.
class TrashContentsTest : public testing::Test {
 protected:
  TrashContentsTest() { EXPECT_TRUE(Trash::ofHome().ensure()); }

  Path write(const std::string& name, std::string_view content = "content") const {
    return home_.write(".local/share/Trash/files/" + name, content);
  }
  TrashContents measure(std::int64_t limit = TrashContentsMeasurer::defaultVisitLimit) const {
    auto contents = TrashContentsMeasurer(limit).measure().value();
    // Whoever runs this test may have a Trash on another disk.
    std::erase_if(contents.items, [&](const TrashItem& item) { return item.url.parent() != files_; });
    return contents;
  }
  static std::int64_t sizeOf(const Path& file) { return FileStatus::of(file).value().allocatedSize; }

  const TestHome home_;
  const Path files_ = Trash::ofHome().folder();
};

}  // namespace

TEST_F(TrashContentsTest, ListsItemsByNameWithAllThatTheyTake) {
  EXPECT_THAT(measure().items, IsEmpty());
  EXPECT_FALSE(measure().isTotalLowerBound());
  const std::string large(100'000, 'x');
  const Path inner = write("a/.hidden/deep/file", large);
  write("C", large);
  fs::create_symlink(inner.bytes(), (files_ / "b").bytes());
  const auto contents = measure();
  std::vector<std::string> names;
  for (const TrashItem& item : contents.items) {
    names.emplace_back(item.url.name());
    EXPECT_EQ(item.identity, FileResourceIdentity::of(item.url));
  }
  EXPECT_THAT(names, ElementsAre("C", "a", "b"));
  EXPECT_EQ(contents.items.at(1).sizeBytes, sizeOf(inner));
  EXPECT_LT(contents.items.at(2).sizeBytes, sizeOf(inner));
  EXPECT_FALSE(contents.isTotalLowerBound());
}

TEST_F(TrashContentsTest, CountsAFileWithSeveralNamesOnce) {
  const Path file = write("a/file", std::string(100'000, 'x'));
  write("b/other", "");
  for (const char* name : {"a/again", "b/again"}) fs::create_hard_link(file.bytes(), (files_ / name).bytes());
  const auto contents = measure();
  EXPECT_EQ(contents.items.at(0).sizeBytes, sizeOf(file));
  EXPECT_FALSE(contents.items[0].excludesBytesCountedElsewhere);
  EXPECT_EQ(contents.items.at(1).sizeBytes, 0);
  EXPECT_TRUE(contents.items[1].excludesBytesCountedElsewhere);
  EXPECT_FALSE(contents.isTotalLowerBound());
}

TEST_F(TrashContentsTest, LooksIntoNoFurtherFolderBeyondItsLimit) {
  const std::int64_t size = sizeOf(write("a/0"));
  for (const char* name : {"a/1", "a/2", "a/3", "a/4", "b", "c/file"}) write(name);
  const auto contents = measure(3);
  EXPECT_TRUE(contents.hitVisitLimit);
  EXPECT_EQ(contents.items.at(0).sizeBytes, 2 * size);
  EXPECT_TRUE(contents.items[0].isSizeLowerBound);
  EXPECT_EQ(contents.items.at(1).sizeBytes, size);
  EXPECT_FALSE(contents.items[1].isSizeLowerBound);
  EXPECT_EQ(contents.items.at(2).sizeBytes, 0);
  EXPECT_TRUE(contents.items[2].isSizeLowerBound);
}

TEST_F(TrashContentsTest, GivesNothingWhenCancelledOrWithoutATrash) {
  for (const char* name : {"a/0", "a/1", "a/2"}) write(name);
  int questions = 0;
  EXPECT_FALSE(TrashContentsMeasurer(100, [&] { return ++questions > 2; }).measure());
  fs::remove_all(files_.bytes());
  EXPECT_FALSE(TrashContentsMeasurer().measure());
  EXPECT_FALSE(fs::exists(files_.bytes()));
}

TEST_F(TrashContentsTest, TellsWhatIsGoneFromWhatNobodyKnows) {
  using enum TrashItemPresence;
  const Path item = write("item"), replaced = write("replaced"), other = home_.write("other");
  const auto identity = FileResourceIdentity::of(replaced).value();
  fs::rename(replaced.bytes(), (files_ / "renamed").bytes());
  write("replaced");
  const auto presence = [&](const Path& path, const FileResourceIdentity& of) {
    return TrashPresence().of(path, of);
  };
  const auto ofItem = FileResourceIdentity::of(item).value();
  EXPECT_EQ(presence(item, ofItem), present);
  EXPECT_EQ(presence(replaced, identity), gone);
  EXPECT_EQ(presence(files_ / "missing", identity), gone);
  EXPECT_EQ(presence(item, {}), unknown);
  auto ofOtherVolume = identity;
  ++*ofOtherVolume.systemNumber;
  EXPECT_EQ(presence(files_ / "missing", ofOtherVolume), unknown);

  auto ofEarlierFile = ofItem;
  ofEarlierFile.creationDate = *ofItem.creationDate + -1;
  EXPECT_EQ(presence(item, ofEarlierFile), gone) << "its number was used again";
  for (const Path& place : {files_, other, item / "inside"})
    EXPECT_EQ(presence(place, ofItem), unknown) << place.display();
}

TEST_F(TrashContentsTest, TakesNothingForGoneThatItMayNotSee) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can become someone else.";
  const Path item = write("folder/file").parent();
  const auto identity = FileResourceIdentity::of(item).value();
  ASSERT_EQ(chmod(files_.c_str(), 0), 0);
  for (const Path& folder :
       {home_.path(), home_ / ".local", home_ / ".local/share", home_ / ".local/share/Trash"})
    ASSERT_EQ(chmod(folder.c_str(), 0755), 0);
  Fork user([&] {
    ASSERT_EQ(setresuid(65534, 65534, 65534), 0);
    EXPECT_FALSE(TrashContentsMeasurer().measure());
    EXPECT_EQ(TrashPresence().of(item, identity), TrashItemPresence::unknown);
  });
  EXPECT_TRUE(user.succeeded());
}
