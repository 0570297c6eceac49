#pragma once

#include <string>
#include <string_view>

/// The name of something as people see it. What is no text, control characters, marks that turn the direction
/// of reading, and spaces without a width show as U+FFFD: otherwise "holiday\u202Egpj.sh" would look like a
/// picture, and "report\u200B.pdf" like "report.pdf" beside it.
std::string visibleText(std::string_view name);
