#pragma once

#include "TidewellUI/Animals/MacNowAnimal.h"
#include "TidewellUI/Wording/MacCleanStage.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

enum class MacCleanPose { resting, alert, asleep };

/// An animal on the stage.
struct MacCleanStageSprite {
  MacNowAnimal animal;
  MacCleanPose pose;
  bool isFacingLeft = false;
  /// How high it hops, if there is room above it; it lands twice a second.
  double bobAmplitude = 0;

  View body(ViewContext& context) const;
};

/// The strip above the clean card, on which the user's main animal tells how far a check has come.
struct MacCleanStageView {
  static constexpr double height = 132;

  MacCleanStage stage;
  TidewellCopy copy;

  View body(ViewContext& context) const;
};
