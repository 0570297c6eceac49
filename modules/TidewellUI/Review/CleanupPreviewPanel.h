#pragma once

#include "CleanerCore/Model/CleanupSelectionPreview.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// Tells before a move what the selection amounts to, and when the disk will have more space.
struct CleanupPreviewPanel {
  CleanupSelectionPreview preview;
  TidewellCopy copy;

  View body(ViewContext& context) const;

 private:
  View spaceReport(ViewContext& context) const;
  View categories() const;
};
