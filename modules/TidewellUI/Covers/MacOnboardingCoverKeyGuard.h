#pragma once

#include <memory>
#include <optional>

#include "views/Keys.h"

/// Keeps the keyboard from what lies behind a cover.
///
/// A key that is held while the cover goes stays out until it's released: whoever presses Return a moment too
/// long doesn't press what comes into view.
class MacOnboardingCoverKeyGuard {
 public:
  /// Whether nobody else may see the key.
  bool swallows(const KeyPress& press, bool isCovered);

 private:
  std::optional<int> heldKey_;
};
