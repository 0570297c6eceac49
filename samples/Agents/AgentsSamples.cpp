#include "samples/Agents/AgentsSamples.h"

#include "AgentSpaceNotice/Connector/AgentHookDocument.h"
#include "TidewellUI/Agents/MacAgentNoticeConsent.h"
#include "TidewellUI/Agents/MacAgentNoticeSettingsGroups.h"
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

/// What agents are told, with a message.
Sample settings(const std::string& name, const std::optional<Notice>& notice) {
  struct Page {
    std::optional<Notice> notice;
    TidewellCopy copy;

    View body(ViewContext& context) const {
      const auto model = context.lazyState<std::shared_ptr<Settings>>([&] {
        auto made = std::make_shared<Settings>(Settings::Dependencies{
            .connector = connector, .storage = {SampleCheck::home}, .home = SampleCheck::home});
        made->notice = notice;
        return made;
      });
      context.observe(**model);
      const auto host = context.state<MacAgentNoticeHostState>();
      return vstack({.alignment = Alignment::leading, .spacing = 16},
                    MacAgentNoticeSettingsGroups{{model->get(), host.binding(), {}, copy}});
    }
  };
  return {"Agents, settings" + name, [notice](AppLanguage language) {
            return Page{notice, {language}} | frame({.maxWidth = 700});
          }};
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
  return {consent("to connect", repeated),
          consent("to disconnect", change(AgentKind::codex, Action::disconnect, codexHooks)),
          consent("for a new file", change(AgentKind::grok, Action::connect, std::nullopt)),
          settings("", std::nullopt),
          settings(" not saved", Notice{Notice::Kind::settingsNotSaved}),
          settings(" by hand", Notice{Notice::Kind::manualSnippet, AgentKind::antigravity,
                                      *connector.manualSnippet(AgentKind::antigravity)})};
}
