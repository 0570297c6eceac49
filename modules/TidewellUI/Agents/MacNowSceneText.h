#pragma once

#include <map>
#include <string>

#include "TidewellUI/Agents/MacNowScreenText.h"
#include "TidewellUI/Animals/MacNowAnimal.h"
#include "TidewellUI/Animals/MacNowSprites.h"

/// An agent's animal on its card, and what it says when it's pressed.
struct MacNowSceneText {
  AgentKind agent = {};
  MacNowAnimal animal = {};
  MacNowSprites::Mood mood = {};
  std::string tapLine = {};
  std::string animalAccessibilityLabel = {};
  std::string animalChooserLabel = {};

  bool operator==(const MacNowSceneText&) const = default;
};
