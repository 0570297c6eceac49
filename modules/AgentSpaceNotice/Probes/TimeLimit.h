#pragma once

#include <functional>

/// Whether `work` ends within `seconds`. It runs on a thread of its own, and what doesn't end goes on for as
/// long as the program does: it may use only what it holds itself.
bool endsWithin(double seconds, std::function<void()> work);
