#pragma once

#include "foundation/Enumeration.h"

/// The pages that introduce the dashboard. Each covers it once.
enum class MacOnboardingCoverScene { welcome, clean, agents, history, settings };
constexpr auto enumNames(MacOnboardingCoverScene) {
  return caseNames("welcome", "clean", "agents", "history", "settings");
}
