#pragma once

#include <functional>

#include "foundation/Date.h"

/// Tells the time to work that has a deadline, on whatever threads that runs.
using ProbeClock = std::function<Date()>;

/// A clock that starts at the present date and then runs evenly, whoever sets the system's date
/// meanwhile: no deadline moves away.
ProbeClock steadyClock();
