#pragma once

#include <optional>

#include "foundation/Date.h"

/// When something came to its place, as far as dates tell.
struct Arrival {
  /// The date of the place itself, whatever dates a file brought along. Not every disk keeps it, and in a
  /// copy it's that of the copy.
  std::optional<Date> created = {};
  Date modified;
};
