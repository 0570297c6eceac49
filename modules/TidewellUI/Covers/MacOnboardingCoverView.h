#pragma once

#include <functional>

#include "TidewellUI/Covers/MacOnboardingCoverPresentation.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// The moving picture of a cover. It stands still for people who want that.
struct MacOnboardingCoverSceneView {
  MacOnboardingCoverScene scene;

  View body(ViewContext& context) const;
};

/// A page that covers the dashboard and says in one sentence what a part of it is for.
struct MacOnboardingCoverView {
  MacOnboardingCoverPresentation presentation;
  TidewellCopy copy;
  std::function<void()> onAdvance;

  View body(ViewContext& context) const;
};
