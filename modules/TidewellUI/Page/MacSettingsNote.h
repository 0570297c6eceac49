#pragma once

#include <string>

#include "views/Text.h"

/// A line that explains something between settings rows.
struct MacSettingsNote {
  enum class Emphasis {
    notice,  ///< Something that people should read.
    secondary
  };

  std::string text;
  Emphasis emphasis = Emphasis::secondary;
  /// Starts where the texts of rows start.
  bool insetsToGroupText = false;

  View body(ViewContext& context) const;
};

/// Gives a text that wraps the look of a note.
Modifier settingsNote(MacSettingsNote::Emphasis emphasis, const ViewContext& context);
