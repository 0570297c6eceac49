#pragma once

#include <variant>

#include "TidewellUI/Trash/MacTrashPurgeOutcome.h"

/// Why nothing was deleted from the Trash.
enum class MacTrashPurgeRefusal { otherWorkBusy, alreadyPurging, nothingToDelete };
constexpr auto enumNames(MacTrashPurgeRefusal) {
  return caseNames("otherWorkBusy", "alreadyPurging", "nothingToDelete");
}

/// Things are being deleted from the Trash.
struct MacTrashPurging {
  Uuid requestID = {};
  TrashPurgeScope scope = {};
  std::int64_t done = 0;
  std::int64_t total = 0;

  bool operator==(const MacTrashPurging&) const = default;
};

/// What became of the last wish to delete something from the Trash; at first there was none.
using MacTrashPurgeProgress =
    std::variant<std::monostate, MacTrashPurging, MacTrashPurgeOutcome, MacTrashPurgeRefusal>;
