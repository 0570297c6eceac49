#pragma once

#include <string>

#include "TidewellUI/Animals/MacNowAnimal.h"
#include "views/Binding.h"
#include "views/View.h"

/// A button that opens a panel with all animals, of which one can be chosen. The button style draws it.
struct MacNowAnimalChooser {
  View label;
  /// What the animal stands for, for readers and as a tooltip.
  std::string title;
  Binding<MacNowAnimal> animal;
  TidewellCopy copy;

  View body(ViewContext& context) const;
};

/// The same for the main animal, which shows on the button itself.
struct MacMainAnimalChooser {
  std::string title;
  Binding<MacNowAnimal> animal;
  TidewellCopy copy;

  View body(ViewContext& context) const;
};
