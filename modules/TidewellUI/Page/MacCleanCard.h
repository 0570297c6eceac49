#pragma once

#include <functional>
#include <optional>
#include <string>

#include "TidewellUI/Page/MacCleanRingContent.h"
#include "views/Geometry.h"
#include "views/View.h"

/// The large card of a check: one value, what can be done about it, and a bar that shows its parts.
struct MacCleanCard {
  MacCleanRingContent ring;
  MacCleanRingCentre centre;
  std::optional<std::string> statusLine = {};
  /// Without a title there is no main button.
  std::optional<std::string> primaryTitle = {};
  bool isPrimaryEnabled = true;
  /// Why the main button is off, if that needs a word.
  std::optional<std::string> primaryObstacle = {};
  /// What the main button is for. As long as that stays, it's one control and keeps the focus, also while
  /// it's disabled: so a second press doesn't stop what the first one began. Another control takes no second
  /// press.
  std::string primaryPurpose = {};
  /// The focus goes on to it from what has gone, such as the page before.
  bool inheritsFocusAtPrimary = false;
  std::function<void()> onPrimary = {};
  /// Further buttons, beside the main one.
  View actions = {};
  /// Below the status line: `MacCleanCardNote` and `MacCleanCardLinkedNote`.
  View notes = {};

  View body(ViewContext& context) const;

 private:
  View headline(ViewContext& context) const;
  View centreStack(ViewContext& context, Axis value) const;
  View valueText(Axis axis) const;
  View primaryButton() const;
  View narrowButtons(ViewContext& context) const;
  View statusAndNotes(ViewContext& context) const;
};

struct MacCleanCardNote {
  std::string text;

  View body(ViewContext& context) const;
};

/// A note with a link behind it, or below it where there is no room.
struct MacCleanCardLinkedNote {
  std::string text;
  std::string linkTitle;
  std::function<void()> action;

  View body(ViewContext& context) const;
};
