#pragma once

#include <cstdint>
#include <optional>

#include "TidewellUI/Wording/MacCheckBound.h"
#include "TidewellUI/Wording/MacCheckBundle.h"

/// How much of a group is chosen.
enum class MacCheckRowSelection { none, some, all };
constexpr auto enumNames(MacCheckRowSelection) {
  return caseNames("none", "some", "all");
}

/// Whether the caches of other apps have been looked at.
enum class MacAppCacheLookState { notLooked, looking, looked, couldNotLook };
constexpr auto enumNames(MacAppCacheLookState) {
  return caseNames("notLooked", "looking", "looked", "couldNotLook");
}

/// What a check found in one group.
struct MacCheckBundleRow {
  MacCheckBundle id = {};
  std::optional<std::int64_t> bytes = {};  ///< Absent while nobody has looked.
  std::int64_t checkedBytes = 0;           ///< Of what is chosen.
  MacCheckBound bound = {};
  MacCheckRowSelection selection = {};
  std::optional<MacAppCacheLookState> lookState = {};  ///< Only of the apps' caches.

  bool operator==(const MacCheckBundleRow&) const = default;
};
