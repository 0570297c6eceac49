#pragma once

#include <functional>
#include <string>

#include "views/View.h"

/// Says in full what is about to be changed and lets the user agree. Escape declines.
///
/// Plain texts in `content` have the look of its paragraphs.
struct ConsentSheet {
  std::string title;
  View content;
  std::string confirmTitle;
  std::function<void()> onConfirm;
  std::function<void()> onCancel;
  /// Return agrees as well. Not for what removes something.
  bool isConfirmedByReturn = false;
  double idealHeight = 600;

  View body(ViewContext& context) const;
};

/// A part of the sheet with a heading of its own.
struct ConsentSection {
  std::string title;
  View content;

  View body(ViewContext& context) const;
};
