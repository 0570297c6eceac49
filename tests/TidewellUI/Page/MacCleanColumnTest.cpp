#include <gmock/gmock.h>

#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Page/MacCleanColumn.h"
#include "TidewellUI/Page/MacCleanColumnPart.h"
#include "TidewellUI/Page/MacCleanStageView.h"
#include "foundation/Settings.h"
#include "testsupport/TestClock.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

using testing::HasSubstr;
using testing::Not;

namespace {

const TidewellLook look = {TidewellAppearanceMode::light, TidewellTextScale::standard, AppLanguage::english};

MacCleanColumn column() {
  return {.stage = MacCleanStage::result,
          .card = {.ring = MacCleanRingUsage{0.5, {}},
                   .centre = {.top = "Selected", .value = "2 GB", .accessibilityLabel = "2 GB selected"},
                   .statusLine = "You can move 2 GB",
                   .primaryTitle = "Move",
                   .actions = button("Again", [] {})},
          .copy = {AppLanguage::english},
          .trashLinkNote = "1 GB",
          .onOpenTrash = [] {},
          .onOpenSystemData = [] {}};
}

/// Lines that can be told apart, `height` high together.
View list(double height) {
  return vstack({.spacing = 0}, text("First") | frame({.height = height - 20}),
                text("Last") | frame({.height = 20}));
}

}  // namespace

TEST(MacCleanColumn, IsReadFromTopToBottomWithOneSentenceForTheValue) {
  ViewDriver driver(column() | tidewellLook(look), {700, 600});
  EXPECT_EQ(driver.readOut(),
            "text \"Found some. Pick what to move.\"\n"
            "text \"2 GB selected\"\n"
            "button \"Move\"\n"
            "button \"Again\"\n"
            "text \"You can move 2 GB\"\n"
            "button \"Trash\" = \"1 GB\"\n"
            "button \"What else takes up space?\"\n");
}

TEST(MacCleanColumn, ScrollsItsListAloneWhileThereIsRoomForSomeOfIt) {
  MacCleanColumn one = column();
  one.below = list(1000);
  ViewDriver driver(one | tidewellLook(look), {700, 640});
  const double card = driver.find("2 GB selected").bounds.y;
  driver.scroll("First", 300);
  EXPECT_EQ(driver.find("2 GB selected").bounds.y, card);

  driver.resize({700, 400});
  driver.scroll("2 GB selected", 100);
  EXPECT_LT(driver.find("2 GB selected").bounds.y, card);
}

TEST(MacCleanColumn, GivesItsListTheRoomOfTheAnimalsInALowWindow) {
  const auto hasAnimals = [](double listHeight, double windowHeight) {
    MacCleanColumn one = column();
    one.below = list(listHeight);
    return ViewDriver(one | tidewellLook(look), {700, windowHeight}).has("Found some. Pick what to move.");
  };
  EXPECT_TRUE(hasAnimals(1000, 800));
  EXPECT_FALSE(hasAnimals(1000, 560));
  EXPECT_TRUE(hasAnimals(40, 560)) << "they leave it all that it needs";
  EXPECT_FALSE(hasAnimals(1000, 400)) << "even where all of it scrolls";
}

TEST(MacCleanColumn, IsCentredAndNeverWiderThanItReadsWell) {
  ViewDriver driver(column() | tidewellLook(look), {1000, 600});
  EXPECT_EQ(driver.find("2 GB selected").bounds.x, 150 + 28);
}

TEST(MacCleanColumn, LeavesOutWhatItsPartDoesntHave) {
  MacCleanColumn one = column();
  one.below = list(100);
  const auto shown = [&](MacCleanColumnPart part) {
    return ViewDriver(one | environment(macCleanColumnPart, part) | tidewellLook(look), {700, 600}).readOut();
  };
  EXPECT_THAT(shown(MacCleanColumnPart::whole), HasSubstr("Last"));
  EXPECT_THAT(shown(MacCleanColumnPart::withoutList), Not(HasSubstr("Last")));
  EXPECT_THAT(shown(MacCleanColumnPart::withoutList), HasSubstr("You can move 2 GB"));
  EXPECT_THAT(shown(MacCleanColumnPart::alwaysVisible), Not(HasSubstr("You can move 2 GB")));
}

TEST(MacCleanCard, IsStartedWithReturnUnlessThatIsOff) {
  int starts = 0;
  const auto card = [&](bool isEnabled) {
    return MacCleanCard{.ring = MacCleanRingUsage{},
                        .centre = {.value = "2 GB"},
                        .primaryTitle = "Start",
                        .isPrimaryEnabled = isEnabled,
                        .onPrimary = [&] { ++starts; }};
  };
  ViewDriver driver(card(true), {600, 300});
  driver.key("Return");
  EXPECT_EQ(starts, 1);
  driver.show(card(false));
  driver.key("Return");
  EXPECT_EQ(starts, 1);
}

TEST(MacCleanCard, PutsButtonsBelowTheValueWhereItsNarrow) {
  const MacCleanCard card = {.ring = MacCleanRingUsage{},
                             .centre = {.value = "2 GB", .accessibilityLabel = "Value"},
                             .primaryTitle = "Start now",
                             .actions = button("Again", [] {})};
  ViewDriver driver(card | tidewellLook(look), {600, 400});
  EXPECT_GT(driver.find("Start now").bounds.x, driver.find("Value").bounds.right());
  driver.resize({260, 400});
  EXPECT_GT(driver.find("Start now").bounds.y, driver.find("Value").bounds.bottom());
  EXPECT_TRUE(driver.has("Again"));
  driver.show(card | environment(macCleanColumnPart, MacCleanColumnPart::alwaysVisible) | tidewellLook(look));
  driver.resize({220, 400});
  EXPECT_FALSE(driver.has("Again"));
}

TEST(MacCleanCard, ShowsWhatACheckIsDoingToTheLastLetter) {
  const auto picture = [](std::string words) {
    const MacCleanCard card = {.ring = MacCleanRingPlaceholder::scanning,
                               .centre = {.value = std::move(words)}};
    ViewDriver driver(card | tidewellLook({.textScale = TidewellTextScale::extraLarge}), {420, 300});
    return driver.picture();
  };
  EXPECT_NE(picture("Préparation de l’analyse"), picture("Préparation de l’analyso"));
}

TEST(MacCleanCardLinkedNote, LinesItsLinkUpWithTheNoteWhereItDoesntFitBesideIt) {
  int opened = 0;
  const MacCleanCardLinkedNote note = {"Twelve items aren't listed.", "Show them", [&] { ++opened; }};
  ViewDriver driver(note | fill(Alignment::topLeading) | tidewellLook(look), {500, 200});
  EXPECT_EQ(driver.find("Show them").hint, "Twelve items aren't listed.");
  EXPECT_GT(driver.find("Show them").bounds.x, 100);
  driver.resize({200, 200});
  EXPECT_EQ(driver.find("Show them").bounds.x, -8);
  driver.press("Show them");
  EXPECT_EQ(opened, 1);
}

TEST(MacCleanStageView, GrowsWithWhatTheAnimalSaysAndNeverCutsIt) {
  const View stage = MacCleanStageView{MacCleanStage::afterMove, {AppLanguage::german}} | tidewellLook(look);
  ViewDriver driver(stage, {700, 600});
  driver.fitHeight();
  EXPECT_EQ(driver.picture().height(), 132);
  driver.set(Environment::dynamicTypeSize, DynamicTypeSize::accessibility5);
  driver.fitHeight();
  EXPECT_GT(driver.picture().height(), 132);
  EXPECT_GE(driver.find("Es liegt im Papierkorb. Noch ist nichts gelöscht.").bounds.y, 0);
}

TEST(MacCleanStageView, HopsDuringACheckUnlessMotionIsReduced) {
  TestClock clock;
  Settings::standard().set(mainAnimalStorageKey, "turtle");
  const View stage = MacCleanStageView{MacCleanStage::checking, {AppLanguage::english}} | tidewellLook(look);
  ViewDriver driver(stage, {500, 132});
  const auto moves = [&] {
    const Image before = driver.picture();
    clock.pass(0.125);
    return driver.picture() != before;
  };
  EXPECT_TRUE(moves());
  driver.set(Environment::reducesMotion, true);
  EXPECT_FALSE(moves());

  // Another animal shows at once.
  const Image turtle = driver.picture();
  Settings::standard().set(mainAnimalStorageKey, "dog");
  EXPECT_NE(driver.picture(), turtle);
  Settings::standard().remove(mainAnimalStorageKey);
}
