#include <filesystem>
#include <gmock/gmock.h>
#include <thread>

#include "TestSession.h"
#include "TidewellUI/Session/TidewellLaunchScanProbe.h"

namespace {

class LaunchScanProbe : public testing::Test {
 protected:
  ~LaunchScanProbe() override { setVariables(nullptr, nullptr); }

  static void setVariables(const char* root, const char* report) {
    root ? setenv(TidewellLaunchScanProbe::rootVariable, root, 1)
         : unsetenv(TidewellLaunchScanProbe::rootVariable);
    report ? setenv(TidewellLaunchScanProbe::reportVariable, report, 1)
           : unsetenv(TidewellLaunchScanProbe::reportVariable);
  }
};

}  // namespace

TEST_F(LaunchScanProbe, OnlyRunsWithAFolderAndAPlaceForItsReportBesideIt) {
  const TestFolder folder;
  folder.makeFolder("root/below");
  folder.write("file");
  const std::string top = folder.path().bytes();
  EXPECT_FALSE(TidewellLaunchScanProbe::configuration());
  setVariables((top + "/root").c_str(), nullptr);
  EXPECT_FALSE(TidewellLaunchScanProbe::configuration());

  const std::pair<std::string, std::string> unfit[] = {
      {top + "/file", top + "/report.json"},
      {top + "/missing", top + "/report.json"},
      {top + "/root", top + "/root/report.json"},
      {top + "/root/below", top + "/report.json"},
      {top + "/root", top + "/none/report.json"},
      {top + "/root", top + "/report.txt"},
      {top + "/root", top + "/report.JSON"},
      {top + "/root", top + "/.json"},
      {"root", "report.json"},
  };
  std::filesystem::current_path(top);
  for (const auto& [root, report] : unfit) {
    setVariables(root.c_str(), report.c_str());
    EXPECT_FALSE(TidewellLaunchScanProbe::configuration()) << root << " " << report;
  }
  setVariables((top + "/root/").c_str(), (top + "/root/../report.json").c_str());
  EXPECT_EQ(TidewellLaunchScanProbe::configuration(),
            (TidewellLaunchScanProbe::Configuration{folder / "root", folder / "report.json"}));
  std::filesystem::current_path("/");
}

TEST_F(LaunchScanProbe, ScansThatFolderAndReportsOnce) {
  TestSession<> session;
  TestClock clock;
  const Path folder = session.home / "probe";
  session.home.write("probe/root/Library/Caches/editor/one");
  setModified(folder / "root", {700'000'000});
  const TidewellLaunchScanProbe::Configuration configuration = {folder / "root", folder / "report.json"};
  const auto run = [&] {
    bool isDone = false;
    [](bool* done, auto model, auto probe) -> Task {
      co_await TidewellLaunchScanProbe::run(model, probe);
      *done = true;
    }(&isDone, session.model, configuration);
    for (int turn = 0; turn < 400 && !isDone; ++turn) {
      clock.pass(0.05);
      std::this_thread::sleep_for(std::chrono::milliseconds(5));  // The scan has a thread of its own.
    }
    return isDone;
  };
  ASSERT_TRUE(run());
  const std::string report = contentOf(configuration.reportURL);
  EXPECT_EQ(report, "{\n  \"candidateCount\": 1,\n  \"didCompleteScan\": true,\n  \"observedPhase\": \"ready\",\n"
                    "  \"scannedRootPath\": \"" + (folder / "root").bytes() + "\",\n  \"skippedItemCount\": "
                + std::to_string(session.report().skippedItems.size()) + ",\n"
                    "  \"wasCancelled\": false\n}");
  session.home.write("probe/root/Library/Caches/other/two");
  ASSERT_TRUE(run());
  EXPECT_EQ(contentOf(configuration.reportURL), report);
}
