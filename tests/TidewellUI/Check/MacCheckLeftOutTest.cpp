/*
 * Checks the lines that tell people what a check left out and why. The tests write down skipped
 * items for the cleanup and the insights half, sometimes with folders that people added, and
 * MacCheckLeftOut merges them into lines. Most expectations name the complete list, so the order,
 * the grouping and what goes unsaid are tested along with the wording.
 */
#include <gmock/gmock.h>

#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "TidewellUI/Check/MacCheckLeftOut.h"
#include "foundation/HostFolders.h"

using namespace StorageScannerSkipReason;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr std::int64_t megabyte = 1 << 20;

/// Both halves of a check, written down item by item. Places lie in the home folder.
struct Check {
  std::vector<SkippedItem> cleanup = {}, insights = {};
  std::vector<std::string> addedFolders = {};

  // A size of 0 stands for items whose reason matters and whose size doesn't; only the tests about
  // recent changes and session files pass one.
  static SkippedItem item(std::string_view place, const ItemReason& reason, std::int64_t megabytes = 0) {
    return SkippedItem::make(HostFolders().home() / place, reason, megabytes * megabyte);
  }

  // Both reports are temporaries that live until the end of the full expression, so lines has to
  // be called within it.
  std::vector<std::string> lines(AppLanguage language = AppLanguage::english) const {
    std::vector<CustomScanFolder> added;
    for (const std::string& folder : addedFolders)
      added.push_back({.fallbackPath = (HostFolders().home() / folder).bytes()});
    return MacCheckLeftOut::of({.skippedItems = cleanup}, {.skippedItems = insights}, added)
        .lines({language});
  }
};

}  // namespace

TEST(MacCheckLeftOut, NamesTheLargestThingsOfToday) {
  // Both halves are ranked together: 2150 / 1024 is about 2.1 GB and comes before 600 MB. The
  // items of 99 and 1 megabyte are too small to be named.
  Check check = {.cleanup = {Check::item(".xsession-errors", writtenBySession, 600),
                             Check::item(".npm/_logs/today.log", recentlyModified, 99)},
                 .insights = {Check::item("Videos/Recording.mkv", recentlyModified, 2150),
                              Check::item("Downloads/small", recentlyModified, 1)}};
  EXPECT_THAT(check.lines(),
              ElementsAre("~/Videos/Recording.mkv, 2.1 GB: changed in the last day, so it isn't offered yet.",
                          "~/.xsession-errors, 600 MB: your session is still writing to it. To empty it, run "
                          "“truncate -s 0 ~/.xsession-errors” in a terminal."));
  // Three more of 1 GB make five items large enough to be named, but the list stops at three
  // lines.
  for (const char* place : {"a", "b", "c"})
    check.insights.push_back(Check::item(place, recentlyModified, 1024));
  EXPECT_THAT(check.lines(), testing::SizeIs(3));
}

TEST(MacCheckLeftOut, NamesEachPlaceAndEachReasonOnce) {
  // A place inside another with the same reason is covered by it: net/projects by net, .cache/pip
  // by .cache. Without a Trash that leaves five places: one leads, .npm and .m2 follow by name,
  // and .nv and .conda become the 2 more. A different reason isn't covered, so .cache/a gets its
  // own line although .cache has one.
  const Check check = {
      .cleanup = {Check::item(".cache/a", folderInventoryLimitExceeded),
                  Check::item("net", folderDoesNotAnswer), Check::item("net/projects", folderDoesNotAnswer),
                  Check::item(".cache", noTrash), Check::item(".cache/pip", noTrash),
                  Check::item(".npm", noTrash), Check::item(".m2", noTrash), Check::item(".nv", noTrash),
                  Check::item(".conda", noTrash), Check::item(".gradle", folderOfAdministrator),
                  Check::item("own", protectedUserDataPath)},
      .insights = {Check::item("net", folderDoesNotAnswer), Check::item("Videos", folderDoesNotAnswer),
                   SkippedItem::make(Path("/mnt/film"), ItemReason::of({EROFS}))}};
  EXPECT_THAT(check.lines(), ElementsAre("/mnt/film: The disk is read-only",
                                         "~/net: Folder does not answer\nThe same goes for ~/Videos.",
                                         "~/.cache: The disk has no Trash\n"
                                         "The same goes for ~/.npm, ~/.m2 and 2 more places.",
                                         "~/.gradle: " + std::string(folderOfAdministrator.text),
                                         "~/.cache/a holds more files than a check can look through."));
}

TEST(MacCheckLeftOut, NamesWhatIsClosedTheWholeFolderFirstAndNothingThatIsNoNews) {
  // Downloads leads its line although it comes from the second half and .cache/a from the first.
  // Another volume is news in Videos but not in .cache, and the empty, protected, linked and other
  // remaining items give no line at all.
  const Check check = {
      .cleanup = {Check::item(".cache/a", folderIsClosed), Check::item(".cache/b", emptyItem),
                  Check::item(".cache/c", listenedTo), Check::item(".cache/d", freesNothing),
                  Check::item(".cache/doc", otherVolume)},
      .insights = {Check::item("Downloads", folderIsClosed),
                   Check::item("Videos/of others", protectedUserDataPath),
                   Check::item("Videos/link", symbolicLinkSkipped), Check::item("Videos/nas", otherVolume),
                   Check::item("Videos/film", duplicateFingerprintBudgetExceeded)}};
  EXPECT_THAT(
      check.lines(),
      ElementsAre("~/Downloads: " + std::string(folderIsClosed.text) + "\nThe same goes for ~/.cache/a.",
                  "~/Videos/nas: Another disk, subvolume or network folder begins here"));
}

TEST(MacCheckLeftOut, SaysOnceHowToGetTheTrashBack) {
  // The text is the same for every place, so two items make one line, and no path is put in front
  // of it.
  const Check check = {
      .cleanup = {Check::item(".cache", trashOfAdministrator), Check::item(".npm", trashOfAdministrator)}};
  EXPECT_THAT(check.lines(), ElementsAre(trashOfAdministrator.text));
}

TEST(MacCheckLeftOut, TellsWhatBecameOfTheFoldersThatPeopleHaveAdded) {
  // The 3 items are nextcloud, immich and site. The empty folder isn't counted, nor is the
  // repository in .cache, which lies in no added folder. A missing folder is named only if it was
  // added itself, so gone has a line and .cache/x has none.
  Check check = {
      .cleanup = {Check::item("projects/nextcloud", protectedUserDataPath),
                  Check::item("projects/immich", recentlyModified), Check::item("projects/empty", emptyItem),
                  Check::item("site", underVersionControl),
                  Check::item(".cache/repository", underVersionControl),
                  Check::item("Stuff", CustomScanFolderResolution::staleReason),
                  Check::item("gone", ItemReason::of({ENOENT})),
                  Check::item(".cache/x", ItemReason::of({ENOENT}))},
      .addedFolders = {"projects", "site", "Stuff", "gone"}};
  EXPECT_THAT(
      check.lines(),
      ElementsAre(
          "~/Stuff: Another folder is in its place now. Remove it in the settings and add it again.",
          "~/gone: No such file or directory",
          "Left alone in the folders you added: 3 items (Protected data, Version control, Recent work)"));

  // What is named needn't be counted as well.
  check = {.cleanup = {Check::item("Videos/new.mkv", recentlyModified, 200)},
           .insights = {Check::item("Videos/new.mkv", recentlyModified, 200)},
           .addedFolders = {"Videos"}};
  EXPECT_THAT(check.lines(),
              ElementsAre("~/Videos/new.mkv, 200 MB: changed in the last day, so it isn't offered yet."));
  // Without added folders there is nothing to count against, so a protected item passes in
  // silence.
  check.addedFolders.clear();
  check.cleanup = {Check::item("Videos/new.mkv", protectedUserDataPath)};
  check.insights.clear();
  EXPECT_THAT(check.lines(), IsEmpty());
}
