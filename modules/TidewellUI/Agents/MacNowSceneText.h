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

  static MacNowSceneText of(const MacAgentNoticeSettingsModel::AgentRow& row,
                            const MacNowNoticeSummary& summary, MacNowAnimal animal,
                            const TidewellCopy& copy);
  /// Those of a whole page, by the identifiers of its cards.
  static std::map<std::string, MacNowSceneText> scenes(const std::vector<MacNowModel::AgentShelf>& shelves,
                                                       const MacNowScreenText& text,
                                                       const std::map<AgentKind, MacNowAnimal>& animals,
                                                       const TidewellCopy& copy);

  bool operator==(const MacNowSceneText&) const = default;
};
