#pragma once

#include <string_view>
#include <vector>

/// What stands before, between and behind the separators, each of which is one of these characters; nothing
/// for one at the very end. The parts are good for as long as `text` is:
///
///     for (const std::string_view line : partsOf(text, "\n")) …
std::vector<std::string_view> partsOf(std::string_view text, std::string_view separators);
