#pragma once

#include "TidewellUI/Wording/TidewellCopy.h"
#include "foundation/Settings.h"
#include "text/PreferredLanguages.h"

/// The words in the language of the moment, for messages that a model keeps.
inline TidewellCopy storedCopy(const Settings& settings) {
  return {resolvedLanguage(settings.text(appLanguageStorageKey), preferredLanguages())};
}
