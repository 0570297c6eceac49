#pragma once

#include "foundation/Enumeration.h"

/// How far a check has come, as the animals above the card show it.
enum class MacCleanStage {
  beforeCheck,
  checking,
  result,
  afterMove,
  afterDelete,
  moreInTrash,  ///< The same, but other things still lie there.
  afterEmptied,
  quiet,
};
constexpr auto enumNames(MacCleanStage) {
  return caseNames("beforeCheck", "checking", "result", "afterMove", "afterDelete", "moreInTrash",
                   "afterEmptied", "quiet");
}
