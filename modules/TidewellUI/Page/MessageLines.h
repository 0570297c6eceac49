#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// What came of the last work. A notice stands in the place of an error that is there as well.
struct MessageLines {
  std::optional<std::string> notice = {};
  std::optional<std::string> error = {};
  /// That the history lacks what was just done.
  std::optional<std::string> recordFailure = {};

  View body(ViewContext& context) const;
};

/// Has a message spoken when it comes up, since whoever has just pressed something is still there.
Modifier announced(std::optional<std::string> message);

/// What a model of cleanups knows about its last record in the history.
struct ManualRecordState {
  bool lastWriteFailed = false;
  /// Grows with whatever any of the models does, so that the larger number belongs to the later work.
  std::uint64_t order = 0;
};

/// Says that the record of `shown` is missing, unless `other` has done something since.
std::optional<std::string> recordFailureNotice(ManualRecordState shown, ManualRecordState other,
                                               const TidewellCopy& copy);
