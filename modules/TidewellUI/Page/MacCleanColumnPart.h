#pragma once

#include "views/Environment.h"

/// How much of the clean column is wanted.
enum class MacCleanColumnPart {
  whole,
  alwaysVisible,  ///< Only what has to be in sight, with nothing that scrolls.
  withoutList,    ///< All but what stands below the card.
};

/// Reaches the card, and every screen that is laid out by it.
inline const EnvironmentKey<MacCleanColumnPart> macCleanColumnPart{MacCleanColumnPart::whole};
