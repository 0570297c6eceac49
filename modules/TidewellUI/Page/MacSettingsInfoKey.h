#pragma once

#include <set>
#include <string>

#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/Binding.h"

/// The explanations that settings rows can unfold.
enum class MacSettingsInfoKey {
  customFolderSafety,
  agentSpaceNotice,
  agentMemoryNotice,
  agentThresholds,
  mainAnimal
};
constexpr auto enumNames(MacSettingsInfoKey) {
  return caseNames("customFolderSafety", "agentSpaceNotice", "agentMemoryNotice", "agentThresholds",
                   "mainAnimal");
}

std::string explanation(MacSettingsInfoKey key, const TidewellCopy& copy);

/// An explanation, and whether it's unfolded.
struct MacSettingsInfo {
  MacSettingsInfoKey key;
  Binding<bool> isExpanded;
  TidewellCopy copy;
};
