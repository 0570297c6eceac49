#pragma once

#include <cstdint>
#include <string>
#include <string_view>

enum class TimeUnit { minute, hour, day };

/// "3 days ago"; always the number, so one day is "1 day ago".
std::string timeAgo(std::int64_t count, TimeUnit unit, std::string_view language);

/// The word for it: "yesterday", "어제".
std::string yesterdayText(std::string_view language);
