#include <filesystem>
#include <gmock/gmock.h>

#include "AgentSpaceNotice/Connector/AgentHookDocument.h"
#include "TidewellUI/Agents/MacAgentNoticeSettingsModel.h"
#include "foundation/ChildProcess.h"
#include "foundation/Files.h"
#include "foundation/MainQueue.h"
#include "testsupport/AgentSettings.h"
#include "testsupport/HookInput.h"
#include "testsupport/TestClock.h"
#include "testsupport/TestHome.h"

using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace fs = std::filesystem;

namespace {

using Model = MacAgentNoticeSettingsModel;
using Status = AgentConnectionStatus;
using Notice = Model::Notice;
using DisplayStatus = Model::DisplayStatus;

constexpr std::int64_t gigabyte = 1'000'000'000;

/// A home folder with the program in it.
class AgentNoticeSettings : public testing::Test {
 protected:
  AgentNoticeSettings() { fs::permissions(tool_.bytes(), fs::perms::owner_all); }

  Path settingsFile(AgentKind agent) const { return AgentHookTarget(agent, home_.path()).settingsFile; }
  Path writeSettings(AgentKind agent, std::string_view settings) const {
    return home_.write(*home_.path().relativeName(settingsFile(agent)), settings);
  }
  std::string settings(AgentKind agent) const { return *files::read(settingsFile(agent)); }

  void remember(std::vector<SessionTrace> traces, std::vector<NoticeRecord> records = {}) const {
    ASSERT_TRUE(storage_.updateState(Date::now(), 1, [&](auto& storedTraces, auto& storedRecords) {
      storedTraces = traces;
      storedRecords = records;
    }));
  }

  void agree() {
    ASSERT_TRUE(*model_.pendingChange);
    model_.confirmPendingChange((*model_.pendingChange)->id);
  }
  std::optional<Notice::Kind> notice() const {
    return *model_.notice ? std::optional((*model_.notice)->kind) : std::nullopt;
  }

  const TestHome home_;
  const Path tool_ = home_.write("Pebblo.app/Contents/Helpers/tidewell-notice");
  const NoticeStorage storage_ = {home_ / "state", true};
  const Uuid page_ = Uuid::random();
  Model model_{{.connector = AgentHookConnector(tool_), .storage = storage_, .home = home_.path()}};
};

}  // namespace

TEST_F(AgentNoticeSettings, ChangesAFileOnlyOnceItsOwnerAgrees) {
  for (const AgentKind agent : allCases<AgentKind>()) {
    SCOPED_TRACE(rawValue(agent));
    const std::string original = settingsOf(agent);
    writeSettings(agent, original);
    model_.reload();

    model_.connect(agent, page_);
    ASSERT_TRUE(model_.pendingChangeOf(page_));
    EXPECT_FALSE(model_.pendingChangeOf(Uuid::random())) << "another page doesn't ask";
    EXPECT_EQ(settings(agent), original);
    model_.cancelPendingChange((*model_.pendingChange)->id);
    EXPECT_FALSE(*model_.pendingChange);
    EXPECT_EQ(settings(agent), original);

    model_.connect(agent, page_);
    model_.confirmPendingChange(Uuid::random());
    EXPECT_EQ(settings(agent), original) << "that was another question";
    agree();
    EXPECT_FALSE(*model_.pendingChange);
    EXPECT_EQ(model_.rows->back().status, Status::connected);
    EXPECT_EQ(model_.rows->back().rowAction(), Model::RowAction::disconnect);

    model_.connect(agent, page_);
    EXPECT_FALSE(*model_.pendingChange) << "there is nothing to agree to";

    model_.disconnect(agent, page_);
    agree();
    EXPECT_EQ(model_.rows->back().status, Status::notConnected);
    EXPECT_EQ(notice(), std::nullopt);
  }
}

TEST_F(AgentNoticeSettings, HearsFromEachAgentThatItConnected) {
  ASSERT_TRUE(files::write(tool_, *files::read(Path(NOTICE_TOOL)), 0700));
  const NoticeStorage storage = {*NoticeStorage::defaultDirectory()};
  Model model({.connector = AgentHookConnector(tool_), .storage = storage, .home = home_.path()});
  constexpr std::int64_t everything = std::numeric_limits<std::int64_t>::max();
  ASSERT_TRUE(storage.saveConfig({.thresholds = {everything, everything}}));
  for (const AgentKind agent : allCases<AgentKind>()) {
    SCOPED_TRACE(rawValue(agent));
    writeSettings(agent, settingsOf(agent));
    model.connect(agent, page_);
    model.confirmPendingChange((*model.pendingChange)->id);
    EXPECT_EQ(model.rows->back().displayStatus(), DisplayStatus::hookAddedNotCalled);

    const OurHookEntry hook = AgentHookDocument::ourEntries(settings(agent), agent)->back();
    const auto answer =
        ChildProcess{.program = Path("/bin/sh"),
                     .arguments = {"-c", hook.command},
                     .input = hookInput(agent, *fromRawValue<HookEvent>(hook.event), "s", home_.path()),
                     .timeout = 60}
            .run();
    ASSERT_TRUE(answer);
    EXPECT_THAT(answer->output, HasSubstr("Low disk space"));
    model.reload();
    EXPECT_EQ(model.rows->back().displayStatus(), DisplayStatus::connected);
    EXPECT_TRUE(MainQueue::runUntil(
        [&] { return !model.recentNotices->empty() && model.recentNotices->front().agent == agent; }));

    model.disconnect(agent, page_);
    model.confirmPendingChange((*model.pendingChange)->id);
    EXPECT_THAT(settings(agent), Not(HasSubstr(tool_.bytes())));
  }
}

TEST_F(AgentNoticeSettings, AsksAnewWhenTheFileHasChangedMeanwhile) {
  writeSettings(AgentKind::claudeCode, "{}\n");
  model_.reload();
  model_.connect(AgentKind::claudeCode, page_);
  const Uuid first = (*model_.pendingChange)->id;
  writeSettings(AgentKind::claudeCode, "{\"model\": \"opus\"}\n");
  agree();
  EXPECT_EQ(settings(AgentKind::claudeCode), "{\"model\": \"opus\"}\n");
  ASSERT_TRUE(model_.pendingChangeOf(page_));
  EXPECT_NE((*model_.pendingChange)->id, first);
  EXPECT_TRUE((*model_.pendingChange)->isShownAgain);

  model_.cancelPendingChangeOf(Uuid::random());
  EXPECT_TRUE(*model_.pendingChange) << "another page has gone";
  model_.cancelPendingChangeOf(page_);
  EXPECT_FALSE(*model_.pendingChange);
}

TEST_F(AgentNoticeSettings, ConnectsAgainWhatIsBroken) {
  writeSettings(AgentKind::claudeCode, "{}");
  model_.connect(AgentKind::claudeCode, page_);
  EXPECT_FALSE((*model_.pendingChange)->isReconnect);
  agree();
  fs::remove(tool_.bytes());
  model_.reload();
  EXPECT_EQ(model_.rows->front().displayStatus(), DisplayStatus::broken);
  EXPECT_EQ(model_.rows->front().rowAction(), Model::RowAction::reconnect);

  std::string settings = this->settings(AgentKind::claudeCode);
  settings.replace(settings.find("PostToolUseFailure"), 18, "Stop");
  writeSettings(AgentKind::claudeCode, settings);
  model_.connect(AgentKind::claudeCode, page_);
  EXPECT_TRUE((*model_.pendingChange)->isReconnect);
}

TEST_F(AgentNoticeSettings, SaysWhyAFileIsLeftAlone) {
  const AgentKind agent = AgentKind::claudeCode;
  writeSettings(agent, "{\"hooks\": ");
  model_.reload();
  EXPECT_EQ(model_.rows->front().displayStatus(), DisplayStatus::unreadable);
  model_.connect(agent, page_);
  EXPECT_EQ(notice(), Notice::Kind::manualSnippet);
  EXPECT_THAT((*model_.notice)->snippet, HasSubstr(tool_.bytes()));
  model_.disconnect(agent, page_);
  EXPECT_EQ(notice(), Notice::Kind::removeByHand);

  const Path backup(settingsFile(agent).bytes() + ".tidewell-backup");
  fs::create_directory(backup.bytes());
  writeSettings(agent, "{}");
  model_.connect(agent, page_);
  EXPECT_EQ(notice(), std::nullopt);
  agree();
  EXPECT_EQ(notice(), Notice::Kind::failed) << "there is no room for the copy";
  EXPECT_EQ(settings(agent), "{}");
  fs::remove(backup.bytes());

  const std::string_view edited = R"({"pebblo-notice": {}})";
  writeSettings(AgentKind::antigravity, edited);
  model_.disconnect(AgentKind::antigravity, page_);
  EXPECT_EQ(notice(), Notice::Kind::handEditedEntry);
  EXPECT_EQ(settings(AgentKind::antigravity), edited);
}

TEST_F(AgentNoticeSettings, ConnectsNothingToAProgramThatWillSoonBeElsewhere) {
  Model model(
      {.connector = AgentHookConnector(Path("/media/usb/Pebblo.app/Contents/Helpers/tidewell-notice")),
       .storage = storage_,
       .home = home_.path()});
  writeSettings(AgentKind::codex, "{}");
  model.connect(AgentKind::codex, page_);
  EXPECT_EQ(*model.notice, Notice{Notice::Kind::moveAppFirst});
  model.notice = std::nullopt;
  EXPECT_FALSE(model.agentInstructionText());
  EXPECT_EQ(*model.notice, Notice{Notice::Kind::moveAppFirst});
  EXPECT_FALSE(*model.pendingChange);
}

TEST_F(AgentNoticeSettings, KnowsWhoHasCalledWithinADay) {
  const TestClock clock;
  const auto trace = [](AgentKind agent, const char* session, double age) {
    return SessionTrace{.agent = agent, .sessionID = session, .lastSeen = Date::now() - age};
  };
  model_.reload();
  EXPECT_THAT(*model_.rows, IsEmpty()) << "no agent has a folder here";
  for (const AgentKind agent : allCases<AgentKind>()) {
    writeSettings(agent, "{}");
    model_.connect(agent, page_);
    agree();
  }
  remember({trace(AgentKind::claudeCode, "a", 86'400), trace(AgentKind::grok, "b", 500),
            trace(AgentKind::grok, "c", 100), trace(AgentKind::grok, "d", 900)});
  model_.reload();
  ASSERT_EQ(model_.rows->size(), 4u);
  const auto& rows = *model_.rows;
  EXPECT_EQ(rows[0].lastCalled, Date::now() - 86'400);
  EXPECT_EQ(rows[1].displayStatus(), DisplayStatus::hookAddedNotCalled);
  EXPECT_EQ(rows[3].lastCalled, Date::now() - 100);
  EXPECT_EQ(rows[3].displayStatus(), DisplayStatus::connected);

  model_.setSpaceNoticeEnabled(false);
  EXPECT_EQ((*model_.rows)[1].displayStatus(), DisplayStatus::hookAddedNotCalled) << "memory is still told";
  model_.setMemoryNoticeEnabled(false);
  EXPECT_EQ((*model_.rows)[1].displayStatus(), DisplayStatus::hookAddedWhileNoticesOff);
  EXPECT_EQ((*model_.rows)[3].displayStatus(), DisplayStatus::connected);
}

TEST_F(AgentNoticeSettings, KeepsTheLevelsInTheirRangesAndInOrder) {
  struct Case {
    std::int64_t caution, low, storedCaution, storedLow;
  };
  for (const Case& c :
       {Case{20, 10, 20, 10}, Case{3, 0, 5, 1}, Case{300, 150, 200, 100}, Case{10, 20, 20, 20},
        Case{std::numeric_limits<std::int64_t>::min(), std::numeric_limits<std::int64_t>::max(), 100, 100}}) {
    model_.setThresholds(c.caution, c.low);
    EXPECT_EQ(storage_.loadConfig().thresholds,
              NoticeThresholds(c.storedCaution * gigabyte, c.storedLow * gigabyte));
    EXPECT_EQ(model_.cautionGigabytes(), c.storedCaution);
    EXPECT_EQ(model_.lowGigabytes(), c.storedLow);
  }
}

TEST_F(AgentNoticeSettings, ShowsWhatHoldsWhenNothingCouldBeSaved) {
  const Path file = storage_.directory / "config.json";
  model_.setThresholds(30, 10);
  fs::remove(file.bytes());
  fs::create_directory(file.bytes());
  model_.setThresholds(40, 10);
  EXPECT_EQ(notice(), Notice::Kind::settingsNotSaved);
  EXPECT_EQ(model_.cautionGigabytes(), 30) << "as it was last read";

  fs::remove(file.bytes());
  model_.setSpaceNoticeEnabled(false);
  EXPECT_EQ(notice(), std::nullopt);
  EXPECT_FALSE(storage_.loadConfig().isEnabled);
  EXPECT_EQ(storage_.loadConfig().thresholds.cautionBytes, 30 * gigabyte);
}
