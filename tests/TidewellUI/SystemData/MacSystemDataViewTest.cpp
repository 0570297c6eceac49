#include <charconv>
#include <gmock/gmock.h>

#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/SystemData/MacSystemDataView.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "foundation/ChildProcess.h"
#include "testsupport/TestHome.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

using testing::ElementsAre;
using enum SystemDataPieceKind;
using enum SystemDataMeasurement::Kind;
using Phase = MacSystemDataModel::Phase;

namespace {

constexpr TidewellCopy copy = {AppLanguage::english};

struct Page {
  MacSystemDataFacts facts = {.phase = Phase::finished};
  std::vector<std::string> asked = {};
  ViewDriver driver{View(), {780, 1200}};

  std::function<void()> on(const char* name) {
    return [this, name] { asked.push_back(name); };
  }
  void show() {
    driver.show(
        MacSystemDataView{
            facts, {on("back"), on("measure again"), on("check"), on("measure"), on("settings")}, copy}
        | tidewellLook({.language = copy.language}));
  }
};

/// What `du` says of the files in a folder. The folders themselves take no room worth speaking of.
std::int64_t sizeByDu(const Path& folder) {
  const auto du =
      ChildProcess{.program = Path("/bin/sh"),
                   .arguments = {"-c", "find \"$0\" -type f -print0 | du -cB1 --files0-from=- | tail -n1",
                                 folder.bytes()}}
          .run();
  std::int64_t bytes = -1;
  if (du) std::from_chars(du->output.data(), du->output.data() + du->output.size(), bytes);
  return bytes;
}

}  // namespace

TEST(MacSystemDataView, SaysWhatDuSays) {
  const TestHome home;
  const TestFolder system;
  home.write(".cache/mozilla/page", std::string(300'000, 'x'));
  home.write(".cache/thumbnails/large/one.png", std::string(70'000, 'x'));
  home.write(".var/app/org.example.App/data/file", std::string(9'000, 'x'));
  home.write("VirtualBox VMs/Debian/disk.vdi", std::string(500'000, 'x'));
  const auto consent = std::make_shared<MacOtherAppDataConsent>();
  consent->isGranted = true;
  MacSystemDataModel model(std::make_shared<SystemDataBreakdownScanner>(home.path(), system.path()), consent);
  model.measure();
  ASSERT_TRUE(MainQueue::runUntil([&] { return *model.phase == Phase::finished; }));

  Page page = {.facts = {.phase = *model.phase, .pieces = *model.pieces}};
  page.show();
  const std::int64_t caches = sizeByDu(home / ".cache"), apps = sizeByDu(home / ".var"),
                     machines = sizeByDu(home / "VirtualBox VMs");
  const auto says = [&](const std::string& row, std::int64_t bytes, const std::string& action = "") {
    EXPECT_TRUE(page.driver.has(row + ", " + formattedByteCount(bytes, copy) + action))
        << row << ": " << bytes << "\n"
        << page.driver.readOut();
  };
  says("User caches", caches, ", This app can clear it");
  says("App containers", apps, ", How to do it yourself");
  says("Container and virtual machine data", machines, ", How to do it yourself");
  says("Measured", caches + apps + machines);
}

TEST(MacSystemDataView, UnfoldsARowAndLeadsToTheCheck) {
  Page page = {
      .facts = {.phase = Phase::finished, .pieces = {{.kind = userCaches, .measurement = {exact, 5}}}}};
  page.show();
  page.driver.press("User caches, 5 bytes, This app can clear it");
  page.driver.press("Run a check, User caches");
  page.driver.press("Measure again");
  page.facts.phase = Phase::measuring;
  page.show();
  EXPECT_TRUE(page.driver.has("Run a check, User caches")) << "it stays open";
  page.driver.press("Check Storage");
  page.driver.press("Back to Clean");
  EXPECT_THAT(page.asked, ElementsAre("check", "measure again", "check", "back"));
}

TEST(MacSystemDataView, TellsReadersWhenAMeasurementHasEnded) {
  Page page = {.facts = {.phase = Phase::measuring}};
  page.show();
  page.facts = {.phase = Phase::finished,
                .pieces = {{.kind = userCaches, .measurement = {exact, 5}},
                           {.kind = appContainers, .deferredOtherAppDataRootCount = 1}}};
  page.show();
  page.driver.press("Measure, App containers");
  page.facts.isMeasuringOtherAppData = true;
  page.show();
  EXPECT_FALSE(page.driver.has("Measure, App containers"));
  page.facts.isMeasuringOtherAppData = false;
  page.facts.pieces[1] = {.kind = appContainers, .measurement = {exact, 7}};
  page.show();
  page.driver.settle();
  EXPECT_THAT(page.driver.announced(), ElementsAre("Finished measuring.", "App containers 7 bytes"));
}
