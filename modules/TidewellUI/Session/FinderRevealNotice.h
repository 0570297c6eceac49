#pragma once

#include <string>

#include "foundation/Uuid.h"

/// Says that an item could not be shown, but the folder that held it. Each is another one, whatever it says,
/// so that a new one always takes the place of the last.
struct FinderRevealNotice {
  Uuid id = Uuid::random();
  std::string title;
  std::string message;

  bool operator==(const FinderRevealNotice&) const = default;
};

/// The same for what failed altogether: showing an item, or an export.
struct FinderRevealAlert {
  Uuid id = Uuid::random();
  std::string title;
  std::string message;

  bool operator==(const FinderRevealAlert&) const = default;
};
