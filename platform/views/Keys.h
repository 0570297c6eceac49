#pragma once

#include <functional>
#include <string>

#include "views/View.h"

/// A key that went down, repeats, or came up. "Command" is the Control key here, "control" the one
/// with the desktop's sign.
struct KeyPress {
  enum class Key {
    character,
    returnKey,
    enter,
    escape,
    tab,
    space,
    up,
    down,
    left,
    right,
    pageUp,
    pageDown,
    home,
    end,
    other
  };

  Key key = Key::other;
  /// A number that tells keys apart, for those that compare a key with an earlier one.
  int code = 0;
  bool isRelease = false;
  bool isRepeat = false;
  bool hasCommand = false;
  bool hasControl = false;
  bool hasOption = false;
  bool hasShift = false;
};

/// While the view is shown, asks `swallows` about every key in the window before anything else sees
/// it, menus included. True keeps the key from all others. It may be asked twice about one press.
Modifier filterKeys(std::function<bool(const KeyPress&)> swallows);
