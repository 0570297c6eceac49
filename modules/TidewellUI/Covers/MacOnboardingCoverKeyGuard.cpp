/*
 * Decides for each key event whether a cover keeps it from everything else, and remembers the last
 * key pressed under a cover so that its repeats stay out once the cover is gone.
 */
#include "TidewellUI/Covers/MacOnboardingCoverKeyGuard.h"

namespace {

using Key = KeyPress::Key;

bool navigates(Key key) {
  switch (key) {
    case Key::up:
    case Key::down:
    case Key::left:
    case Key::right:
    case Key::pageUp:
    case Key::pageDown:
    case Key::home:
    case Key::end:
      return true;
    default:
      return false;
  }
}

/// What the cover itself answers.
bool isForCover(Key key) {
  switch (key) {
    case Key::returnKey:
    case Key::enter:
    case Key::escape:
    case Key::tab:
    case Key::space:
      return true;
    default:
      return false;
  }
}

}  // namespace

bool MacOnboardingCoverKeyGuard::swallows(const KeyPress& press, bool isCovered) {
  if (press.isRelease) {
    if (heldKey_ == press.code) heldKey_ = std::nullopt;
    return false;
  }
  // Has to come before the next line, which empties heldKey_ when nothing is covered: the first
  // repeat would then get through.
  if (press.isRepeat && !isCovered) return heldKey_ == press.code;
  heldKey_ = isCovered ? std::optional(press.code) : std::nullopt;
  if (!isCovered) return false;
  // Navigation keys stay out even with Command, as this precedes the command test.
  if (press.isRepeat || navigates(press.key)) return true;
  const bool isCommand = press.hasCommand || (press.hasControl && press.hasOption);
  return !isCommand && !isForCover(press.key);
}
