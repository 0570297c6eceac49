#pragma once

#include <cstdint>
#include <optional>
#include <pwd.h>
#include <string>

/// What the system's list of users says, such as `userEntry(number, &passwd::pw_dir)`; nothing for a number
/// that isn't in it.
std::optional<std::string> userEntry(std::uint32_t user, char* passwd::* text);

/// What people call the user; the number when the list doesn't have it.
std::string userName(std::uint32_t user);
