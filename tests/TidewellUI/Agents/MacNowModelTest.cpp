#include <filesystem>
#include <gmock/gmock.h>
#include <semaphore>
#include <unistd.h>

#include "TidewellUI/Agents/MacNowModel.h"
#include "TidewellUI/Agents/MacNowView.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "foundation/MainQueue.h"
#include "testsupport/TestClock.h"
#include "testsupport/TestHome.h"
#include "testsupport/TestRepository.h"
#include "views/ViewDriver.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace {

using enum AgentKind;
using Settings = MacAgentNoticeSettingsModel;
using Shelf = MacNowModel::AgentShelf;
using Kind = MacNowModel::Measurement::Kind;

/// A search that ends when it's told to, and finds what it's told.
struct Search {
  std::counting_semaphore<> mayEnd{0};
  BuildOutputSurvey found;
  std::vector<Path> folders;
};

/// A home where Claude Code and Codex are installed.
class NowModel : public testing::Test {
 protected:
  NowModel() {
    home_.makeFolder(".claude");
    home_.makeFolder(".codex");
  }

  void remember(std::vector<SessionTrace> traces, std::vector<NoticeRecord> records = {}) const {
    ASSERT_TRUE(storage_.updateState(Date::now(), 1, [&](auto& storedTraces, auto& storedRecords) {
      storedTraces = traces;
      storedRecords = records;
    }));
  }
  static SessionTrace session(AgentKind agent, const Path& folder, double age = 0) {
    return {.agent = agent,
            .sessionID = std::string(rawValue(agent)) + folder.bytes(),
            .sessionRoot = folder.bytes(),
            .lastSeen = Date::now() - age};
  }

  void finishMeasuring() {
    search_->mayEnd.release();
    ASSERT_TRUE(MainQueue::runUntil([&] { return model_->measurement->kind == Kind::measured; }));
  }
  const Shelf& shelf(AgentKind agent) const {
    return *std::ranges::find(*model_->shelves, agent, [](const Shelf& shelf) { return shelf.row.agent; });
  }

  const TestHome home_;
  TestClock clock_;
  const NoticeStorage storage_ = {home_ / "state", true};
  const std::shared_ptr<Search> search_ = std::make_shared<Search>();
  const std::shared_ptr<Settings> settings_ = std::make_shared<Settings>(Settings::Dependencies{
      .connector = AgentHookConnector(home_ / "tool"), .storage = storage_, .home = home_.path()});
  std::shared_ptr<MacNowModel> model_ = std::make_shared<MacNowModel>(
      settings_, storage_,
      MacNowSources{.autoClean = std::nullopt,
                    .surveyBuildOutputs =
                        [search = search_](const std::vector<Path>& folders) {
                          search->mayEnd.acquire();
                          search->folders = folders;
                          return search->found;
                        },
                    .sessionTemp = {.root = home_ / "tmp", .now = steadyClock()}});
};

}  // namespace

TEST_F(NowModel, MeasuresForThoseWhoComeAndNowAndThenForThoseWhoStay) {
  EXPECT_THAT(*model_->shelves, IsEmpty()) << "nothing is read before a page asks";
  const Date start = Date::now();
  model_->refresh();
  EXPECT_EQ(*model_->measurement, (MacNowModel::Measurement{Kind::measuring}));
  ASSERT_THAT(*model_->shelves, SizeIs(2));
  EXPECT_EQ(shelf(codex), (Shelf{.row = settings_->rows->back()}));

  clock_.pass(700);
  remember({}, {{.date = Date::now(), .agent = codex, .sessionID = "s"}});
  model_->refresh();
  EXPECT_THAT(shelf(codex).noticeRecords, SizeIs(1)) << "also while a search takes long";
  search_->mayEnd.release();
  ASSERT_TRUE(MainQueue::runUntil([&] { return model_->measurement->date.has_value(); }));
  EXPECT_EQ(*model_->measurement, (MacNowModel::Measurement{Kind::measuring, start}))
      << "since somebody came meanwhile";
  EXPECT_EQ(shelf(codex).piles, MacNowPileList()) << "what was found stays until something newer is";
  EXPECT_EQ(*model_->unassigned, MacNowPileList());
  EXPECT_THAT(shelf(codex).noticeRecords, SizeIs(1));
  finishMeasuring();
  EXPECT_EQ(*model_->measurement, (MacNowModel::Measurement{Kind::measured, start + 700}));

  clock_.pass(599);
  model_->refresh(MacNowModel::goodFor);
  EXPECT_EQ(model_->measurement->kind, Kind::measured);
  clock_.setDate(start);
  model_->refresh(MacNowModel::goodFor);
  EXPECT_EQ(model_->measurement->kind, Kind::measured);
  clock_.setDate(start + 700 + 600);
  model_->refresh(MacNowModel::goodFor);
  EXPECT_EQ(model_->measurement->kind, Kind::measuring);
  finishMeasuring();
  clock_.pass(1);
  model_->refresh();
  EXPECT_EQ(model_->measurement->kind, Kind::measuring);
  finishMeasuring();
}

TEST_F(NowModel, SaysWhereMoreMayBe) {
  const Path app = home_.makeFolder("app"), other = home_.makeFolder("other"), hidden = home_.makeFolder("g");
  remember({session(codex, app), session(claudeCode, other), session(grok, hidden)});
  search_->found = {.piles = {{.path = (app / "build").bytes(), .size = PileSize::exact(5)}},
                    .incompleteFolders = {app.bytes()},
                    .surveyedFolders = {app.bytes()}};
  EXPECT_FALSE(model_->isUnassignedSearchIncomplete());
  model_->refresh();
  finishMeasuring();
  EXPECT_THAT(search_->folders, testing::UnorderedElementsAre(app, other, hidden));
  EXPECT_EQ(shelf(codex).piles->minimumTotalBytes, 5);
  EXPECT_TRUE(shelf(codex).hasSearchedFolders && shelf(codex).isSearchIncomplete);
  EXPECT_FALSE(shelf(claudeCode).hasSearchedFolders || shelf(claudeCode).isSearchIncomplete);
  EXPECT_FALSE(model_->isUnassignedSearchIncomplete()) << "the card of Codex says it";

  search_->found = {.incompleteFolders = {hidden.bytes()}};
  clock_.pass(600);
  model_->refresh();
  finishMeasuring();
  EXPECT_TRUE(model_->isUnassignedSearchIncomplete()) << "Grok has no card";
  std::vector<Settings::AgentRow> rows = *settings_->rows;
  rows.push_back({.agent = grok});
  model_->updateRows(rows);
  EXPECT_TRUE(shelf(grok).isSearchIncomplete);
  EXPECT_FALSE(model_->isUnassignedSearchIncomplete());
  EXPECT_EQ(model_->measurement->kind, Kind::measured);
}

TEST_F(NowModel, MeasuresTheThirtyLatestFolders) {
  std::vector<SessionTrace> traces;
  for (int age = 0; age < 30; ++age) traces.push_back(session(codex, home_ / std::to_string(age), age));
  remember(traces);
  model_->refresh();
  finishMeasuring();
  EXPECT_FALSE(*model_->isFolderListTruncated);
  EXPECT_THAT(search_->folders, SizeIs(30));

  traces.push_back(session(claudeCode, home_ / "oldest", 1000));
  remember(traces);
  clock_.pass(600);
  model_->refresh();
  finishMeasuring();
  EXPECT_TRUE(*model_->isFolderListTruncated);
  EXPECT_THAT(search_->folders, SizeIs(30));
  EXPECT_TRUE(shelf(claudeCode).isSearchIncomplete);
  EXPECT_FALSE(shelf(codex).isSearchIncomplete);
}

TEST_F(NowModel, TellsAnOpenPageWithinAMinute) {
  ViewDriver driver(
      MacNowView{.model = model_.get(), .agentNotice = settings_.get(), .copy = {AppLanguage::english}}
          | tidewellLook({}),
      {800, 2000});
  EXPECT_THAT(driver.readOut(), Not(HasSubstr("Notices today")));
  finishMeasuring();
  remember({}, {{.date = Date::now(), .agent = codex, .sessionID = "s"}});
  clock_.pass(60);
  EXPECT_THAT(driver.readOut(), HasSubstr("Notices today: 1"));
  EXPECT_EQ(model_->measurement->kind, Kind::measured) << "only the notices are read";
}

TEST_F(NowModel, EndsWhileItMeasures) {
  model_->refresh();
  model_ = nullptr;
  search_->mayEnd.release();
  ASSERT_TRUE(MainQueue::runUntil([&] { return search_.use_count() == 1; }));
}

TEST(MacNowSources, FindsWhatLiesOnTheDisk) {
  const TestHome home;
  const Path project = home.makeFolder("project");
  git(project, {"init", "-q"});
  home.write("project/.gitignore", "build\n");
  home.write("project/build/a.o", compiled(5));
  home.write("Library/Developer/Xcode/DerivedData/App-x/info.plist");
  const std::string id = "0a1b2c3d-0000-4fff-8fff-0123456789ab",
                    scratchpad = "tmp/claude-" + std::to_string(getuid()) + "/-p/" + id + "/scratchpad";
  home.write(scratchpad + "/large.log");
  for (Path folder = home / scratchpad; folder != home.path(); folder = folder.parent())
    std::filesystem::permissions(folder.bytes(), std::filesystem::perms(0755));

  const Date now = Date::now();
  const NoticeState remembered = {
      .traces = {{.agent = codex, .sessionID = "s", .sessionRoot = project.bytes(), .lastSeen = now},
                 {.agent = claudeCode, .sessionID = id, .lastSeen = now}}};
  MacNowSources sources = MacNowSources::live();
  sources.sessionTemp.root = home / "tmp";
  sources.sessionTemp.minimumBytes = 1;
  const MeasuredPiles found = sources.measure(remembered, {codex}, now);
  ASSERT_THAT(found.byAgent.at(codex).piles.visible, SizeIs(1));
  EXPECT_EQ(found.byAgent.at(codex).piles.visible[0].path, (project / "build").bytes());
  EXPECT_TRUE(found.byAgent.at(codex).hasSearchedFolders);
  ASSERT_THAT(found.byAgent.at(claudeCode).piles.visible, SizeIs(1));
  EXPECT_EQ(found.byAgent.at(claudeCode).piles.visible[0].path, (home / scratchpad / "large.log").bytes());
  ASSERT_THAT(found.unassigned.visible, SizeIs(1));
  EXPECT_EQ(found.unassigned.visible[0].kind, StoragePile::Kind::derivedData);
  EXPECT_FALSE(found.isUnassignedIncomplete);
}
