/*
 * Puts a coordinator on a settings file in a temporary folder and checks which page it shows and
 * which launch request it hands out. A request travels through two settings keys: the store writes
 * a destination and an id, and the coordinator takes both out again. The tests share the rule that
 * a request is used up after one look, whether it was followed, overtaken by the user's own
 * navigation or unreadable.
 */
#include <gmock/gmock.h>

#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "TidewellUI/Wording/MacCheckDetailPage.h"
#include "testsupport/TestClock.h"
#include "testsupport/TestFolder.h"

using Destination = TidewellDashboardLaunchDestination;
namespace requests = TidewellDashboardLaunchRequestStore;

namespace {

struct DashboardNavigationTest : testing::Test {
  TestFolder folder;
  Settings settings{folder / "settings.json"};
  MacDashboardCoordinator coordinator{settings};

  // Both keys have to be gone, since one left behind would still be half a request.
  bool isSettled() const {
    return !settings.text(requests::destinationKey) && !settings.text(requests::requestIDKey);
  }
};

}  // namespace

TEST_F(DashboardNavigationTest, ShowsDetailsOverTheCleanSectionAlone) {
  coordinator.select(MacDashboardSection::reviewEvidence);
  coordinator.openCheckDetail(MacCheckDetailPage::trash);
  EXPECT_EQ(*coordinator.selectedSection, MacDashboardSection::dashboard);
  EXPECT_EQ(*coordinator.checkDetail, MacCheckDetailRoute(MacCheckDetailPage::trash));
  // The dashboard is selected already, so this shows that selecting the same section again still
  // closes the details.
  coordinator.select(MacDashboardSection::dashboard);
  EXPECT_EQ(*coordinator.checkDetail, std::nullopt);
  coordinator.openCheckDetail(MacCheckBundle::appCaches);
  coordinator.showSettings();
  EXPECT_EQ(*coordinator.selectedSection, MacDashboardSection::settings);
  EXPECT_EQ(*coordinator.checkDetail, std::nullopt);
}

TEST_F(DashboardNavigationTest, TakesALaunchRequestOnce) {
  const TestClock clock(Date::fromUnixSeconds(1'700'000'000));
  const std::string id = requests::save(Destination::cleanupReview, settings);
  EXPECT_THAT(id, testing::MatchesRegex("1700000000\\.0-[0-9A-F-]{36}"));
  // The clock stands still, so the two ids share their time and differ in the part after it. The
  // second request replaces the first, which is why only one can be taken below.
  EXPECT_NE(requests::save(Destination::cleanupReview, settings), id);
  EXPECT_EQ(coordinator.takePendingLaunchDestination(), Destination::cleanupReview);
  EXPECT_EQ(coordinator.takePendingLaunchDestination(), std::nullopt);
  EXPECT_TRUE(isSettled());

  requests::save(Destination::dashboard, settings);
  coordinator.showSettings();
  EXPECT_TRUE(isSettled()) << "it would lead elsewhere";
}

TEST_F(DashboardNavigationTest, ClearsUpRequestsThatMakeNoSense) {
  struct Case {
    const char* destination;
    const char* id;
    std::optional<Destination> taken;
  };
  // An unknown destination with an id still leads to the dashboard, but without a usable id even a
  // known destination leads nowhere.
  const Case cases[] = {{"settings", "x", Destination::dashboard},
                        {"dashboard", "", std::nullopt},
                        {"dashboard", nullptr, std::nullopt}};
  for (const auto& [destination, id, taken] : cases) {
    settings.set(requests::destinationKey, destination);
    if (id) settings.set(requests::requestIDKey, id);
    EXPECT_EQ(coordinator.takePendingLaunchDestination(), taken) << destination;
    EXPECT_TRUE(isSettled());
  }
}
