/*
 * Searches a temporary folder laid out like that of an agent, user / project / session /
 * scratchpad, for large things worth deleting. A search first has to accept the identifier, the
 * folders on the way and the disk; if one of them is refused, the result is expected to equal an
 * empty, default one. After that, it names the largest entries directly in the scratchpad until it
 * is done or out of time. The clock is part of the fixture, so running out of time doesn't depend
 * on the machine.
 */
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/mount.h>
#include <unistd.h>

#include "AgentSpaceNotice/Probes/SessionTempFinder.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestFolder.h"

namespace fs = std::filesystem;

class SessionTempFinderTest : public testing::Test {
 protected:
  static constexpr std::int64_t kilobyte = 1024;
  static constexpr const char* session = "0a1b2c3d-0000-4fff-8fff-0123456789ab";

  SessionTempFinderTest() {
    root_.makeFolder(scratchpad_);
    protect();
  }

  /// As the agent makes them, whatever this machine's usual permissions are.
  void protect() {
    // Goes from the scratchpad up to the user's folder and stops before the root. A umask that
    // lets the group write would otherwise make the search refuse these folders.
    for (Path folder = root_ / scratchpad_; folder != root_.path(); folder = folder.parent())
      fs::permissions(folder.bytes(), fs::perms(0755));
  }
  void writeBytes(const std::string& name, std::int64_t size) {
    root_.write(scratchpad_ + '/' + name, std::string(static_cast<size_t>(size), 'x'));
  }

  SessionTempSearch search(std::string_view id = session) const {
    // The second argument is the place where space is needed, here on the same disk as the root.
    // The deadline is 2 seconds ahead on the fixture's clock.
    return finder_.search(id, root_.path(), now_ + 2);
  }
  std::string found() const {
    const SessionTempSearch result = search();
    EXPECT_TRUE(result.isComplete);
    std::string names;
    for (const SessionTempEntry& entry : result.entries)
      names += std::string((root_ / scratchpad_).relativeName(Path(entry.path)).value()) + ' ';
    // Each name is followed by a space, also the last one.
    return names;
  }

  TestFolder root_;
  // Members are initialized in the order of their declaration: project_ needs user_, scratchpad_
  // needs project_, and finder_ needs root_. Keep them in this order.
  const std::string user_ = "claude-" + std::to_string(getuid());
  const std::string project_ = user_ + "/-home-me-app",
                    scratchpad_ = project_ + '/' + session + "/scratchpad";
  Date now_ = {800'000'000};
  double secondsPerReading_ = 0;
  SessionTempFinder finder_ = {
      .root = root_.path(), .userID = getuid(), .minimumBytes = 100 * kilobyte, .now = [this] {
        // Each reading first moves the clock forward, so time passes only by being looked at, and
        // not at all while secondsPerReading_ is 0.
        return now_ = now_ + secondsPerReading_;
      }};
  const SessionTempSearch notSearched_ = {};
};

TEST_F(SessionTempFinderTest, NamesTheLargestThingsOfTheSession) {
  writeBytes("b.log", 100 * kilobyte);
  writeBytes("a/deep/.er", 100 * kilobyte);
  writeBytes("large", 300 * kilobyte);
  // 95 KB, so it stays below the minimum even if its size is rounded up to whole blocks.
  writeBytes("small", 99 * kilobyte - 4096);
  writeBytes("two words", 400 * kilobyte);
  writeBytes("to \"delete\" all/file", 400 * kilobyte);
  const TestFolder elsewhere;
  fs::create_symlink(elsewhere.write("file", std::string(400 * kilobyte, 'x')).bytes(),
                     (root_ / scratchpad_ / "link").bytes());
  fs::create_directory_symlink(elsewhere.path().bytes(), (root_ / scratchpad_ / "folder-link").bytes());
  // Exactly 100 KB is enough for b.log, and the file deep inside is reported as a. The two entries
  // of 400 KB are missing because of the spaces and quotes in their names, and the links because
  // their targets lie elsewhere.
  EXPECT_EQ(found(), "large a b.log ");
  finder_.limit = 2;
  EXPECT_EQ(found(), "large a ");
}

TEST_F(SessionTempFinderTest, AcceptsNoIdentifierThatCouldLeadElsewhere) {
  // Shows that the layout itself is accepted, so the refusals below come from the identifiers.
  EXPECT_TRUE(search().isComplete);
  for (const std::string id :
       {"", "..", "0A1B2C3D-0000-4FFF-8FFF-0123456789AB", "0a1b2c3d-0000-4fff-8fff-0123456789a",
        "0a1b2c3d-0000-4fff-8fff-0123456789ab0", "{0a1b2c3d-0000-4fff-8fff-0123456789a}",
        "../../../../../../../../../../../../", "0a1b2c3d00000-4fff-8fff-0123456789ab"}) {
    // Where the identifier can be a folder name, the folder really exists, so it can't be refused
    // just for being missing.
    if (!id.empty() && !id.contains('/') && id != "..") root_.makeFolder(project_ + '/' + id + "/scratchpad");
    EXPECT_EQ(search(id), notSearched_) << id;
  }
}

TEST_F(SessionTempFinderTest, TrustsNoFolderThatOthersCouldHaveMade) {
  for (Path folder = root_ / scratchpad_; folder != root_.path(); folder = folder.parent()) {
    // One lets the group write, the other everybody else; either is enough to refuse.
    for (const auto writable : {fs::perms(0775), fs::perms(0757)}) {
      fs::permissions(folder.bytes(), writable);
      EXPECT_EQ(search(), notSearched_) << folder.bytes();
      protect();
    }
    const Path moved = root_ / "moved";
    fs::rename(folder.bytes(), moved.bytes());
    fs::create_directory_symlink(moved.bytes(), folder.bytes());
    EXPECT_EQ(search(), notSearched_) << "a link at " << folder.bytes();
    fs::remove(folder.bytes());
    fs::rename(moved.bytes(), folder.bytes());
    if (geteuid() == 0) {
      ASSERT_EQ(chown(folder.c_str(), 12345, 12345), 0);
      EXPECT_EQ(search(), notSearched_) << "somebody else's " << folder.bytes();
      ASSERT_EQ(chown(folder.c_str(), getuid(), getgid()), 0);
    }
    // Everything is back in place before the next folder up has its turn.
    EXPECT_TRUE(search().isComplete);
  }
  // The name of the folder now fits the user looked for, but its owner doesn't.
  fs::rename((root_ / user_).bytes(), (root_ / "claude-12345").bytes());
  finder_.userID = 12345;
  EXPECT_EQ(search(), notSearched_) << "another user's";
}

TEST_F(SessionTempFinderTest, LeavesOutWhatBelongsToOthers) {
  if (geteuid() != 0) GTEST_SKIP() << "only root can give files away";
  writeBytes("mine", 200 * kilobyte);
  writeBytes("theirs", 200 * kilobyte);
  ASSERT_EQ(chown((root_ / scratchpad_ / "theirs").c_str(), 12345, 12345), 0);
  EXPECT_EQ(found(), "mine ");
}

TEST_F(SessionTempFinderTest, DoesNotGuessWhereTheSessionIs) {
  // 199 folders and the project of the fixture make 200, the most that is still searched.
  for (int project = 1; project < 200; ++project)
    root_.makeFolder(user_ + "/other" + std::to_string(project));
  EXPECT_TRUE(search().isComplete);
  root_.makeFolder(user_ + "/other200");
  EXPECT_EQ(search(), notSearched_) << "too many projects";
  // Back to 200 projects, or the next refusal would have the wrong reason.
  fs::remove((root_ / user_ / "other200").bytes());
  // Even a plain file with the name of the session makes it ambiguous.
  root_.write(user_ + "/other1/" + session);
  EXPECT_EQ(search(), notSearched_) << "two of them have the session";
  EXPECT_EQ(search("0a1b2c3d-0000-4fff-8fff-000000000000"), notSearched_) << "none has it";
}

TEST_F(SessionTempFinderTest, StopsInTime) {
  for (const char* name : {"a", "b", "c"})
    for (int file = 0; file < 20; ++file) writeBytes(name + ('/' + std::to_string(file)), 20 * kilobyte);
  // 2 seconds allow about 33 readings, which is meant to be enough for one folder of 20 files but
  // not for all three.
  secondsPerReading_ = 0.06;
  const SessionTempSearch part = search();
  EXPECT_FALSE(part.isComplete);
  ASSERT_EQ(part.entries.size(), 2);
  EXPECT_FALSE(part.entries[0].isLowerBound);
  // The size counted so far is already above the minimum, so the entry is worth naming, but its
  // date stays empty because files not yet seen could be newer.
  EXPECT_TRUE(part.entries[1].isLowerBound);
  EXPECT_FALSE(part.entries[1].lastWritten);
  // The fifth reading, at 0.30, is already too late, before there is anything to report.
  EXPECT_EQ(finder_.search(session, root_.path(), now_ + 0.29), notSearched_);
}

TEST_F(SessionTempFinderTest, LooksOnlyWhereDeletingWouldHelp) {
  writeBytes("plain", 200 * kilobyte);
  // Deleting below the root would free nothing on that disk.
  EXPECT_EQ(finder_.search(session, Path("/proc"), now_ + 2), notSearched_) << "another disk";
  EXPECT_EQ(finder_.search(session, root_ / "missing", now_ + 2), notSearched_);

  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  writeBytes("mount/file", 200 * kilobyte);
  writeBytes("holder/file", 200 * kilobyte);
  root_.makeFolder(scratchpad_ + "/holder/inner/mount");
  const TestFolder precious;
  // The mounts are made in a child process, so they don't reach the other tests, and a failure in
  // there shows up here through succeeded().
  EXPECT_TRUE(Fork([&] {
                startPrivateMounts();
                for (const char* place : {"mount", "holder/inner/mount"}) {
                  const Path point = root_ / scratchpad_ / place;
                  ASSERT_EQ(mount(precious.path().c_str(), point.c_str(), nullptr, MS_BIND, nullptr), 0);
                }
                // The holder is left out as a whole, despite its own file of 200 KB, because
                // deleting it would reach through the inner mount into the other folder.
                EXPECT_EQ(found(), "plain ");
              }).succeeded());
}
