#pragma once

#include <optional>
#include <utility>

#include "foundation/Date.h"

/// Tells when to look anew at something that others change, where a look takes long: once they pause. Changes
/// without a pause are looked at now and then, so that nothing old is shown for long.
class PauseInChanges {
 public:
  static constexpr int asksWithoutPause = 15;

  /// Whether it's time, going by the date of the latest change. Ask it regularly. It's time at the first ask.
  bool isTimeToLook(Date latestChange) {
    const bool isCalm = std::exchange(before_, latestChange) == latestChange;
    if (lookedAt_ && (lookedAt_ == latestChange || (!isCalm && ++asked_ < asksWithoutPause))) return false;
    lookedAt_ = latestChange;
    asked_ = 0;
    return true;
  }

 private:
  std::optional<Date> lookedAt_, before_;
  int asked_ = 0;  ///< Since then, while changes went on.
};
