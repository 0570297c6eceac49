/*
 * Checks how the Trash is listed and measured, and what is said of a single item that was moved
 * there. The measuring tests write straight into the Trash of a temporary home folder. The others
 * move things in through Trash, keep the identity the thing had, change something on the disk and
 * ask TrashLook for the item's state. A thread through them is that what can't be seen is never
 * reported as empty or gone.
 */
#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "CleanerCore/Trash/TrashContentsMeasurer.h"
#include "CleanerCore/Trash/TrashLook.h"
#include "CleanerCore/Trash/TrashedItemPurger.h"
#include "CleanerCore/Trash/UnfinishedTrashWork.h"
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
  // The members are made before this body runs, so the home folder is already the temporary one
  // when its Trash is set up.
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
  // Has to stay below home_: members are made in the order of their declaration, and this one asks
  // for the Trash of the home folder that home_ provides.
  const Path files_ = Trash::ofHome().folder();
};

}  // namespace

TEST_F(TrashContentsTest, ListsItemsByNameWithAllThatTheyTake) {
  EXPECT_THAT(measure().items, IsEmpty());
  EXPECT_FALSE(measure().isTotalLowerBound());
  const std::string large(100'000, 'x');
  const Path inner = write("a/.hidden/deep/file", large);
  // The names come back in the order C, a, b, so capital letters sort before small ones.
  write("C", large);
  fs::create_symlink(inner.bytes(), (files_ / "b").bytes());
  const auto contents = measure();
  std::vector<std::string> names;
  for (const TrashItem& item : contents.items) {
    names.emplace_back(item.url.name());
    EXPECT_EQ(item.identity, FileResourceIdentity::of(item.url));
  }
  EXPECT_THAT(names, ElementsAre("C", "a", "b"));
  // The folder's size equals that of the one file deep inside it. Hidden folders are thus entered,
  // and the folders' own blocks aren't added.
  EXPECT_EQ(contents.items.at(1).sizeBytes, sizeOf(inner));
  // The link leads to the large file but has to be counted as a link, or emptying the Trash would
  // promise the same space twice.
  EXPECT_LT(contents.items.at(2).sizeBytes, sizeOf(inner));
  EXPECT_FALSE(contents.isTotalLowerBound());
}

TEST_F(TrashContentsTest, CountsAFileWithSeveralNamesOnce) {
  const Path file = write("a/file", std::string(100'000, 'x'));
  write("b/other", "");
  for (const char* name : {"a/again", "b/again"}) fs::create_hard_link(file.bytes(), (files_ / name).bytes());
  // Item "a" is measured first and gets the bytes for all three names. For "b" there remain 0
  // bytes and a mark that says why. The total is still complete, so it's no lower bound.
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
  // With a limit of 3, two of the five files in "a" are counted. "b" is a plain file whose size
  // needs no look into a folder, so it's exact even beyond the limit. "c" is a folder that isn't
  // entered any more and has a lower bound of 0.
  const auto contents = measure(3);
  EXPECT_TRUE(contents.hitVisitLimit);
  EXPECT_EQ(contents.items.at(0).sizeBytes, 2 * size);
  EXPECT_TRUE(contents.items[0].isSizeLowerBound);
  EXPECT_EQ(contents.items.at(1).sizeBytes, size);
  EXPECT_FALSE(contents.items[1].isSizeLowerBound);
  EXPECT_EQ(contents.items.at(2).sizeBytes, 0);
  EXPECT_TRUE(contents.items[2].isSizeLowerBound);
}

TEST_F(TrashContentsTest, GivesNothingWhenCancelledAndTakesAMissingTrashForAnEmptyOne) {
  for (const char* name : {"a/0", "a/1", "a/2"}) write(name);
  int questions = 0;
  // The third question is answered with yes, in the middle of measuring. The result is then
  // nothing at all and not a partial list.
  EXPECT_FALSE(TrashContentsMeasurer(100, [&] { return ++questions > 2; }).measure());
  fs::remove_all(files_.bytes());
  const auto missing = TrashContentsMeasurer().measure();
  ASSERT_TRUE(missing);
  EXPECT_TRUE(missing->items.empty());
  // Measuring must not create the Trash that it didn't find.
  EXPECT_FALSE(fs::exists(files_.bytes()));
}

TEST_F(TrashContentsTest, SaysWhatBecameOfEachThingThatWasMoved) {
  using enum TrashedState;
  // Makes a folder, moves it into the Trash and notes the identity it has there, so that any later
  // difference comes from the test. The same name can be used twice, since the place is free again
  // after each move.
  const auto moved = [&](const std::string& name) {
    const Path place = home_.write("cache/" + name + "/file").parent();
    const Path trashed = Trash::ofHome().moveIn(place).value();
    return TrashItem{
        .url = trashed, .identity = FileResourceIdentity::of(trashed).value(), .originalURL = place};
  };
  const auto state = [](const TrashItem& item) { return TrashLook().at(item); };
  const TrashItem item = moved("item");
  EXPECT_EQ(state(item), whole);
  TrashItem rest = item;
  rest.isPartlyDeleted = true;
  EXPECT_EQ(state(rest), partlyDeleted);

  const TrashItem written = moved("written");
  // A new file in the trashed folder alters the folder itself, so it's no longer what was moved
  // there.
  home_.write(".local/share/Trash/files/written/late");
  EXPECT_EQ(state(written), changed);

  const TrashItem back_ = moved("back");
  fs::rename(back_.url.bytes(), back_.originalURL->bytes());
  EXPECT_EQ(state(back_), back);

  // Most file systems give the number of what was deleted to what is made next.
  const TrashItem remade = moved("remade");
  fs::remove_all(remade.url.bytes());
  home_.write("cache/remade/file");
  TrashItem sameNumber = remade;
  // Gives the item the file number of what now lies in the old place, as if the number had been
  // used again. It must still be gone and not back, so the number alone can't decide.
  sameNumber.identity.systemFileNumber = FileResourceIdentity::of(*remade.originalURL)->systemFileNumber;
  EXPECT_EQ(state(remade), gone);
  EXPECT_EQ(state(sameNumber), gone);

  const TrashItem earlier = moved("twice"), later = moved("twice");
  // Both came from the same place and only one can return to it. The later one has precedence, and
  // even that is blocked once something new lies there.
  TrashLook look;
  EXPECT_EQ(look.at(later), whole);
  EXPECT_EQ(look.at(earlier), blocked) << "the latest goes back";
  home_.write("cache/twice/file");
  EXPECT_EQ(state(later), blocked);

  const TrashItem homeless = moved("project/build");
  // An item can't go back without the folder it lay in, and a plain file of that name is no
  // substitute. Once the folder is there again, the item is whole again too.
  fs::remove_all((home_ / "cache/project").bytes());
  EXPECT_EQ(state(homeless), folderMissing);
  home_.write("cache/project", "a file");
  EXPECT_EQ(state(homeless), folderMissing);
  fs::remove((home_ / "cache/project").bytes());
  home_.makeFolder("cache/project");
  EXPECT_EQ(state(homeless), whole);

  TrashItem unread = item;
  unread.identity = {};
  EXPECT_EQ(state(unread), unidentified);
  TrashItem ofOtherVolume = item;
  ++*ofOtherVolume.identity.systemNumber;
  EXPECT_EQ(state(ofOtherVolume), gone) << "the home was copied to a new disk";
  // These are the Trash's folder itself, a folder outside it and something inside an item. Just
  // what lies directly in the Trash can be judged, so they are out of reach, although all of them
  // exist.
  for (const Path& elsewhere : {files_, home_ / "cache", item.url / "file"}) {
    TrashItem astray = item;
    astray.url = elsewhere;
    EXPECT_EQ(state(astray), outOfReach) << elsewhere.display();
  }

  // Has to be last, as it removes what the checks above look at.
  fs::remove_all(files_.parent().bytes());
  EXPECT_EQ(state(item), gone) << "with the whole Trash";
  EXPECT_EQ(state(ofOtherVolume), gone) << "nor was the Trash copied";
}

TEST_F(TrashContentsTest, KnowsThingsAgainOnDisksThatNumberTheirFilesAnew) {
  using enum TrashedState;
  // Imitates a disk that gives its files new numbers: the number and the identifier change, and
  // the rest of the identity stays as it was.
  const auto numberedAnew = [](FileResourceIdentity identity) {
    ++*identity.systemFileNumber;
    *identity.fileResourceIdentifier += "0";
    return identity;
  };
  const Path place = home_.write("one/build/file").parent();
  const auto before = numberedAnew(FileResourceIdentity::of(place).value());
  const Path trashed = Trash::ofHome().moveIn(place).value();
  TrashItem item = {.url = trashed, .identity = before, .originalURL = place};
  EXPECT_EQ(TrashLook().at(item), whole);
  // Work that was interrupted while moving is recognised in the same way, by an identity with the
  // old numbers, and counts as one cleaned item.
  const UnfinishedTrashWork work = {
      .moving = {CleanupCandidate::make({.url = place, .resourceIdentity = before})}};
  EXPECT_EQ(work.moved().cleanedItems.size(), 1u);

  // Something else of that name, which was unpacked in the same moment and has the same dates.
  ASSERT_TRUE(Trash::ofHome().moveBack(trashed, home_ / "away"));
  ASSERT_EQ(Trash::ofHome().moveIn(home_.makeFolder("other/build")), trashed);
  // The identity is now that of the other folder, so its dates agree. What speaks against the item
  // is the place in the Trash's note, which is other/build and not one/build.
  item.identity = numberedAnew(FileResourceIdentity::of(trashed).value());
  EXPECT_EQ(TrashLook().at(item), gone);
  TrashedItemPurger purger(TrashedItemPurger::SymbolicLinkHandling::refuse);
  EXPECT_EQ(purger.purge(item).outcome, TrashedItemPurger::Outcome::identityChanged);
  // An empty note contradicts nothing, so the matching rest of the identity decides and the item
  // is whole.
  home_.write(".local/share/Trash/info/build.trashinfo", "");
  EXPECT_EQ(TrashLook().at(item), whole) << "a power cut took what the note said";
}

TEST_F(TrashContentsTest, TakesNothingForGoneThatItMayNotSee) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can become someone else.";
  const Path item = write("folder/file").parent();
  const auto identity = FileResourceIdentity::of(item).value();
  // The Trash's folder is closed, while those above it let the other user through. That way it is
  // seen to exist and just can't be read.
  ASSERT_EQ(chmod(files_.c_str(), 0), 0);
  for (const Path& folder :
       {home_.path(), home_ / ".local", home_ / ".local/share", home_ / ".local/share/Trash"})
    ASSERT_EQ(chmod(folder.c_str(), 0755), 0);
  Fork user([&] {
    // Sets the real, effective and saved user, so the child keeps none of root's rights. Measuring
    // must then give nothing instead of an empty list.
    ASSERT_EQ(setresuid(65534, 65534, 65534), 0);
    EXPECT_FALSE(TrashContentsMeasurer().measure());
    EXPECT_EQ(TrashLook().at({.url = item, .identity = identity}), TrashedState::outOfReach);
  });
  EXPECT_TRUE(user.succeeded());
}
