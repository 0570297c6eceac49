/*
 * Checks a store of typed values in a JSON file: reading by kind, telling observers, sharing the
 * file between objects, threads and processes, and keeping values when the file is a link, is
 * damaged or can't be written. A further Settings on the same path plays another program or a
 * later start, and shows what has reached the file. Observers are called from MainQueue, so the
 * test that listens has to run it before it looks. The fixture gives each test a folder of its
 * own.
 */
#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <thread>

#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/MainQueue.h"
#include "foundation/Settings.h"
#include "testsupport/Fork.h"
#include "testsupport/TestFolder.h"

namespace {

enum class Animal { cat, dog };
constexpr auto enumNames(Animal) {
  return caseNames("cat", "dog");
}

class SettingsTest : public testing::Test {
 protected:
  // Has to stand before file, whose initializer uses it, since members are built in the order of
  // their declaration.
  TestFolder folder;
  const Path file = folder / "Preferences/settings.json";
};

}  // namespace

TEST_F(SettingsTest, ReadsEachKindOnlyAsItself) {
  {
    // This scope ends the writing object first, so that the checks below can't be answered from
    // its memory.
    Settings settings(file);
    settings.set("text", "1");
    settings.set("boolean", true);
    settings.set("integer", 5000000000);
    settings.set("number", 1700000000.0);
    // The length of 3 is given because a plain C string would end at the leading zero byte.
    settings.set("data", Data{std::string("\0\xFF/", 3)});
    settings.set("animal", "dog");
  }
  const Settings settings(file);
  EXPECT_EQ(settings.text("text"), "1");
  EXPECT_EQ(settings.boolean("boolean"), true);
  EXPECT_EQ(settings.integer("integer"), 5000000000);
  EXPECT_EQ(settings.number("number"), 1700000000.0);
  EXPECT_EQ(settings.data("data"), Data{std::string("\0\xFF/", 3)});
  EXPECT_EQ(settings.choice("animal", Animal::cat), Animal::dog);
  // A text that names no case gives the fallback: "1" is neither "cat" nor "dog".
  EXPECT_EQ(settings.choice("text", Animal::cat), Animal::cat);
  // Counts the getters that accept a key, which must be one for each stored kind. The integer
  // getter is left out because a whole number can also be read with number, and would count twice.
  auto kinds = [&](const char* key) {
    return settings.text(key).has_value() + settings.boolean(key).has_value()
           + settings.number(key).has_value() + settings.data(key).has_value();
  };
  for (const char* key : {"text", "boolean", "integer", "number", "data"}) EXPECT_EQ(kinds(key), 1) << key;
  EXPECT_EQ(kinds("missing"), 0);
}

TEST_F(SettingsTest, TellsObserversAfterTheTurnThatWrote) {
  Settings settings(file);
  std::vector<std::string> heard;
  const auto any = settings.observe([&] { heard.push_back("any"); });
  const auto one = settings.observe("request", [&] {
    heard.push_back(settings.text("destination").value_or("") + settings.text("request").value_or("none"));
  });
  // Both writes fall into one turn, so each observer is called once, and the one for "request"
  // already sees the new "destination": it notes "trash1".
  settings.set("destination", "trash");
  settings.set("request", "1");
  EXPECT_THAT(heard, testing::IsEmpty());
  MainQueue::run();
  EXPECT_THAT(heard, testing::ElementsAre("any", "trash1"));

  heard.clear();
  // Writing the value that is already there counts as no change, so nobody is told.
  settings.set("destination", "trash");
  MainQueue::run();
  EXPECT_THAT(heard, testing::IsEmpty());
  // The second observer is bound to "request", so only the general one hears of this removal.
  settings.remove("destination");
  MainQueue::run();
  EXPECT_THAT(heard, testing::ElementsAre("any"));
  settings.remove("request");
  MainQueue::run();
  EXPECT_THAT(heard, testing::ElementsAre("any", "any", "none"));
}

TEST_F(SettingsTest, NoticesWhatAnotherProcessWrote) {
  Settings mine(file), theirs(file);
  // This read makes mine look at the file before theirs writes, so the next one shows whether it
  // notices the change or answers from an old state.
  EXPECT_EQ(mine.text("a"), std::nullopt);
  theirs.set("a", "theirs");
  EXPECT_EQ(mine.text("a"), "theirs");
  mine.set("b", "mine");
  EXPECT_EQ(theirs.text("b"), "mine");
  theirs.remove("a");
  EXPECT_EQ(mine.text("a"), std::nullopt);
}

TEST_F(SettingsTest, ThreadsAndProcessesWritingAtOnceLoseNothing) {
  constexpr int writes = 30;
  auto writeAll = [](Settings& settings, const std::string& prefix) {
    for (int index = 0; index < writes; ++index) settings.set(prefix + std::to_string(index), index);
  };
  // One process and two threads write 30 keys each under prefixes of their own. A writer that
  // saved its whole state without taking in the others' changes would wipe out some of these 90
  // keys.
  Fork other([&] {
    Settings theirs(file);
    writeAll(theirs, "process");
  });
  Settings settings(file);
  {
    std::jthread first([&] { writeAll(settings, "first"); });
    std::jthread second([&] { writeAll(settings, "second"); });
  }
  ASSERT_TRUE(other.succeeded());
  for (const std::string writer : {"process", "first", "second"})
    for (int index = 0; index < writes; ++index)
      EXPECT_EQ(settings.integer(writer + std::to_string(index)), index) << writer;
}

TEST_F(SettingsTest, StaysWholeWhenAWriterIsKilled) {
  Settings settings(file);
  settings.set("kept", "always");
  for (int round = 1; round <= 20; ++round) {
    Fork writer([&] {
      Settings doomed(file);
      // The loop ends only by the kill. Lengths from 0 to 4999 keep the size of the file changing,
      // so an overwrite cut off halfway would leave broken JSON.
      for (int count = 0;; ++count) doomed.set("count", std::string(count % 5000, 'x'));
    });
    // Waits 1 to 20 milliseconds, round by round, so that the kills hit the writer at different
    // moments.
    std::this_thread::sleep_for(std::chrono::milliseconds(round));
    writer.kill();
    ASSERT_TRUE(Json::parse(contentOf(file)));
    // Writing right after the kill also shows that nothing the dead process held, such as a lock,
    // keeps others from saving.
    settings.set("round", round);
    const Settings again(file);
    EXPECT_EQ(again.text("kept"), "always");
    EXPECT_EQ(again.integer("round"), round);
  }
}

TEST_F(SettingsTest, KeepsALinkThatTheUserPutInThePlaceOfTheFile) {
  const Path real = folder.write("dotfiles/settings.json", "{\"old\": 1}");
  folder.makeFolder("Preferences");
  std::filesystem::create_symlink(real.bytes(), file.bytes());
  Settings settings(file);
  settings.set("new", 2);
  // A new file renamed onto the link's own name would replace the link, so both its being a link
  // and the content of its target are checked.
  EXPECT_TRUE(FileStatus::of(file)->isLink());
  EXPECT_EQ(Settings(real).integer("old"), 1);
  EXPECT_EQ(Settings(real).integer("new"), 2);
}

TEST_F(SettingsTest, FollowsALinkThatComesWhileTheProgramRuns) {
  const Path real = folder.write("dotfiles/settings.json");
  Settings settings(file);
  const auto expectLinked = [&] {
    EXPECT_TRUE(FileStatus::of(file)->isLink());
    EXPECT_EQ(Settings(real).integer("old"), 1);
  };
  settings.set("old", 1);
  // Moves the file away while settings is in use and puts a link in its place. The link is
  // relative and so counts from Preferences, the folder it lies in.
  std::filesystem::rename(file.bytes(), real.bytes());
  std::filesystem::create_symlink("../dotfiles/settings.json", file.bytes());
  settings.set("new", 2);
  expectLinked();
  EXPECT_EQ(Settings(real).integer("new"), 2);

  const Path away = folder / "away";
  // Without the folder of its target the link leads nowhere. The write has to wait in memory, and
  // a new reader must call the file unreadable, not damaged, since its content may come back.
  std::filesystem::rename(real.parent().bytes(), away.bytes());
  settings.set("new", 3);
  EXPECT_TRUE(settings.hasUnsavedChanges());
  EXPECT_EQ(settings.integer("old"), 1);
  EXPECT_FALSE(Settings(file).damagedFile());
  EXPECT_EQ(Settings(file).unreadableFile(), file);
  std::filesystem::rename(away.bytes(), real.parent().bytes());
  // This write must also save the 3 that was held back, not just its own key.
  settings.set("newest", 4);
  expectLinked();
  EXPECT_EQ(Settings(real).integer("new"), 3);

  folder.write("dotfiles/settings.json", "{");
  // Here the target exists but holds broken JSON, which counts as damage. The bad text must stay
  // readable at the returned path, and the next write must still go through the link.
  const auto aside = Settings(file).damagedFile();
  ASSERT_TRUE(aside);
  EXPECT_EQ(contentOf(*aside), "{");
  settings.set("old", 1);
  expectLinked();
}

TEST_F(SettingsTest, MovesADamagedFileAside) {
  // The first text is JSON cut short. The second is valid JSON, but with its two braces it is two
  // bytes longer than files::largestOwnFile.
  for (const std::string& damaged :
       {std::string("{\"precious\": \"by hand"), "{}" + std::string(files::largestOwnFile, ' ')}) {
    folder.write("Preferences/settings.json", damaged);
    Settings settings(file);
    EXPECT_EQ(settings.text("precious"), std::nullopt);
    EXPECT_TRUE(contentOf(file) == damaged) << "reading must change nothing";
    settings.set("new", 1);
    EXPECT_EQ(Settings(file).integer("new"), 1);
    // Asks a new object, so the knowledge of the damage has to outlast the one that met it.
    const auto aside = Settings(file).damagedFile();
    ASSERT_TRUE(aside) << "nobody has been told yet";
    EXPECT_TRUE(contentOf(*aside) == damaged);
    // Forgetting ends the report but keeps the copy, which the loop below must find exactly once.
    Settings(file).forgetDamagedFile();
    EXPECT_FALSE(Settings(file).damagedFile());
    int asides = 0;
    for (const auto& entry : std::filesystem::directory_iterator(file.parent().bytes())) {
      if (!entry.path().filename().string().starts_with("settings.json.damaged-")) continue;
      ++asides;
      EXPECT_TRUE(contentOf(Path(entry.path())) == damaged);
    }
    EXPECT_EQ(asides, 1);
    // Clears the folder so that the next round counts only its own copy.
    std::filesystem::remove_all(file.parent().bytes());
  }
}

TEST_F(SettingsTest, KeepsWhatItHasReadWhenTheFileIsDamagedLater) {
  // Saves a value, damages the file behind the object's back and lets use act on the object.
  // Afterwards a fresh reader must know the value too, so it has to be written back from memory.
  const auto keepsAll = [&](const std::string& name, auto use) {
    Settings settings(folder / name);
    settings.set("kept", "always");
    folder.write(name, "{\"kept\": ");
    use(settings);
    EXPECT_EQ(settings.text("kept"), "always") << name;
    EXPECT_EQ(Settings(folder / name).text("kept"), "always") << name;
  };
  keepsAll("asked", [](Settings& settings) {
    EXPECT_FALSE(settings.damagedFile()) << "nothing is lost that people would have to hear of";
  });
  // Such as when a window closes where it was.
  keepsAll("set to the same", [](Settings& settings) { settings.set("kept", "always"); });
}

TEST_F(SettingsTest, KeepsWhatTheDiskRefusedUntilItTakesIt) {
  // A plain file under the folder's name makes each save fail until it is removed below.
  folder.write("Preferences", "a file where the folder belongs");
  Settings settings(file);
  settings.set("early", 1);
  EXPECT_EQ(settings.integer("early"), 1);
  EXPECT_TRUE(settings.hasUnsavedChanges());
  std::filesystem::remove((folder / "Preferences").bytes());
  // JSON has no number for infinity. The 2 that follows takes its place, and must reach the file
  // together with "early".
  settings.set("late", std::numeric_limits<double>::infinity());
  settings.set("late", 2);
  EXPECT_FALSE(settings.hasUnsavedChanges());
  EXPECT_EQ(Settings(file).integer("early"), 1);
  EXPECT_EQ(Settings(file).integer("late"), 2);
}
