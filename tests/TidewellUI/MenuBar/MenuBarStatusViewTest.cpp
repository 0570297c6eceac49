#include <atomic>
#include <gtest/gtest.h>

#include "TidewellUI/MenuBar/TidewellMenuBarStatusView.h"
#include "testsupport/TestHome.h"
#include "views/ViewDriver.h"

TEST(MenuBarStatusView, LeadsIntoTheProgramAndOutOfIt) {
  const TestHome home;
  Settings::standard().set("tidewell.language", "en");
  std::atomic<int> captures = 0;
  int opened = 0, quit = 0;
  const auto model =
      std::make_shared<TidewellMenuBarStatusModel>(TidewellMenuBarStatusModel::Options{.capture = [&] {
        ++captures;
        return TidewellMenuBarStatusSnapshot{.diskTotalBytes = 2048, .diskFreeBytes = 1024};
      }});
  ViewDriver driver(
      TidewellMenuBarStatusView{
          .model = model.get(), .onOpenDashboard = [&] { ++opened; }, .onQuit = [&] { ++quit; }},
      TidewellMenuBarStatusView::popoverContentSize);
  EXPECT_TRUE(MainQueue::runUntil([&] { return captures == 2; })) << "whoever opens it sees fresh figures";
  EXPECT_TRUE(driver.has("Free space 1 KB, 1 KB of 2 KB used")) << driver.readOut();
  driver.press("Check Storage…");
  driver.press("Open Pebblo");
  EXPECT_EQ(opened, 2);
  driver.key("Ctrl+Q");
  driver.press("Quit");
  EXPECT_EQ(quit, 2);
}
