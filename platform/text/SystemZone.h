#pragma once

#include <memory>
#include <unicode/timezone.h>

/// The system's time zone as it is set now. ICU alone would keep the one that it read first.
///
/// While the zone stays the same, so does the pointer.
std::shared_ptr<const icu::TimeZone> systemZone();
