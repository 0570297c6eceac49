#pragma once

#include "TidewellUI/Page/MacSettingsInfoKey.h"
#include "views/View.h"

/// Unfolds and folds the explanation of a row.
struct MacSettingsInfoButton {
  /// The row's title, for those who hear the button without seeing the row.
  std::string subject;
  MacSettingsInfo info;

  View body(ViewContext& context) const;

  /// Room as wide as the button, so that the controls of rows without one stand in line.
  struct Placeholder {
    View body(ViewContext& context) const;
  };
};

/// The explanation itself, for as long as it's unfolded.
struct MacSettingsInfoText {
  MacSettingsInfo info;

  View body(ViewContext& context) const;
};
