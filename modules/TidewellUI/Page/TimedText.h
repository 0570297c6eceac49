#pragma once

#include <optional>
#include <string>

#include "views/View.h"

/// A text that speaks of a moment in round words. The exact time shows while the pointer rests on it and is
/// read out with it.
View timedText(const std::string& words, const std::optional<std::string>& exactTime);
