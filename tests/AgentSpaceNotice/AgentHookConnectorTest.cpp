/*
 * Runs the hook connector on real files in a test home: what it writes into an agent's settings,
 * what it leaves alone and when it refuses. A change takes two steps: planConnect or
 * planDisconnect reads the settings and returns a plan, then apply carries it out, provided the
 * file is still what the plan saw. The fixture supplies the tool, the connector and shorthands for
 * both steps. Between the steps the tests play the agent or the user by writing, moving or
 * removing files.
 */
#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "AgentSpaceNotice/Connector/AgentHookConnector.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "testsupport/AgentSettings.h"
#include "testsupport/ErrorOf.h"
#include "testsupport/Fork.h"
#include "testsupport/TestHome.h"

using enum AgentHookConnectorError;
using testing::HasSubstr;
using Status = AgentConnectionStatus;

namespace fs = std::filesystem;

namespace {

// Returns nothing because ASSERT_NE needs a void function. On a failed assertion only this helper
// returns, and the test goes on with the text unchanged.
void replace(std::string& text, std::string_view old, std::string_view fresh) {
  const size_t at = text.find(old);
  ASSERT_NE(at, std::string::npos) << old;
  text.replace(at, old.size(), fresh);
}

// `file` must exist, since the result is dereferenced unchecked.
std::uint32_t permissionsOf(const Path& file) {
  return FileStatus::of(file)->permissions;
}

/// A home folder with a notice tool in it.
class AgentHookConnectorTest : public testing::Test {
 protected:
  // Must come first: members are initialised in order, `tool` is written into this folder and
  // `connector` takes the path of `tool`.
  TestHome home;
  const Path tool = home.write("Pebblo.app/Contents/Helpers/tidewell-notice");
  const AgentHookConnector connector{tool};

  // Without the right to run the tool, status would be broken instead of connected after a
  // connect.
  AgentHookConnectorTest() { fs::permissions(tool.bytes(), fs::perms::owner_all); }

  AgentHookTarget target(AgentKind agent) const { return AgentHookTarget(agent, home.path()); }

  /// Puts `settings` where the agent keeps them.
  AgentHookTarget settings(AgentKind agent, std::string_view settings) const {
    const AgentHookTarget target = this->target(agent);
    home.write(*home.path().relativeName(target.settingsFile), settings);
    return target;
  }

  void connect(const AgentHookTarget& target) const {
    const auto plan = connector.planConnect(target);
    ASSERT_TRUE(plan && connector.apply(*plan));
  }

  void disconnect(const AgentHookTarget& target) const {
    const auto plan = connector.planDisconnect(target);
    ASSERT_TRUE(plan && connector.apply(*plan));
  }
};

}  // namespace

TEST_F(AgentHookConnectorTest, LeavesWhatIsNotOursAsItWasToTheByte) {
  for (const AgentKind agent : allCases<AgentKind>()) {
    SCOPED_TRACE(rawValue(agent));
    const std::string original = settingsOf(agent);
    const AgentHookTarget target = settings(agent, original);
    EXPECT_EQ(connector.status(target), Status::notConnected);

    connect(target);
    const std::string connected = contentOf(target.settingsFile);
    EXPECT_EQ(connector.status(target), Status::connected);

    // Connecting again changes nothing, and asks for no consent.
    const auto again = connector.planConnect(target);
    ASSERT_TRUE(again);
    EXPECT_FALSE(again->writesFile());
    EXPECT_EQ(again->changedText, "");
    EXPECT_TRUE(connector.apply(*again));
    EXPECT_EQ(contentOf(target.settingsFile), connected);

    disconnect(target);
    EXPECT_EQ(contentOf(target.settingsFile), original);
    EXPECT_EQ(connector.status(target), Status::notConnected);
  }
}

TEST_F(AgentHookConnectorTest, KeepsWhatWasEditedWhileConnected) {
  const struct {
    AgentKind agent;
    std::string_view old, fresh;
  } edits[] = {
      {AgentKind::claudeCode, "\"model\": \"opus\",", "\"model\": \"a > b & c\","},
      {AgentKind::codex, "\"timeout\": 30", "\"timeout\": 3.0e1"},
      {AgentKind::antigravity, "\"a\": null", "\"a\": \"\\u0026\""},
      {AgentKind::grok, "date >", "date -u >"},
  };
  for (const auto& [agent, old, fresh] : edits) {
    SCOPED_TRACE(rawValue(agent));
    // `expected` gets the edit without ever being connected, so disconnect can't pass by putting a
    // saved copy back.
    std::string expected = settingsOf(agent);
    replace(expected, old, fresh);

    const AgentHookTarget target = settings(agent, settingsOf(agent));
    connect(target);
    std::string edited = contentOf(target.settingsFile);
    replace(edited, old, fresh);
    settings(agent, edited);
    // A second connect finds its entries in place and must leave the edited bytes alone.
    connect(target);
    EXPECT_EQ(contentOf(target.settingsFile), edited);
    disconnect(target);
    EXPECT_EQ(contentOf(target.settingsFile), expected);
  }
}

TEST_F(AgentHookConnectorTest, NeverTakesAFileItCannotReadForAnEmptyOne) {
  for (const AgentKind agent : allCases<AgentKind>()) {
    const std::string whole = settingsOf(agent);
    // Comments, a byte order mark and a comma too many are not JSON. Taking such a file for an
    // empty one would replace the user's settings with ours alone.
    const std::string broken[] = {
        "// mine\n" + whole,
        whole + "/* mine */",
        "\xEF\xBB\xBF" + whole,
        "{\"a\": 1,}",
        whole.substr(0, whole.size() / 2),  // The agent is still writing it,
        "",                                 // or has only begun.
        "[]",
    };
    for (const std::string& contents : broken) {
      SCOPED_TRACE(std::string(rawValue(agent)) + ": " + contents);
      const AgentHookTarget target = settings(agent, contents);
      // [] parses, but its root is no object, so it gets an error of its own; status calls both
      // kinds unreadable.
      const auto expected = contents == "[]" ? unexpectedShape : unparsable;
      EXPECT_EQ(errorOf(connector.planConnect(target)), expected);
      EXPECT_EQ(errorOf(connector.planDisconnect(target)), expected);
      EXPECT_EQ(connector.status(target), Status::unreadable);
      EXPECT_EQ(contentOf(target.settingsFile), contents);
    }
  }
}

TEST_F(AgentHookConnectorTest, LosesNothingThatTheAgentWroteAfterThePlan) {
  const AgentHookTarget target = settings(AgentKind::claudeCode, "{\n  \"a\": 1\n}\n");
  const auto plan = connector.planConnect(target);
  ASSERT_TRUE(plan);
  // One plan is tried against a changed value, an empty file and half a file. apply compares the
  // contents with those it was planned on and writes nothing if they differ.
  for (const char* meanwhile : {"{\n  \"a\": 2\n}\n", "", "{\n  \"a\""}) {
    settings(AgentKind::claudeCode, meanwhile);
    EXPECT_EQ(errorOf(connector.apply(*plan)), changedSincePlanned);
    EXPECT_EQ(contentOf(target.settingsFile), meanwhile);
  }
  // A vanished file counts as changed too. The folder stays empty, so the comparison comes before
  // the copies are made.
  fs::remove(target.settingsFile.bytes());
  EXPECT_EQ(errorOf(connector.apply(*plan)), changedSincePlanned);
  EXPECT_TRUE(fs::is_empty(target.configDirectory.bytes())) << "no copies were made either";

  const auto planForNewFile = connector.planConnect(target);
  ASSERT_TRUE(planForNewFile);
  settings(AgentKind::claudeCode, "{}");
  EXPECT_EQ(errorOf(connector.apply(*planForNewFile)), changedSincePlanned);
  EXPECT_EQ(contentOf(target.settingsFile), "{}");
}

TEST_F(AgentHookConnectorTest, LosesNothingThatTheAgentWritesMeanwhile) {
  const AgentHookTarget target = this->target(AgentKind::claudeCode);
  home.makeFolder(".claude");
  const std::string file = target.settingsFile.bytes();
  const Path draft = home.write("draft", "");
  // Agents write over their file or put a new one in its place.
  const std::function<void()> waysToWrite[] = {
      [&] { settings(AgentKind::claudeCode, "{\"mine\": 1}"); },
      [&] {
        // Written anew each time, as the rename takes the draft away.
        home.write("draft", "{\"mine\": 1}");
        fs::rename(draft.bytes(), file);
      },
  };
  for (const std::optional<std::string>& before : {std::optional<std::string>("{}"), {}}) {
    const auto startAgain = [&] {
      // Puts back the state the plan was made on; otherwise apply would refuse at the first
      // comparison and the later moments would not be reached.
      fs::remove_all(target.configDirectory.bytes());
      home.makeFolder(".claude");
      if (before) settings(AgentKind::claudeCode, *before);
    };
    startAgain();
    const auto plan = connector.planConnect(target);
    ASSERT_TRUE(plan);
    for (const auto& write : waysToWrite) {
      bool hasWritten = false;
      // The first function is the work to interrupt, the second plays the agent, the third checks
      // the outcome and resets it. If the agent has written, its text must be what remains,
      // whether apply got to its end or gave way; if not, it can't be there.
      interruptAtEveryMoment(
          [&] { static_cast<void>(connector.apply(*plan)); },
          [&] {
            write();
            hasWritten = true;
          },
          [&] {
            EXPECT_EQ(contentOf(target.settingsFile) == "{\"mine\": 1}", hasWritten);
            for (const auto& entry : fs::directory_iterator(target.configDirectory.bytes()))
              EXPECT_FALSE(entry.path().filename().string().starts_with(".pebblo"));
            startAgain();
            hasWritten = false;
          });
    }
  }
}

TEST_F(AgentHookConnectorTest, KeepsTheFirstAndTheLatestCopyAsPrivateAsTheFile) {
  const AgentHookTarget target = settings(AgentKind::grok, settingsOf(AgentKind::grok));
  // A mode other than the 0600 of a new file, so it shows whether the mode was taken over.
  fs::permissions(target.settingsFile.bytes(), fs::perms(0640));
  // Grok's settings file lies one folder deeper than the copies.
  const Path original = target.configDirectory / "pebblo-notice.json.tidewell-original";
  const Path latest = target.configDirectory / "pebblo-notice.json.tidewell-backup";
  // An empty file under the name of the first copy is no copy: it gets filled, as the check on
  // `original` shows.
  home.write(".grok/pebblo-notice.json.tidewell-original", "");

  const auto plan = connector.planConnect(target);
  ASSERT_TRUE(plan);
  EXPECT_THAT(plan->backupFiles, testing::ElementsAre(original, latest));
  ASSERT_TRUE(connector.apply(*plan));
  const std::string connected = contentOf(target.settingsFile);
  disconnect(target);

  // connect fills both copies with the sample; disconnect then replaces the latest with the
  // connected text and leaves the first alone.
  EXPECT_EQ(contentOf(original), settingsOf(AgentKind::grok));
  EXPECT_EQ(contentOf(latest), connected);
  for (const Path& file : {original, latest, target.settingsFile}) EXPECT_EQ(permissionsOf(file), 0640u);
  const fs::directory_iterator settingsFolder(target.settingsFile.parent().bytes());
  EXPECT_EQ(std::distance(begin(settingsFolder), end(settingsFolder)), 1) << "no draft stays behind";
}

TEST_F(AgentHookConnectorTest, ChangesNothingWhenNoCopyCanBeMade) {
  const AgentHookTarget target = settings(AgentKind::codex, "{}");
  // A folder under the copy's name makes writing the copy fail. Planning doesn't notice; apply
  // does, and must stop before it touches the settings.
  const Path latest = home.makeFolder(".codex/hooks.json.tidewell-backup");
  const auto plan = connector.planConnect(target);
  ASSERT_TRUE(plan);
  EXPECT_EQ(errorOf(connector.apply(*plan)), writeFailed);

  // A settings file that is a link to its own copy would be written over with it.
  fs::remove(latest.bytes());
  // The file itself moves to the copy's name, so the last check reads it through the link and
  // covers both attempts.
  fs::rename(target.settingsFile.bytes(), latest.bytes());
  fs::create_symlink(latest.bytes(), target.settingsFile.bytes());
  const auto planForLink = connector.planConnect(target);
  ASSERT_TRUE(planForLink);
  EXPECT_EQ(errorOf(connector.apply(*planForLink)), writeFailed);
  EXPECT_EQ(contentOf(target.settingsFile), "{}");
}

TEST_F(AgentHookConnectorTest, MakesAMissingFileForItsOwnerAlone) {
  for (const AgentKind agent : allCases<AgentKind>()) {
    SCOPED_TRACE(rawValue(agent));
    const AgentHookTarget target = this->target(agent);
    // Without its settings folder the agent counts as not installed; with the folder but no file
    // it is merely not connected.
    EXPECT_EQ(connector.status(target), Status::notInstalled);
    EXPECT_EQ(errorOf(connector.planConnect(target)), notInstalled);

    fs::create_directories(target.configDirectory.bytes());
    EXPECT_EQ(connector.status(target), Status::notConnected);
    EXPECT_FALSE(connector.planDisconnect(target)->writesFile());
    const auto plan = connector.planConnect(target);
    ASSERT_TRUE(plan);
    // No value means no file, which the plan keeps apart from an empty one.
    EXPECT_EQ(plan->originalContents, std::nullopt);
    EXPECT_TRUE(plan->backupFiles.empty()) << "there is nothing to copy";
    EXPECT_FALSE(plan->hasAddedAndRemovedLines());
    ASSERT_TRUE(connector.apply(*plan));

    EXPECT_EQ(contentOf(target.settingsFile), *connector.manualSnippet(agent) + "\n");
    EXPECT_EQ(permissionsOf(target.settingsFile), 0600u);
    EXPECT_EQ(connector.status(target), Status::connected);

    // What was there before us is no file, so none that holds our entries passes for it.
    const auto removal = connector.planDisconnect(target);
    ASSERT_TRUE(removal);
    EXPECT_EQ(removal->backupFiles.size(), 1u);
    ASSERT_TRUE(connector.apply(*removal));
    EXPECT_TRUE(removal->backupFiles.at(0).bytes().ends_with(".tidewell-backup"));
    EXPECT_TRUE(fs::exists(removal->backupFiles.at(0).bytes()));
  }
  // The test made .grok but not hooks, so apply created it, for the owner alone.
  EXPECT_EQ(permissionsOf(home / ".grok/hooks"), 0700u);
}

TEST_F(AgentHookConnectorTest, ChangesTheFileBehindALinkAndKeepsTheLink) {
  const Path file = home.write("dotfiles/claude.json", settingsOf(AgentKind::claudeCode));
  const AgentHookTarget target = this->target(AgentKind::claudeCode);
  home.makeFolder(".claude");
  fs::create_symlink("../dotfiles/claude.json", target.settingsFile.bytes());
  connect(target);
  EXPECT_TRUE(fs::is_symlink(target.settingsFile.bytes()));
  EXPECT_THAT(contentOf(file), HasSubstr(tool.bytes()));

  fs::remove(file.bytes());
  EXPECT_EQ(errorOf(connector.planConnect(target)), unparsable) << "a dangling link is no missing file";
}

TEST_F(AgentHookConnectorTest, RefusesFilesThatReplacingWouldHarm) {
  const AgentHookTarget target = settings(AgentKind::claudeCode, "{}");
  const std::string file = target.settingsFile.bytes();
  // The owner may not write this file, so connecting is refused, but status still reads it.
  fs::permissions(file, fs::perms(0444));
  EXPECT_EQ(errorOf(connector.planConnect(target)), unparsable);
  EXPECT_EQ(connector.status(target), Status::notConnected) << "reading it is fine";

  // Made writable again so that the second name alone can be the cause. Putting a new file in
  // place of this one would leave the second name with the old contents.
  fs::permissions(file, fs::perms(0644));
  fs::create_hard_link(file, (home / "second name").bytes());
  EXPECT_EQ(errorOf(connector.planConnect(target)), unparsable);
  fs::remove((home / "second name").bytes());

  // Only root can give a file away.
  if (chown(file.c_str(), 12345, static_cast<gid_t>(-1)) == 0) {
    EXPECT_EQ(errorOf(connector.planConnect(target)), unparsable);
  }
  fs::remove(file);

  // The largest file there may be, and one byte more.
  settings(AgentKind::claudeCode, "{}" + std::string(maximumSettingsSize - 2, ' '));
  EXPECT_TRUE(connector.planConnect(target));
  settings(AgentKind::claudeCode, "{}" + std::string(maximumSettingsSize - 1, ' '));
  EXPECT_EQ(errorOf(connector.planConnect(target)), unparsable);
  EXPECT_EQ(connector.status(target), Status::unreadable);
}

TEST_F(AgentHookConnectorTest, CallsAConnectionBrokenWhenTheToolWouldNotRunAsItShould) {
  const AgentHookTarget target = settings(AgentKind::claudeCode, "{}");
  connect(target);
  const std::string connected = contentOf(target.settingsFile);
  // Each edit stays valid JSON: a second space in one command, an event of another name, a matcher
  // that also takes Edit, and another agent's name. `replace` changes the first match, so what
  // else we wrote stays whole and the answer is broken, not notConnected.
  const struct {
    std::string_view old, fresh;
  } edits[] = {
      {"Helpers/tidewell-notice' ]", "Helpers/tidewell-notice' ] "},  // One entry is no longer ours.
      {"\"PostToolUseFailure\"", "\"Stop\""},
      {"\"matcher\": \"Bash\"", "\"matcher\": \"Bash|Edit\""},
      {"--agent claude-code", "--agent grok"},
  };
  for (const auto& [old, fresh] : edits) {
    std::string edited = connected;
    replace(edited, old, fresh);
    settings(AgentKind::claudeCode, edited);
    EXPECT_EQ(connector.status(target), Status::broken) << fresh;
  }

  // Our member without entries can't be told from the user's own work, so it counts as broken and
  // disconnecting keeps away from it.
  const AgentHookTarget edited = settings(AgentKind::antigravity, "{\"pebblo-notice\": {}}");
  EXPECT_EQ(connector.status(edited), Status::broken);
  EXPECT_EQ(errorOf(connector.planDisconnect(edited)), handEditedEntry);

  // From here on the settings are right again and the tool is at fault: another path, no right to
  // run, then no file.
  settings(AgentKind::claudeCode, connected);
  const AgentHookConnector movedApp(home.write("Moved.app/Contents/Helpers/tidewell-notice"));
  EXPECT_EQ(movedApp.status(target), Status::broken);
  fs::permissions(tool.bytes(), fs::perms::owner_read);
  EXPECT_EQ(connector.status(target), Status::broken);
  fs::remove(tool.bytes());
  EXPECT_EQ(connector.status(target), Status::broken);
}

TEST_F(AgentHookConnectorTest, RefusesToolPathsThatNoShellLineCanHold) {
  // With the folder there, notInstalled can't be the cause of a refusal.
  home.makeFolder(".claude");
  const AgentHookTarget target = this->target(AgentKind::claudeCode);
  // The path goes into a shell line between single quotes and from there into JSON: a quote would
  // end the quoting, and the byte \xE9 alone is not UTF-8. The last path is wrong in both ways and
  // gets the location error, so the place is judged before the characters.
  const struct {
    std::string path;
    AgentHookConnectorError error;
  } cases[] = {
      {"/it's/tidewell-notice", unsafeToolPath},
      {"/a\nb/tidewell-notice", unsafeToolPath},
      {"/latin1-\xE9/tidewell-notice", unsafeToolPath},
      {"/a/tidewell-notice/", unsafeToolPath},
      {"/a/tidewell-notice.app", unsafeToolPath},
      {"a/tidewell-notice", unsafeToolPath},
      {"/tmp/.mount_Pebblo/tidewell-notice", unsuitableAppLocation},
      {"/run/media/me/disk/tidewell-notice", unsuitableAppLocation},
      {"/Volumes/Pebblo/tidewell-notice", unsuitableAppLocation},
      {"/private/var/AppTranslocation/it's/tidewell-notice", unsuitableAppLocation},
  };
  for (const auto& [path, error] : cases) {
    const AgentHookConnector misplaced{Path(path)};
    EXPECT_EQ(errorOf(misplaced.planConnect(target)), error) << path;
    EXPECT_EQ(errorOf(misplaced.manualSnippet(AgentKind::codex)), error) << path;
    EXPECT_EQ(errorOf(misplaced.agentInstructionText()), error) << path;
    EXPECT_TRUE(misplaced.planDisconnect(target)) << "entries can be removed from anywhere";
  }
}

TEST_F(AgentHookConnectorTest, TellsAgentsHowToAskForFreeSpace) {
  // The quotes around the path belong to the text, so the command can be run as it stands.
  EXPECT_EQ(
      AgentHookConnector(Path("/opt/tidewell-notice")).agentInstructionText(),
      "Before large builds or installs, and after a command fails for lack of disk space, run "
      "'/opt/tidewell-notice' status to check free disk space on this computer. It only reports; it never "
      "deletes anything.");
}
