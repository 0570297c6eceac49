#pragma once

#include <functional>
#include <optional>
#include <string>

#include "views/View.h"

/// One file or folder on a page of details. It can be shown in the file manager and, where the page lets it,
/// be chosen.
struct MacCheckFileRow {
  /// What choosing the row is, and how it's read out. None of the row's own words are read beside it, so its
  /// label or hint says them all, the notes as well.
  struct Selection {
    bool isOn = false;
    bool isEnabled = true;
    std::function<void()> onToggle;
    std::string accessibilityLabel;
    std::optional<std::string> accessibilityHint = {};
  };

  std::string title;
  /// A word behind the title.
  std::optional<std::string> titleNote = {};
  /// Mostly the path: it loses its middle before it takes a second line.
  std::string subtitle;
  std::optional<std::string> note = {};
  std::string sizeText;
  /// Without it, the row can only be shown in the file manager.
  std::optional<Selection> selection = {};
  std::string revealTitle;
  std::function<void()> onReveal;
  /// Below the row, mostly a `MacCheckWhyHereFold`.
  View whyHere = {};
  /// At the end of the row.
  View accessory = {};

  View body(ViewContext& context) const;

 private:
  View information(ViewContext& context) const;
  View selectableLine(ViewContext& context) const;
  View revealOnlyLine(ViewContext& context) const;
};
