#pragma once

#include <functional>

#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// Stands before the first check where a program has to be allowed to read the whole disk.
struct MacFullDiskAccessIntroView {
  TidewellCopy copy;
  std::function<void()> onOpenSettings;
  std::function<void()> onSkip;

  View body(ViewContext& context) const;

 private:
  View card(ViewContext& context) const;
  View skipButton() const;
};
