#pragma once

#include <cstdint>

/// How large a part of the Trash is, as far as that is known.
struct MacTrashSizeState {
  enum class Kind {
    measured,
    notMeasured,
    measuring,
    unreadable,  ///< The Trash could not be read.
  };
  using enum Kind;

  Kind kind = notMeasured;
  // Of the time before while it's measured after a change, so that nothing goes out and on again
  std::int64_t itemCount = 0;
  std::int64_t bytes = 0;
  bool isLowerBound = false;      ///< It may be more than `bytes`.
  bool isAdministrators = false;  ///< It could not be read since it belongs to root.

  bool operator==(const MacTrashSizeState&) const = default;
};
