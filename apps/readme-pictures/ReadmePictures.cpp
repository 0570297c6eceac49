/*
 * Walks through the program's window in a fixed order and saves three pictures on the way: the
 * check, the other data in dark, and the Trash. The fixture first fills a made-up home folder and
 * its settings, then builds the dashboard and a driver over it. The test presses buttons by their
 * English labels and waits for a label that shows a step is done before it saves. Each step relies
 * on the one before.
 */
#include <gtest/gtest.h>

#include "TidewellUI/Agents/MacAgentNoticeSettingsModel.h"
#include "TidewellUI/Agents/MacNowModel.h"
#include "TidewellUI/Dashboard/MacCleanerDashboardView.h"
#include "TidewellUI/Design/TidewellTheme.h"
#include "desktop/TestDesktop.h"
#include "foundation/HostFolders.h"
#include "testsupport/TestHome.h"
#include "views/ViewDriver.h"

// Uses Pebblo as a person would, and saves what its window shows for README.md. It starts like a test, so it
// never sees the home folder of whoever runs it.

namespace {

struct MadeUpHome : TestHome {
  MadeUpHome() {
    // Sizes are in millions of bytes, while the labels in the test fit units of 2^30. The first
    // seven add up to 4102, and 4,102,000,000 / 2^30 is 3.82, the amount on the button the test
    // presses. Changing one of them means changing that label.
    constexpr std::pair<std::string_view, int> filesWithMegabytes[] = {
        {".cache/mozilla/firefox/entries", 1284},
        {".cache/chromium/Default/entries", 932},
        {".cache/thumbnails/large/all", 203},
        {".config/obs-studio/logs/recording.txt", 11},
        {".cache/pip/http-v2/all", 743},
        {".npm/_cacache/content-v2/all", 611},
        {".gradle/caches/modules-2/all", 318},
        {".cache/JetBrains/IntelliJIdea/index", 420},
        {".local/share/containers/storage/layer", 384},
        {".local/share/gnome-boxes/images/disk", 270},
        {"Downloads/debian-live.iso", 640},
        {"Movies/Holiday.mkv", 512},
        {"Documents/Holiday.mkv", 512},
    };
    for (const auto& [name, megabytes] : filesWithMegabytes) reserve(name, megabytes * 1'000'000L);
    // Comes after the files, as making them would renew the folder's time. The age is 35 days in
    // seconds.
    setModified(path(), Date::now() - 35 * 86'400.0);
    // The test finds buttons by their English labels.
    Settings::standard().set(appLanguageStorageKey, "en");
    Settings::standard().set(OnboardingCoversSeen::storageKey, "welcome,clean,agents,history,settings");
  }
};

/// As in an installed program: the agents' page needs the tool that lies beside it.
MacCleanerDashboardDependencies models() {
  auto models = MacCleanerDashboardDependencies::live(true);
  models.agentNotice =
      std::make_shared<MacAgentNoticeSettingsModel>(MacAgentNoticeSettingsModel::Dependencies{
          .connector =
              AgentHookConnector(Path("/usr/lib/pebblo/Pebblo.app/Contents/Helpers/tidewell-notice")),
          .storage = {*NoticeStorage::defaultDirectory()},
          .home = HostFolders().home()});
  // Has to follow the assignment above, or it would be given the notice model that live(true)
  // made.
  models.now = MacNowModel::live(models.agentNotice);
  return models;
}

class ReadmePictures : public testing::Test {
 protected:
  // Runs the main queue until the label appears. On failure it prints what the window shows
  // instead.
  void waitFor(const std::string& label) {
    ASSERT_TRUE(MainQueue::runUntil([&] { return driver_.has(label); })) << label << driver_.readOut();
  }
  void press(const std::string& label) {
    waitFor(label);
    driver_.press(label);
  }
  void save(const std::string& name, TidewellAppearanceMode mode = TidewellAppearanceMode::light) {
    // Set on every call, so the picture after the dark one is light again.
    Settings::standard().set(appearanceModeStorageKey, std::string(rawValue(mode)));
    driver_.leave();
    // The condition never holds, so this always runs for the full limit of 2.
    MainQueue::runUntil([] { return false; }, 2);  // Until all bars have grown to their length.
    driver_.savePicture(PICTURES "/" + name + ".png", 1);
  }

  // The order matters: files and settings must exist before the models read them, and the driver's
  // view points to the dashboard, so it is made after it and destroyed before it.
  const MadeUpHome home_;
  const TestDesktop desktop_;
  MacDashboard dashboard_{models()};
  ViewDriver driver_{MacCleanerDashboardView{&dashboard_}, {1080, 820}};
};

}  // namespace

TEST_F(ReadmePictures, ShowPebbloAsItIs) {
  press("Check Storage");
  waitFor("Check again");
  save("check");

  press("What else takes up space?");
  waitFor("How to read these numbers");
  save("other-data", TidewellAppearanceMode::dark);

  press("Clean");
  press("Move 3.82 GB to Trash");
  press("Move Selected to Trash");
  waitFor("Undo");
  press("Trash");
  // 1,284,000,000 / 2^30 is 1.196, shown as 1.2.
  waitFor("mozilla (Firefox), 1.2 GB");
  save("trash");
}
