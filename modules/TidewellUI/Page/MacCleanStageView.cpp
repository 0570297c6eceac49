#include "TidewellUI/Page/MacCleanStageView.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "TidewellUI/Animals/MacNowSprites.h"
#include "TidewellUI/Design/MacNightSkyStarsView.h"
#include "TidewellUI/Design/StoredChoice.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MacCleanSpeechBubble.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "views/Views.h"

namespace {

constexpr double pixelSize = 8;

struct Poses {
  MacCleanPose main;
  std::optional<MacCleanPose> companion = {};
};

Poses posesOf(MacCleanStage stage) {
  switch (stage) {
    case MacCleanStage::beforeCheck:
    case MacCleanStage::afterEmptied:
    case MacCleanStage::quiet:
      return {MacCleanPose::resting};
    case MacCleanStage::checking:
      return {MacCleanPose::alert};
    case MacCleanStage::result:
      return {MacCleanPose::alert, MacCleanPose::resting};
    case MacCleanStage::afterMove:
    case MacCleanStage::moreInTrash:
      return {MacCleanPose::resting, MacCleanPose::alert};
    case MacCleanStage::afterDelete:
      return {MacCleanPose::asleep, MacCleanPose::asleep};
  }
  return {};
}

MacNowSprites::Mood moodOf(MacCleanPose pose) {
  switch (pose) {
    case MacCleanPose::resting:
      return MacNowSprites::Mood::idle;
    case MacCleanPose::alert:
      return MacNowSprites::Mood::told;
    case MacCleanPose::asleep:
      return MacNowSprites::Mood::disconnected;
  }
  return {};
}

}  // namespace

View MacCleanStageSprite::body(ViewContext& context) const {
  const TidewellPixelSprite& sprite = MacNowSprites::sprite(animal, moodOf(pose));
  const View still = TidewellPixelSpriteView{sprite, pixelSize};
  const View turned = isFacingLeft ? still | mirrored() : still;

  const double roomAbove = MacCleanStageView::height - pixelSize * sprite.height();
  const double amplitude = std::clamp(roomAbove, 0.0, bobAmplitude);
  if (amplitude == 0) return turned;
  context.redrawAfter(secondsPerFrame);
  return turned | offset(0, -std::abs(std::sin(2 * std::numbers::pi * Date::now().seconds)) * amplitude);
}

View MacCleanStageView::body(ViewContext& context) const {
  const MacNowAnimal mainAnimal = storedChoice(context, mainAnimalStorageKey, MacNowAnimal::cat).get();
  const MacNowAnimal companion = mainAnimal == MacNowAnimal::dog ? MacNowAnimal::cat : MacNowAnimal::dog;
  const auto [pose, companionPose] = posesOf(stage);
  const bool isHopping = stage == MacCleanStage::checking && !context[Environment::reducesMotion];

  const double leastForWords = scaledFontSize(200, context);
  const auto scene = [&](const View& other) {
    return hstack({.alignment = Alignment::bottom, .spacing = 10},
                  MacCleanStageSprite{mainAnimal, pose, false, isHopping ? 5.0 : 0.0},
                  when(stageLine(stage, copy),
                       [&](const std::string& line) {
                         return MacCleanSpeechBubble{line} | padding({.bottom = 52})
                                | frame({.idealWidth = leastForWords}) | layoutPriority(1);
                       }),
                  MacNightSkyStarsView{tidewellTheme(context)} | frame({.height = height}), other);
  };
  // In a narrow window the companion goes before the words do.
  return firstThatFits(
             Axis::horizontal,
             scene(when(companionPose,
                        [&](MacCleanPose its) { return MacCleanStageSprite{companion, its, true}; })),
             scene({}))
         | padding({.horizontal = 34});
}
