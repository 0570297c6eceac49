#pragma once

#include <string>

#include "views/Binding.h"
#include "views/View.h"

/// A quiet button that shows and hides what its owner puts below it.
struct FoldButton {
  std::string title;
  Binding<bool> isExpanded;

  View body(ViewContext& context) const;
};
