#include "samples/Settings/SettingsSamples.h"

#include "TidewellUI/Settings/ScanOptionsSection.h"
#include "foundation/HostFolders.h"

namespace {

/// Over a store that keeps nothing on the disk.
View scanOptions(AppLanguage language) {
  static Settings settings(HostFolders::temporary() / "sample-settings.json");
  static CustomScanFolderStore store(settings);
  const TidewellCopy copy{language};
  const std::string home = HostFolders().home().bytes();
  store.folders = {{.id = *Uuid::parse("00000000-0000-0000-0000-000000000001"),
                    .displayName = "Projects",
                    .fallbackPath = home + "/Projects"},
                   {.id = *Uuid::parse("00000000-0000-0000-0000-000000000002"),
                    .displayName = "Backup",
                    .fallbackPath = home + "/Library/Application Support/MobileSync/Backup"}};
  store.lastErrorMessage = copy.deviceFolderNotAllowedMessage();
  return ScanOptionsSection{
      .folders = &store, .copy = copy, .onScopeChange = [] {}, .onReveal = [](const Path&) {}};
}

}  // namespace

std::vector<Sample> settingsSamples() {
  return {{"Custom folders", scanOptions}};
}
