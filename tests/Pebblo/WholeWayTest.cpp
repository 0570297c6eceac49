/*
 * Takes the real program through whole stories in a crowded home: cleaning and undoing, being
 * stopped halfway, keyboard use, closing the window, being replaced, and keeping settings. The
 * fixture holds the home, the program's settings and the Person that operates it. Tests press
 * things by name, wait for what should be said next, and then compare this with the Trash folder
 * and the audit store on disk. Waiting comes before counting, since the program works in a process
 * of its own.
 */
#include <filesystem>
#include <gmock/gmock.h>

#include "CleanerCore/History/CleanupAuditStore.h"
#include "Person.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "foundation/FileStatus.h"
#include "foundation/HostFolders.h"
#include "foundation/MainQueue.h"
#include "foundation/Settings.h"
#include "testsupport/CrowdedHome.h"

using testing::HasSubstr;
using testing::Not;

namespace {

/// Somebody with a crowded home and the real program.
class Pebblo : public testing::Test {
 protected:
  // The tests look for English words, so the language mustn't depend on the machine.
  Pebblo() { settings_.set("tidewell.language", "en"); }

  // Counts the direct entries only. A folder that can't be opened, such as the Trash before
  // anything was moved, gives the end iterator instead of throwing, and so counts as 0.
  static std::int64_t countIn(const Path& folder) {
    std::error_code none;
    return std::distance(std::filesystem::directory_iterator(folder.bytes(), none), {});
  }
  std::int64_t trashedCount() const { return countIn(home_ / ".local/share/Trash/files"); }
  // Loads the store anew at each call, since the program writes it meanwhile. The newest entry is
  // the first; without any, an empty entry is given back.
  static CleanupAuditEntry lastRecord() {
    const auto entries = CleanupAuditStore(CleanupAuditStore::defaultFileURL()).loadEntries();
    return entries.empty() ? CleanupAuditEntry() : entries.front();
  }

  void passIntroduction() {
    person_.press("Next");
    person_.press("Get started");
    person_.waitFor("Check Storage");
  }
  void moveToTrash() {
    person_.press("Move ");
    person_.press("Move Selected to Trash");
  }

  // The order matters: the settings need the home's path, and as members are destroyed in reverse,
  // the Person ends the program before its home goes.
  const CrowdedHome home_;
  Settings settings_{HostFolders(home_.path()).ownSettings()};  ///< The program's.
  Person person_;
};

}  // namespace

TEST_F(Pebblo, SaysWhatItDoesFromTheFirstCheckToTheNextStart) {
  // Enough folders for the second move to be still under way when the signal arrives.
  constexpr int toolCount = 500;
  const Path tools = home_ / "Library/Caches";
  for (int number = 0; number < toolCount; ++number) {
    const std::string folder = "Library/Caches/com.example.tool" + std::to_string(number);
    home_.write(folder + "/cache");
    // Comes after the writing, since putting a file into the folder would set its date to now
    // again.
    setModified(home_ / folder, Date::now() - 40 * 86'400.0);
  }
  const std::int64_t before = countIn(tools);

  person_.startProgram();
  passIntroduction();
  person_.press("Check Storage");
  person_.press("Caches and logs, ");
  person_.press("thumbnails, ");  // The user would rather keep it.
  person_.press("Clean");
  person_.press("Developer caches and builds, ");
  person_.waitFor("pip, ");
  person_.press("Clean");
  moveToTrash();
  person_.waitFor("Undo");
  const CleanupAuditEntry move = lastRecord();
  EXPECT_EQ(move.succeededItemCount, trashedCount());
  // The crowded home has caches of its own, so more than these folders can be moved.
  EXPECT_GE(trashedCount(), toolCount);
  EXPECT_TRUE(itemExists(home_ / ".cache/thumbnails"));
  person_.waitFor(formattedByteCount(move.affectedBytes, {AppLanguage::english}) + ", Moved to Trash");

  person_.press("Undo");
  person_.waitFor("Caches and logs");
  EXPECT_EQ(trashedCount(), 0);
  EXPECT_EQ(countIn(tools), before);
  // Undoing adds a record of its own, which has to account for as many items as were moved.
  EXPECT_EQ(lastRecord().operation, CleanupAuditOperation::restore);
  EXPECT_EQ(lastRecord().succeededItemCount, move.succeededItemCount);

  // The session ends in the middle of it.
  person_.press("Caches and logs");
  moveToTrash();
  ASSERT_TRUE(MainQueue::runUntil([&] { return trashedCount() > 1; }));  // "1 item" would read otherwise.
  person_.signal(SIGTERM);
  // The signal's default action would end the program without an exit status. 0 means that it
  // caught the signal and finished in order.
  EXPECT_EQ(person_.waitForEnd(), 0);
  const CleanupAuditEntry cut = lastRecord();
  EXPECT_EQ(cut.operation, CleanupAuditOperation::clean);
  // What was recorded must match what really lies in the Trash, even though the move was cut
  // short.
  EXPECT_EQ(cut.succeededItemCount, trashedCount());
  EXPECT_LT(cut.succeededItemCount, move.succeededItemCount) << "it had all been moved before the end came";

  person_.startProgram();
  person_.press("Trash");
  // A new process has to tell the same numbers from what is on disk.
  person_.waitFor(std::to_string(trashedCount()) + " items");
  person_.press("Records");
  person_.press("Got it");
  person_.waitFor("Clean, Cleanup dashboard");
  EXPECT_THAT(person_.hear(),
              HasSubstr(std::to_string(trashedCount()) + " succeeded, 0 failed, "
                        + formattedByteCount(cut.affectedBytes, {AppLanguage::english}) + ", cancelled"));
  person_.controlKey('q');
  EXPECT_EQ(person_.waitForEnd(), 0);
  home_.expectNothingPreciousLost();
}

TEST_F(Pebblo, NeedsNothingButAKeyboard) {
  person_.startProgram();
  // The names form one path and each has to be reached from the one before. Pressing the
  // thumbnails takes them out of the selection, so they must still be there at the end.
  for (const char* name : {"Next", "Get started", "Check Storage", "Caches and logs, ", "thumbnails, ",
                           "Back to Clean", "Move ", "Move Selected to Trash"})
    person_.pressByKeyboard(name);
  person_.waitFor("Undo");
  EXPECT_GT(trashedCount(), 0);
  EXPECT_TRUE(itemExists(home_ / ".cache/thumbnails"));
  person_.pressByKeyboard("Undo");
  person_.waitFor("Caches and logs");
  EXPECT_EQ(trashedCount(), 0);
}

TEST_F(Pebblo, EndsWithItsWindowUnlessItHasWorkToDo) {
  // With reminders on, the program has a reason to run without a window.
  settings_.set("tidewell.menuBarRemindersEnabled", true);
  person_.startProgram("--at-login");
  person_.waitUntilUp();
  // Each answer takes the program a turn, and a window would show within the first few.
  for (int answer = 0; answer < 20; ++answer)
    ASSERT_THAT(person_.hear(), Not(HasSubstr("Next"))) << "nobody has asked to see it";
  // The program is running already, so this start only asks it to show its window, and the
  // introduction appears for the first time.
  person_.startProgram();
  passIntroduction();
  person_.controlKey('w');
  person_.waitWhile("Check Storage");
  EXPECT_EQ(person_.waitForNotification(), "Pebblo Keeps Running");
  EXPECT_TRUE(person_.isRunning());
  person_.startProgram();
  person_.waitFor("Check Storage");
  EXPECT_TRUE(person_.offersQuit()) << "for the desktop, the window that comes up again is another one";
  person_.controlKey('q');
  EXPECT_EQ(person_.waitForEnd(), 0);

  // Changed while no program is running. Without reminders, closing the window ends the program.
  settings_.set("tidewell.menuBarRemindersEnabled", false);
  person_.startProgram();
  person_.waitFor("Check Storage");
  person_.controlKey('w');
  EXPECT_EQ(person_.waitForEnd(), 0) << "nobody could see it any more";
}

TEST_F(Pebblo, GivesWayToANewerOneOnceThereIsNothingToUndo) {
  // Puts a fresh copy of the bundle into the home and gives back the program in it. Three steps up
  // from Contents/MacOS/Pebblo is the bundle itself. The source is captured once, here, so it
  // remains the built bundle even after `program` points to the copy.
  const auto install = [built = person_.program.parent().parent().parent(), bundle = home_ / "Pebblo.app"] {
    std::filesystem::remove_all(bundle.bytes());
    std::filesystem::copy(built.bytes(), bundle.bytes(), std::filesystem::copy_options::recursive);
    return bundle / "Contents/MacOS/Pebblo";
  };
  const auto closeWindow = [&] {
    person_.controlKey('w');
    person_.waitWhile("Records");
  };

  // Keeps the program running after its window is closed, so that an older one is there when the
  // next start comes.
  settings_.set("tidewell.menuBarRemindersEnabled", true);
  person_.program = install();
  person_.startProgram();
  passIntroduction();
  person_.press("Check Storage");
  moveToTrash();
  person_.waitFor("Undo");
  // Replaces the bundle underneath the running program, which goes on from the file it was started
  // with.
  install();
  closeWindow();
  person_.startProgram();
  // Undo is still offered, so the earlier process has stayed: what it moved can still be put back.
  person_.waitFor("Undo");
  closeWindow();
  std::filesystem::remove_all((home_ / ".local/share/Trash").bytes());  // The file manager empties it.
  person_.startProgram();
  person_.waitFor("Check Storage");  // The earlier one would still show what it has found.
}

TEST_F(Pebblo, RemembersItsSettings) {
  person_.startProgram();
  passIntroduction();
  person_.controlKey(',');
  person_.press("Got it");
  person_.press("Display");
  person_.press("Night sky");
  person_.press("Extra Large");
  person_.waitFor("English, Night sky, Extra Large text");
  person_.controlKey('q');
  EXPECT_EQ(person_.waitForEnd(), 0);

  // Changes one key from outside between two runs. The theme and the text size must still be those
  // that the program saved itself, now named in German.
  settings_.set("tidewell.language", "de");
  person_.startProgram();
  person_.press("Einstellungen");
  person_.press("Anzeige");
  person_.waitFor("Deutsch, Nachthimmel, Sehr großer Text");
}
