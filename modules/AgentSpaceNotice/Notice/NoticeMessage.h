#pragma once

#include <cstdint>
#include <string>

/// Words what agents and people are told about disk space.
namespace NoticeMessage {

/// "12.3 GB", "less than 0.1 GB", "0 GB".
std::string gigabytes(std::int64_t bytes);

}  // namespace NoticeMessage
