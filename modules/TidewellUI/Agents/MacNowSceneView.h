#pragma once

#include "TidewellUI/Agents/MacNowSceneText.h"
#include "views/Binding.h"
#include "views/View.h"

/// An agent's animal. When it's pressed it hops, and for four seconds the card shows what it says.
struct MacNowSceneView {
  MacNowSceneText scene;
  Binding<bool> isShowingTapLine;

  View body(ViewContext& context) const;
};
