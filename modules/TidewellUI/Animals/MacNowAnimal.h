#pragma once

#include <string>
#include <string_view>

#include "TidewellUI/Wording/TidewellCopy.h"

/// The animals that stand for the coding agents, and one of them for the program itself. Every list of
/// animals has this order.
enum class MacNowAnimal { cat, dog, rabbit, bird, penguin, turtle, fox, frog, duck, pig, hedgehog, elephant };
constexpr auto enumNames(MacNowAnimal) {
  return caseNames("cat", "dog", "rabbit", "bird", "penguin", "turtle", "fox", "frog", "duck", "pig",
                   "hedgehog", "elephant");
}

std::string displayName(MacNowAnimal animal, const TidewellCopy& copy);

/// The setting that holds the main animal, which stands for the program. Without one it's the cat.
constexpr std::string_view mainAnimalStorageKey = "tidewell.mainAnimal";
