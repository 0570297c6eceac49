#include <gmock/gmock.h>

#include "TidewellUI/Agents/MacNowSceneView.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "testsupport/TestClock.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

class MacNowScene : public testing::Test {
 protected:
  TestClock clock_;
  bool isSpeaking_ = false;
  const MacNowSceneText asleep_ = {.mood = MacNowSprites::Mood::disconnected,
                                   .tapLine = "Connect me.",
                                   .animalAccessibilityLabel = "Codex notice helper"};
  const View view_ = MacNowSceneView{asleep_, Binding<bool>([this] { return isSpeaking_; },
                                                            [this](bool value) { isSpeaking_ = value; })}
                     | tidewellLook({.textScale = TidewellTextScale::standard});
};

}  // namespace

TEST_F(MacNowScene, SpeaksForFourSecondsAfterTheLastTap) {
  ViewDriver driver(view_, {64, 64});
  const Image before = driver.picture();
  driver.press("Codex notice helper");
  EXPECT_TRUE(isSpeaking_);
  EXPECT_THAT(driver.announced(), testing::ElementsAre("Connect me."));
  clock_.pass(3);
  driver.press("Codex notice helper");
  clock_.pass(3.9);
  EXPECT_TRUE(isSpeaking_);
  clock_.pass(0.2);
  EXPECT_FALSE(isSpeaking_);

  driver.press("Codex notice helper");
  driver.show(View());
  EXPECT_FALSE(isSpeaking_) << "who has gone says nothing";
}

TEST_F(MacNowScene, HopsUnlessMotionIsReduced) {
  for (const bool reducesMotion : {false, true}) {
    ViewDriver driver(view_, {64, 100});
    driver.set(Environment::reducesMotion, reducesMotion);
    driver.press("Codex notice helper");
    clock_.pass(0.06);
    const Image onItsWay = driver.picture();
    clock_.pass(1);
    EXPECT_EQ(onItsWay == driver.picture(), reducesMotion);
  }
}
