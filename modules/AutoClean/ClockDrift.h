#pragma once

/// Seconds by which dates may be off though nobody has set the clock.
constexpr double mostClockDrift = 24 * 60 * 60;
