#pragma once

#include <optional>
#include <string>

#include "views/View.h"

/// Turns a button off for as long as there is a reason, and tells it to whoever rests on the button or hears
/// it.
Modifier offBecause(const std::optional<std::string>& reason);
