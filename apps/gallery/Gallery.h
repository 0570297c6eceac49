#pragma once

#include "TidewellUI/Design/TidewellLook.h"
#include "views/View.h"

/// The window of the gallery: all pages, and a choice of the look to see them in.
struct Gallery {
  View body(ViewContext& context) const;
};
