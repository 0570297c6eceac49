#pragma once

#include "TidewellUI/Animals/MacNowAnimal.h"
#include "TidewellUI/Design/TidewellPixelSprite.h"

/// The animals as pixel art. Each is 16 pixels wide, looks to the right and stands on its lowest row.
namespace MacNowSprites {

enum class Mood {
  idle,
  told,          ///< Awake and up: there is news.
  disconnected,  ///< Asleep.
};
constexpr auto enumNames(Mood) {
  return caseNames("idle", "told", "disconnected");
}

const TidewellPixelSprite& sprite(MacNowAnimal animal, Mood mood);

}  // namespace MacNowSprites
