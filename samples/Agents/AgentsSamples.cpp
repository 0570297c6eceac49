#include "samples/Agents/AgentsSamples.h"

#include "AgentSpaceNotice/Connector/AgentHookDocument.h"
#include "TidewellUI/Agents/MacAgentNoticeConsent.h"
#include "TidewellUI/Agents/MacAgentNoticeSettingsGroups.h"
#include "TidewellUI/Agents/MacNowPage.h"
#include "TidewellUI/Agents/RecentNotices.h"
#include "samples/Session/SampleCheck.h"
#include "views/Views.h"

namespace {

using Settings = MacAgentNoticeSettingsModel;
using Notice = Settings::Notice;
using Action = AgentHookPlan::Action;

const AgentHookConnector connector(Path("/opt/pebblo/Pebblo.app/Contents/Helpers/tidewell-notice"));

/// The change that connecting or disconnecting makes of a settings file.
Settings::PendingChange change(AgentKind agent, Action action, const std::optional<std::string>& contents) {
  const AgentHookTarget target(agent, SampleCheck::home);
  const auto additions = *connector.additions(agent);
  const bool isConnecting = action == Action::connect;
  const auto contentsBefore =
      isConnecting ? contents : AgentHookDocument::edit(contents, additions, agent)->newContents;
  AgentHookPlan plan = {
      *AgentHookDocument::edit(contentsBefore, isConnecting ? additions : std::vector<HookAddition>(), agent),
      target, action, target.settingsFile, contentsBefore};
  if (contentsBefore)
    for (const char* ending : {".tidewell-original", ".tidewell-backup"})
      plan.backupFiles.push_back(target.configDirectory / (std::string(target.settingsFile.name()) + ending));
  return {.plan = std::move(plan)};
}

Sample consent(const std::string& name, const Settings::PendingChange& change) {
  return {"Agents, consent " + name, [change](AppLanguage language) {
            const TidewellCopy copy = {language};
            return MacAgentNoticeConsentSheet{MacAgentNoticeConsentContent::of(change, copy), [] {}, [] {},
                                              copy}
                   | frame({.width = 560, .height = 640});
          }};
}

/// Settings with nothing behind them.
State<std::shared_ptr<Settings>> settingsModel(ViewContext& context,
                                               const std::optional<Notice>& notice = {}) {
  return context.lazyState<std::shared_ptr<Settings>>([&] {
    auto made = std::make_shared<Settings>(Settings::Dependencies{
        .connector = connector, .storage = {SampleCheck::home}, .home = SampleCheck::home});
    made->notice = notice;
    return made;
  });
}

/// What agents are told, with a message.
Sample settings(const std::string& name, const std::optional<Notice>& notice) {
  struct Page {
    std::optional<Notice> notice;
    TidewellCopy copy;

    View body(ViewContext& context) const {
      const auto model = settingsModel(context, notice);
      context.observe(**model);
      const auto host = context.state<MacAgentNoticeHostState>();
      return vstack({.alignment = Alignment::leading, .spacing = 16},
                    MacAgentNoticeSettingsGroups{{model->get(), host.binding(), {}, copy}});
    }
  };
  return {"Agents, settings" + name,
          [notice](AppLanguage language) { return Page{notice, {language}} | frame({.maxWidth = 700}); }};
}

constexpr std::int64_t megabyte = 1'000'000;
constexpr Date now = SampleCheck::scannedAt;  // 06:13 in the morning.
constexpr double minute = 60, hour = 3600, day = 86'400;

Settings::AgentRow row(AgentKind agent, AgentConnectionStatus status, std::optional<Date> lastCalled = {}) {
  return {.agent = agent,
          .status = status,
          .lastCalled = lastCalled,
          .isNoticeEnabled = true,
          .isSpaceNoticeEnabled = true};
}

StoragePile pile(const std::string& place, PileSize size, double age, StoragePile::Kind kind = {}) {
  return {.kind = kind, .path = (SampleCheck::home / place).bytes(), .size = size, .lastModified = now - age};
}

std::vector<NoticeRecord> notices() {
  const auto notice = [](AgentKind agent, double age, std::int64_t freeBytes) {
    return NoticeRecord{.id = Uuid::random(),
                        .date = now - age,
                        .kind = NoticeRecord::Kind::notified,
                        .agent = agent,
                        .workingFolder = "/home/mina/Projects/shop",
                        .level = SpaceLevel::caution,
                        .freeBytes = freeBytes};
  };
  return {notice(AgentKind::claudeCode, 26 * hour, 14'000 * megabyte),
          notice(AgentKind::claudeCode, 3 * hour, 11'000 * megabyte),
          {.id = Uuid::random(),
           .date = now - 2 * hour,
           .kind = NoticeRecord::Kind::memoryNotified,
           .agent = AgentKind::claudeCode,
           .memoryLevel = MemoryPressureLevel::critical},
          notice(AgentKind::claudeCode, 40 * minute, 18'000 * megabyte),
          notice(AgentKind::grok, 5 * day, 9'000 * megabyte)};
}

/// A morning with all four agents, each in another state.
MacNowScreenText::Facts busy() {
  using enum AgentKind;
  const auto records = notices();
  std::vector<NoticeRecord> ofClaude = records;
  std::erase_if(ofClaude, [](const NoticeRecord& record) { return record.agent != claudeCode; });
  MacNowPileList piles = {
      .visible = {pile("Projects/shop/node_modules", PileSize::exact(4'210 * megabyte), 20 * minute),
                  pile("Projects/engine/target", PileSize::atLeast(3'100 * megabyte), 30 * hour),
                  pile("Projects/a-project-with-quite-a-long-name/.gradle", PileSize::unknown(), 9 * day)},
      .hiddenCount = 4,
      .placeCount = 7,
      .minimumTotalBytes = 4'690 * megabyte,
      .hasOnlyExactSizes = false,
      .hasWorkspaceBuildOutput = true,
      .sharedWith = {{"/home/mina/Projects/shop/node_modules", {codex, antigravity}}}};
  piles.visible[0].otherFile = "notes.txt";
  return {
      .shelves = {{.row = row(claudeCode, AgentConnectionStatus::connected, now - 5 * minute),
                   .noticeRecords = ofClaude,
                   .piles = piles,
                   .hasSearchedFolders = true},
                  {.row = row(codex, AgentConnectionStatus::connected),
                   .piles = MacNowPileList{.handedOffTo = {claudeCode}},
                   .hasSearchedFolders = true},
                  {.row = row(antigravity, AgentConnectionStatus::broken),
                   .piles = MacNowPileList(),
                   .hasSearchedFolders = true,
                   .isSearchIncomplete = true}},
      .unassigned = MacNowPileList{.visible = {pile("/tmp/claude-1000/shop", PileSize::exact(640 * megabyte),
                                                    3 * day, StoragePile::Kind::sessionTemp)},
                                   .placeCount = 1,
                                   .minimumTotalBytes = 640 * megabyte},
      .measurement = {MacNowModel::Measurement::Kind::measuring, now - 11 * minute},
      .isFolderListTruncated = true,
      .recentNotices = recentNoticeLines(
          records, [](const Path&) { return FreeSpaceReading(16'000 * megabyte, {}, {}, {}); }),
      .disk = DiskCapacitySnapshot{.totalBytes = 500'000 * megabyte, .freeBytes = 16'000 * megabyte},
      .autoClean = MacNowAutoCleanState{true, now + 20 * hour},
      .lastCheckDate = now - 3 * day,
      .hasCheckResult = true,
      .now = now};
}

const std::map<AgentKind, MacNowAnimal> animals = {{AgentKind::claudeCode, MacNowAnimal::cat},
                                                   {AgentKind::codex, MacNowAnimal::dog},
                                                   {AgentKind::antigravity, MacNowAnimal::rabbit},
                                                   {AgentKind::grok, MacNowAnimal::penguin}};

Sample page(const std::string& name, const MacNowScreenText::Facts& facts,
            const std::set<std::string>& open = {}) {
  struct Page {
    MacNowScreenText::Facts facts;
    std::set<std::string> open;
    TidewellCopy copy;

    View body(ViewContext& context) const {
      const auto model = settingsModel(context);
      context.observe(**model);
      MacNowScreenText::Facts present = facts;
      if (present.shelves.empty()) present.notice = copy.homeAccessExpiredMessage();
      const MacNowScreenText text = MacNowScreenText::of(present, copy);
      const auto nothing = [] {};
      return MacNowPage{.text = text,
                        .scenes = MacNowSceneText::scenes(facts.shelves, text, animals, copy),
                        .controls = {model->get(), context.state<MacAgentNoticeHostState>().binding(),
                                     text.agentsWithCards(), copy},
                        .actions = {nothing, nothing, [](const Path&) {}, nothing},
                        .initiallyExpandedShelfIDs = open,
                        .initiallyExpandedNoticeShelfIDs = open};
    }
  };
  return {"Agents" + name, [=](AppLanguage language) { return Page{facts, open, {language}} | padding(24); }};
}

}  // namespace

std::vector<Sample> agentsSamples() {
  const std::string claudeSettings = R"({
  "model": "opus",
  "hooks": {
    "Stop": [{"hooks": [{"type": "command", "command": "notify-send done"}]}]
  }
}
)";
  const std::string codexHooks = R"({
  "hooks": {
    "SessionStart": [
      {
        "hooks": []
      },
      {
        "hooks": [
          {
            "type": "command",
            "command": "~/bin/log-session"
          }
        ]
      }
    ]
  }
}
)";
  Settings::PendingChange repeated = change(AgentKind::claudeCode, Action::connect, claudeSettings);
  repeated.isReconnect = repeated.isShownAgain = true;
  MacNowScreenText::Facts first = {
      .shelves = {{.row = row(AgentKind::claudeCode, AgentConnectionStatus::notConnected)},
                  {.row = row(AgentKind::codex, AgentConnectionStatus::unreadable)},
                  {.row = row(AgentKind::grok, AgentConnectionStatus::connected)}},
      .measurement = {MacNowModel::Measurement::Kind::measuring},
      .isUnassignedSearchIncomplete = false,
      .autoClean = MacNowAutoCleanState(),
      .now = now};
  first.shelves.back().row.isNoticeEnabled = first.shelves.back().row.isSpaceNoticeEnabled = false;
  return {page("", busy()),
          page(", all open", busy(), {"agent-claude-code", "unassigned"}),
          page(", first look", first),
          page(", none", {.now = now}),
          consent("to connect", repeated),
          consent("to disconnect", change(AgentKind::codex, Action::disconnect, codexHooks)),
          consent("for a new file", change(AgentKind::grok, Action::connect, std::nullopt)),
          settings("", std::nullopt),
          settings(" not saved", Notice{Notice::Kind::settingsNotSaved}),
          settings(" by hand", Notice{Notice::Kind::manualSnippet, AgentKind::antigravity,
                                      *connector.manualSnippet(AgentKind::antigravity)})};
}
