#include <gtest/gtest.h>

#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Page/MacCheckDetailView.h"
#include "TidewellUI/Page/MacCheckFileRow.h"
#include "TidewellUI/Page/MacCheckWhyHereFold.h"
#include "TidewellUI/Page/RowText.h"
#include "TidewellUI/Page/SizeText.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

View shown(const View& view) {
  return view | fill(Alignment::topLeading)
         | tidewellLook({TidewellAppearanceMode::light, TidewellTextScale::standard, AppLanguage::english});
}

MacCheckFileRow fileRow() {
  return {.title = "film.mov",
          .subtitle = "/home/anna/Videos/film.mov",
          .sizeText = "4 GB",
          .revealTitle = "Show",
          .onReveal = [] {},
          .whyHere = MacCheckWhyHereFold{"Why is this here?", text("It is large.")}};
}

}  // namespace

TEST(MacCheckFileRow, IsOneButtonToChooseItAndOneToShowIt) {
  int toggles = 0;
  int reveals = 0;
  MacCheckFileRow row = fileRow();
  row.onReveal = [&] { ++reveals; };
  row.selection = {
      .isOn = true, .onToggle = [&] { ++toggles; }, .accessibilityLabel = "film.mov, 4 GB, selected"};
  ViewDriver driver(shown(row), {600, 200});
  EXPECT_EQ(driver.readOut(),
            "check box \"film.mov, 4 GB, selected\" on\n"
            "button \"Show, film.mov\"\n"
            "button \"Why is this here?\" collapsed\n");
  driver.press("film.mov, 4 GB, selected");
  driver.press("Show, film.mov");
  EXPECT_EQ(toggles, 1);
  EXPECT_EQ(reveals, 1);

  row.selection->isEnabled = false;
  driver.show(shown(row));
  EXPECT_ANY_THROW(driver.press("film.mov, 4 GB, selected"));
  driver.press("Show, film.mov");
  EXPECT_EQ(toggles, 1);
  EXPECT_EQ(reveals, 2);
}

TEST(MacCheckFileRow, CanBeReadWhereItCanOnlyBeShown) {
  ViewDriver driver(shown(fileRow()), {600, 200});
  EXPECT_TRUE(driver.has("/home/anna/Videos/film.mov"));
  EXPECT_TRUE(driver.has("Show, film.mov"));
  EXPECT_FALSE(driver.has("It is large."));
  driver.press("Why is this here?");
  EXPECT_TRUE(driver.has("It is large."));
}

TEST(RowText, WrapsALongLineBeforeItsSizeLeavesTheColumn) {
  const View row =
      RowText{"Containers", "Data of containers, of virtual machines and of their disks, and more",
              SizeText{"29.2 GB"}};
  ViewDriver driver(shown(row | fillWidth()), {480, 200});
  EXPECT_GT(driver.find("29.2 GB").bounds.right(), 479);
}

TEST(MacCheckDetailView, KeepsItsFootInSightHoweverLongItIs) {
  int backs = 0;
  const View page =
      MacCheckDetailView{.title = "Large files",
                         .summary = "The largest first.",
                         .copy = {AppLanguage::english},
                         .onBack = [&] { ++backs; },
                         .content = vstack({}, forEach(std::vector<int>(50), [](int) { return fileRow(); })),
                         .footer = text("Selected: 2")};
  ViewDriver driver(shown(page), {600, 400});
  EXPECT_LE(driver.find("Selected: 2").bounds.bottom(), 400);
  driver.press("Back to Clean");
  EXPECT_EQ(backs, 1);
}
