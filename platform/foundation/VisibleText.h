#pragma once

#include <string>
#include <string_view>

/// The name of something as people see it. What is no text, control characters, and marks that turn the
/// direction of reading show as U+FFFD: otherwise "holiday\u202Egpj.sh" would look like a picture.
std::string visibleText(std::string_view name);
