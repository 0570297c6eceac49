#include "samples/AutoClean/AutoCleanSamples.h"

#include "TidewellUI/AutoClean/MacAutoCleanConsentSheet.h"
#include "TidewellUI/AutoClean/MacAutoCleanSettingsSection.h"
#include "foundation/Files.h"
#include "foundation/HostFolders.h"

namespace {

constexpr std::int64_t gigabyte = 1'000'000'000;
constexpr Date lastCheck = {800'000'000};

/// The settings with something stored, in a folder that's empty otherwise.
View section(AppLanguage language, const AutoCleanConfig& config, const AutoCleanState& state) {
  const Path folder = HostFolders::temporary() / "sample-cleanup";
  static MacLoginItemModel loginItem(LoginItem("sample", "Sample", folder));
  const AutoCleanStore store = {folder};
  static_cast<void>(store.saveConfig(config));
  static_cast<void>(store.updateState([&](AutoCleanState& stored) {
    stored = state;
    return true;
  }));
  static MacAutoCleanSettingsModel model(
      {.store = store, .auditStore = CleanupAuditStore(folder / "history")});
  model.refresh();
  return MacAutoCleanSettingsSection{&model, &loginItem, {language}};
}

View damagedSection(AppLanguage language) {
  const AutoCleanStore store = {HostFolders::temporary() / "sample-damaged-cleanup"};
  static_cast<void>(files::makeFolders(store.directory));
  static_cast<void>(files::write(store.configFile(), "{"));
  static MacAutoCleanSettingsModel model(
      {.store = store, .auditStore = CleanupAuditStore(store.directory / "history")});
  return MacAutoCleanSettingsSection{&model, nullptr, {language}};
}

AutoCleanState afterRun() {
  return {.lastRunStartedAt = lastCheck,
          .lastSummary = AutoCleanRunSummary{.finishedAt = lastCheck,
                                             .trashedCount = 4,
                                             .trashedBytes = 3 * gigabyte,
                                             .purgedCount = 1,
                                             .purgedBytes = gigabyte / 2,
                                             .skippedCount = 2,
                                             .readLatelyCount = 20,
                                             .postponedCount = 300,
                                             .couldNotPurgeTrash = true},
          .workingFolders = {{HostFolders::temporary().bytes(), lastCheck}},
          .ledger = {{.sizeBytes = 3 * gigabyte, .isOnlyOutput = true},
                     {.sizeBytes = gigabyte, .isLeftToUser = true}}};
}

View consent(AppLanguage language, AutoCleanDisposal disposal) {
  const auto builds = AutoCleanTargetKind::workspaceBuildOutput;
  return MacAutoCleanConsentSheet{{.preview = {.countByKind = {{builds, 12}},
                                               .bytesByKind = {{builds, 7 * gigabyte}},
                                               .skipped = {{AutoCleanSkipReason::gitDidNotAnswer, 3},
                                                           {AutoCleanSkipReason::readLately, 20}},
                                               .knownWorkingFolderCount = 5},
                                   .config = {.disposal = disposal}},
                                  {language},
                                  [] {},
                                  [] {}};
}

}  // namespace

std::vector<Sample> autoCleanSamples() {
  return {
      {"Daily cleanup",
       [](AppLanguage language) { return section(language, {.isEnabled = true}, afterRun()); }},
      {"Daily cleanup, off",
       [](AppLanguage language) { return section(language, {.enabledKinds = {}}, {}); }},
      {"Daily cleanup, with damaged settings", damagedSection},
      {"Consent to daily cleanup",
       [](AppLanguage language) { return consent(language, AutoCleanDisposal::trashThenPurge); }},
      {"Consent to deletion",
       [](AppLanguage language) { return consent(language, AutoCleanDisposal::deleteImmediately); }},
  };
}
