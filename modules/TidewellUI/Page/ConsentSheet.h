#pragma once

#include <functional>
#include <string>

#include "views/View.h"

/// Says in full what is about to be changed and lets the user agree. Escape declines; no key agrees from
/// where people read.
///
/// Plain texts in `content` have the look of its paragraphs.
struct ConsentSheet {
  std::string title;
  View content;
  std::string confirmTitle;
  std::function<void()> onConfirm;
  std::function<void()> onCancel;
  double idealHeight = 600;

  View body(ViewContext& context) const;
};

/// A part of the sheet with a heading of its own.
struct ConsentSection {
  std::string title;
  View content;

  View body(ViewContext& context) const;
};
