#include "TidewellUI/AutoClean/MacAutoCleanSettingsModel.h"

#include <algorithm>
#include <fmt/format.h>

#include "AutoClean/AutoCleanSchedule.h"
#include "AutoClean/TrashLedger.h"
#include "foundation/FileStatus.h"
#include "foundation/HostFolders.h"
#include "foundation/Log.h"

namespace {

const Log settingsLog("AutoCleanSettings");

}  // namespace

MacAutoCleanTrashTally MacAutoCleanTrashTally::of(const std::vector<TrashLedgerEntry>& ledger) {
  MacAutoCleanTrashTally tally;
  for (const TrashLedgerEntry& entry : ledger) {
    const std::int64_t size = std::max<std::int64_t>(entry.sizeBytes, 0);
    ++(entry.isLeftToUser ? tally.leftCount : tally.willEmptyCount);
    std::int64_t& bytes = entry.isLeftToUser ? tally.leftBytes : tally.willEmptyBytes;
    bytes = saturatingSum(bytes, size);
  }
  return tally;
}

MacAutoCleanSettingsModel::MacAutoCleanSettingsModel(AutoCleanRunner runner) : runner_(std::move(runner)) {
  reload();
}

void MacAutoCleanSettingsModel::reload() {
  const auto storedConfig = runner_.store.loadConfig();
  const auto storedState = runner_.store.loadState();
  isConfigUnreadable = !storedConfig;
  isStateUnreadable = storedConfig && !storedState;
  config = storedConfig.value_or(AutoCleanConfig());
  state = storedState.value_or(AutoCleanState());
}

void MacAutoCleanSettingsModel::refresh() {
  reload();
  if (housekeeping_.isRunning()) return;
  housekeeping_.start(
      [runner = runner_] {
        const auto refreshed = runner.refreshWorkingFolders();
        runner.pruneLedger();
        return !refreshed && refreshed.error().cause.isOfFullDisk() && !runner.spareRoom().isLeft();
      },
      [this](bool isFull) {
        isDiskFull = isFull;
        reload();
      });
}

std::optional<Date> MacAutoCleanSettingsModel::nextCheckDate() const {
  if (*isConfigUnreadable || *isStateUnreadable) return std::nullopt;
  const Date now = Date::now();
  const auto next = AutoCleanSchedule::nextCheck(*config, *state, now);
  return next > now ? next : std::nullopt;
}

std::vector<AutoCleanTargetKind> MacAutoCleanSettingsModel::offeredKinds() {
  std::vector<AutoCleanTargetKind> kinds = {AutoCleanTargetKind::workspaceBuildOutput};
  if (FileStatus::of(HostFolders().home() / "Library/Developer/Xcode/DerivedData"))
    kinds.push_back(AutoCleanTargetKind::xcodeDerivedData);
  return kinds;
}

bool MacAutoCleanSettingsModel::canEditSettings() const {
  return !*isConfigUnreadable && !*isStateUnreadable && !isPreparingEnable() && !*pendingEnable_
         && !*deleteImmediatelyHost_;
}

bool MacAutoCleanSettingsModel::canToggle() const {
  // It can be turned off even when its state is damaged.
  return !isPreparingEnable() && !*pendingEnable_ && !*deleteImmediatelyHost_ && !*isConfigUnreadable
         && (config->isEnabled || !*isStateUnreadable);
}

// Turning it on and off

void MacAutoCleanSettingsModel::beginEnable(const Uuid& host) {
  if (config->isEnabled || !canToggle()) return;
  enableHost_ = host;
  preparePreview(*config);
}

void MacAutoCleanSettingsModel::preparePreview(const AutoCleanConfig& previewed) {
  preparing_.start([runner = runner_, previewed] { return runner.preview(previewed); },
                   [this, previewed](AutoCleanPreview preview) {
                     changed();
                     pendingEnable_ =
                         MacAutoCleanEnableContent{Uuid::random(), std::move(preview), previewed};
                   });
  changed();
}

std::optional<MacAutoCleanEnableContent> MacAutoCleanSettingsModel::enableContent(const Uuid& host) const {
  return enableHost_ == host ? *pendingEnable_ : std::nullopt;
}

void MacAutoCleanSettingsModel::confirmEnable() {
  if (!*pendingEnable_) return;
  const AutoCleanConfig agreed = (*pendingEnable_)->config;
  pendingEnable_ = std::nullopt;
  auto stored = runner_.store.loadConfig();
  if (!stored || runner_.store.hasUnreadableFile()) {
    enableHost_ = std::nullopt;
    return failUnreadable("enable: read");
  }
  if (*stored != agreed) {
    // Somebody changed the settings meanwhile, so this isn't what the user agreed to. They are asked anew.
    reload();
    return preparePreview(*stored);
  }
  enableHost_ = std::nullopt;
  auto saved = runner_.store.updateState([](AutoCleanState& before) {
    before.lastRunStartedAt = Date::now();
    before.ledger = TrashLedger::handedToUser(std::move(before.ledger));
    return true;
  });
  if (saved) {
    stored->isEnabled = true;
    saved = runner_.store.saveConfig(*stored);
  }
  finishChange(saved, "enable");
}

void MacAutoCleanSettingsModel::cancelEnable() {
  preparing_.cancel();
  pendingEnable_ = std::nullopt;
  enableHost_ = std::nullopt;
}

void MacAutoCleanSettingsModel::disable() {
  auto stored = runner_.store.loadConfig();
  if (!stored) return failUnreadable("disable: read");
  stored->isEnabled = false;
  const auto saved = runner_.store.saveConfig(*stored);
  if (saved) {
    const auto handedOver = runner_.store.updateState([](AutoCleanState& before) {
      before.ledger = TrashLedger::handedToUser(std::move(before.ledger));
      return true;
    });
    // It's off already: what is in the Trash stays there either way.
    if (!handedOver)
      settingsLog.error(fmt::format("auto-clean settings save failed at disable: leave ledger to user ({})",
                                    handedOver.error().text()));
  }
  finishChange(saved, "disable");
}

void MacAutoCleanSettingsModel::finishChange(const std::expected<void, AutoCleanStoreError>& saved,
                                             std::string_view step) {
  if (!saved)
    settingsLog.error(fmt::format("auto-clean settings save failed at {} ({}); showing stored values", step,
                                  saved.error().text()));
  hasSaveFailure = !saved;
  reload();
  if (saved && onConfigChanged) onConfigChanged();
}

void MacAutoCleanSettingsModel::failUnreadable(std::string_view step) {
  settingsLog.error(fmt::format(
      "auto-clean settings save failed at {}: stored file unreadable; showing stored values", step));
  hasSaveFailure = true;
  reload();
}

// Single settings

void MacAutoCleanSettingsModel::changeConfig(const std::function<void(AutoCleanConfig&)>& change) {
  if (!canEditSettings()) return;
  // What is stored may have changed since it was shown.
  auto stored = runner_.store.loadConfig();
  if (!stored) return;
  change(*stored);
  finishChange(runner_.store.saveConfig(*stored), "update setting");
}

void MacAutoCleanSettingsModel::setKind(AutoCleanTargetKind kind, bool isEnabled) {
  changeConfig([&](AutoCleanConfig& changed) {
    if (isEnabled) {
      changed.enabledKinds.insert(kind);
    } else {
      changed.enabledKinds.erase(kind);
    }
  });
}

void MacAutoCleanSettingsModel::setStaleAfterDays(std::int64_t days) {
  changeConfig([&](AutoCleanConfig& changed) {
    changed.staleAfterDays =
        std::clamp(days, AutoCleanConfig::leastStaleAfterDays, AutoCleanConfig::mostStaleAfterDays);
  });
}

void MacAutoCleanSettingsModel::setCheckTime(int hour, int minute) {
  changeConfig([&](AutoCleanConfig& changed) {
    changed.checkHour = hour;
    changed.checkMinute = minute;
  });
}

void MacAutoCleanSettingsModel::setDisposal(AutoCleanDisposal disposal, const Uuid& host) {
  if (!canEditSettings() || disposal == config->disposal) return;
  if (disposal == AutoCleanDisposal::deleteImmediately) {
    deleteImmediatelyHost_ = host;
  } else {
    changeConfig([&](AutoCleanConfig& changed) { changed.disposal = disposal; });
  }
}

void MacAutoCleanSettingsModel::confirmDeleteImmediately() {
  if (!*deleteImmediatelyHost_) return;
  deleteImmediatelyHost_ = std::nullopt;
  changeConfig([](AutoCleanConfig& changed) { changed.disposal = AutoCleanDisposal::deleteImmediately; });
}

void MacAutoCleanSettingsModel::cancelDeleteImmediately() {
  deleteImmediatelyHost_ = std::nullopt;
}

void MacAutoCleanSettingsModel::setFolder(const std::string& path, bool isExcluded) {
  changeConfig([&](AutoCleanConfig& changed) {
    if (isExcluded) {
      changed.excludedWorkingFolders.insert(path);
    } else {
      changed.excludedWorkingFolders.erase(path);
    }
  });
  refresh();  // What was moved from there isn't emptied any more.
}

void MacAutoCleanSettingsModel::releaseConfirmations(const Uuid& host) {
  if (enableHost_ == host) cancelEnable();
  if (*deleteImmediatelyHost_ == host) cancelDeleteImmediately();
}
