#pragma once

#include <string_view>

#include "foundation/Settings.h"
#include "views/Binding.h"
#include "views/ViewContext.h"

/// A choice in the settings that a view shows and may change, `fallback` while there is none that counts.
/// The view is built anew whenever it changes, from wherever.
template <NamedEnumeration Choice>
Binding<Choice> storedChoice(ViewContext& context, std::string_view key, Choice fallback) {
  context.observe(Settings::standard());
  return {[=] { return Settings::standard().choice(key, fallback); },
          [=](Choice choice) { Settings::standard().set(key, rawValue(choice)); }};
}
