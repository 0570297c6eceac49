#include "TidewellUI/Agents/MacAgentNoticeSettingsModel.h"

#include <algorithm>
#include <cmath>

#include "TidewellUI/Agents/RecentNotices.h"
#include "foundation/FileStatus.h"
#include "foundation/HostFolders.h"
#include "propertylist/Bundle.h"

namespace {

using Model = MacAgentNoticeSettingsModel;
using Action = AgentHookPlan::Action;
using enum AgentHookConnectorError;

constexpr std::int64_t gigabyte = 1'000'000'000;

std::int64_t inGigabytes(std::int64_t bytes) {
  return std::llround(static_cast<double>(bytes) / gigabyte);
}

std::int64_t clamped(std::int64_t gigabytes, Model::Range range) {
  return std::clamp<std::int64_t>(gigabytes, range.least, range.most);
}

/// When each agent last called the tool, as far as that was within a day.
std::map<AgentKind, Date> lastCalls(const std::vector<SessionTrace>& traces, Date now) {
  constexpr double day = 86'400;
  std::map<AgentKind, Date> calls;
  for (const SessionTrace& trace : traces) {
    if (now - trace.lastSeen > day) continue;
    Date& latest = calls.try_emplace(trace.agent, trace.lastSeen).first->second;
    latest = std::max(latest, trace.lastSeen);
  }
  return calls;
}

Model::AgentRow withSwitches(Model::AgentRow row, const NoticeConfig& config) {
  row.isSpaceNoticeEnabled = config.isEnabled;
  row.isNoticeEnabled = config.isEnabled || config.isMemoryNoticeEnabled;
  return row;
}

}  // namespace

std::shared_ptr<Model> Model::live() {
  const Path tool = Bundle::main().path() / "Contents/Helpers/tidewell-notice";
  const auto state = NoticeStorage::defaultDirectory();
  if (!isExecutableFile(tool) || !state) return nullptr;
  return std::make_shared<Model>(Dependencies{
      .connector = AgentHookConnector(tool), .storage = {*state, true}, .home = HostFolders().home()});
}

Model::MacAgentNoticeSettingsModel(Dependencies dependencies)
    : config(this, dependencies.storage.loadConfig()), dependencies_(std::move(dependencies)) {}

Model::DisplayStatus Model::AgentRow::displayStatus() const {
  switch (status) {
    case AgentConnectionStatus::connected:
      if (lastCalled) return DisplayStatus::connected;
      return isNoticeEnabled ? DisplayStatus::hookAddedNotCalled : DisplayStatus::hookAddedWhileNoticesOff;
    case AgentConnectionStatus::broken:
      return DisplayStatus::broken;
    case AgentConnectionStatus::unreadable:
      return DisplayStatus::unreadable;
    case AgentConnectionStatus::notInstalled:
    case AgentConnectionStatus::notConnected:
      break;
  }
  return DisplayStatus::notConnected;
}

Model::RowAction Model::AgentRow::rowAction() const {
  if (status == AgentConnectionStatus::connected) return RowAction::disconnect;
  return status == AgentConnectionStatus::broken ? RowAction::reconnect : RowAction::connect;
}

void Model::reload() {
  const NoticeState state = dependencies_.storage.loadState().value_or(NoticeState());
  readConfig();
  const auto calls = lastCalls(state.traces, Date::now());
  std::vector<AgentRow> found;
  for (const AgentKind agent : allCases<AgentKind>()) {
    const AgentConnectionStatus status =
        dependencies_.connector.status(AgentHookTarget(agent, dependencies_.home));
    if (status == AgentConnectionStatus::notInstalled) continue;
    AgentRow row = {.agent = agent, .status = status};
    if (const auto call = calls.find(agent); call != calls.end()) row.lastCalled = call->second;
    found.push_back(withSwitches(std::move(row), *config));
  }
  rows = std::move(found);
  showNotices();
}

/// Settings that were damaged since stay as they were read, and the next change writes them anew.
void Model::readConfig() {
  if (auto stored = dependencies_.storage.loadConfigIfReadable()) config = *std::move(stored);
}

void Model::showNotices() {
  // One at a time: each would wait for a disk that doesn't answer.
  hasNewNotices_ = comparing_.isRunning();
  if (hasNewNotices_) return;
  comparing_.start(
      [storage = dependencies_.storage, freeSpace = dependencies_.freeSpace] {
        return recentNoticeLines(storage.loadRecords(), freeSpace);
      },
      [this](std::vector<NoticeLine> lines) {
        recentNotices = std::move(lines);
        if (hasNewNotices_) showNotices();
      });
}

// Connecting

void Model::connect(AgentKind agent, Uuid host) {
  notice = std::nullopt;
  prepare({Action::connect, agent, host});
}

void Model::disconnect(AgentKind agent, Uuid host) {
  notice = std::nullopt;
  prepare({Action::disconnect, agent, host});
}

void Model::prepare(const Request& request) {
  const AgentHookTarget target(request.agent, dependencies_.home);
  const bool isConnecting = request.action == Action::connect;
  auto plan = isConnecting ? dependencies_.connector.planConnect(target)
                           : dependencies_.connector.planDisconnect(target);
  if (!plan) {
    notice = explanation(plan.error(), request);
  } else if (!plan->writesFile()) {
    reload();  // The file is already as the user wants it.
  } else {
    const auto row = std::ranges::find(*rows, request.agent, &AgentRow::agent);
    const bool isBroken = row != rows->end() && row->status == AgentConnectionStatus::broken;
    pendingChange = PendingChange{.id = Uuid::random(),
                                  .host = request.host,
                                  .plan = *std::move(plan),
                                  .isReconnect = isConnecting && isBroken,
                                  .isShownAgain = request.isRepeated};
  }
}

Model::Notice Model::explanation(AgentHookConnectorError error, const Request& request) const {
  switch (error) {
    case unparsable:
    case unexpectedShape: {
      if (request.action == Action::disconnect) return {Notice::Kind::removeByHand, request.agent};
      auto snippet = dependencies_.connector.manualSnippet(request.agent);
      if (!snippet) return explanation(snippet.error());
      return {Notice::Kind::manualSnippet, request.agent, *std::move(snippet)};
    }
    case handEditedEntry:
      return {Notice::Kind::handEditedEntry, request.agent};
    default:
      return explanation(error);
  }
}

Model::Notice Model::explanation(AgentHookConnectorError error) {
  return {error == unsuitableAppLocation ? Notice::Kind::moveAppFirst : Notice::Kind::failed};
}

std::optional<Model::PendingChange> Model::pendingChangeOf(Uuid host) const {
  return *pendingChange && (*pendingChange)->host == host ? *pendingChange : std::nullopt;
}

void Model::confirmPendingChange(Uuid id) {
  if (!*pendingChange || (*pendingChange)->id != id) return;
  const PendingChange change = **pendingChange;
  pendingChange = std::nullopt;
  const auto applied = AgentHookConnector::apply(change.plan);
  reload();
  if (applied) return;
  if (applied.error() == changedSincePlanned) {
    prepare({change.plan.action, change.plan.target.agent, change.host, true});
  } else {
    notice = Notice{Notice::Kind::failed};
  }
}

void Model::cancelPendingChange(Uuid id) {
  if (*pendingChange && (*pendingChange)->id == id) pendingChange = std::nullopt;
}

void Model::cancelPendingChangeOf(Uuid host) {
  if (pendingChangeOf(host)) pendingChange = std::nullopt;
}

std::optional<std::string> Model::agentInstructionText() {
  auto text = dependencies_.connector.agentInstructionText();
  if (text) return *std::move(text);
  notice = explanation(text.error());
  return std::nullopt;
}

// What agents are told

void Model::setSpaceNoticeEnabled(bool isEnabled) {
  NoticeConfig changed = *config;
  changed.isEnabled = isEnabled;
  save(changed);
}

void Model::setMemoryNoticeEnabled(bool isEnabled) {
  NoticeConfig changed = *config;
  changed.isMemoryNoticeEnabled = isEnabled;
  save(changed);
}

void Model::setThresholds(std::int64_t caution, std::int64_t low) {
  NoticeConfig changed = *config;
  changed.thresholds =
      NoticeThresholds(clamped(caution, cautionRange) * gigabyte, clamped(low, lowRange) * gigabyte);
  save(changed);
}

std::int64_t Model::cautionGigabytes() const {
  return inGigabytes(config->thresholds.cautionBytes);
}

std::int64_t Model::lowGigabytes() const {
  return inGigabytes(config->thresholds.lowBytes);
}

void Model::save(const NoticeConfig& changed) {
  const bool isSaved = dependencies_.storage.saveConfig(changed).has_value();
  if (!isSaved) {
    notice = Notice{Notice::Kind::settingsNotSaved};
  } else if (*notice && (*notice)->kind == Notice::Kind::settingsNotSaved) {
    notice = std::nullopt;
  }
  readConfig();  // The page shows what holds, also after a failure.
  for (AgentRow& row : rows.edit()) row = withSwitches(std::move(row), *config);
}
