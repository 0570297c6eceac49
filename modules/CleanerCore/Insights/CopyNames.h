#pragma once

#include <string_view>

/// Whether file managers and browsers call a copy so beside its original: "Rome (1).mov", "Rome - Copy.mov".
/// What people write there themselves says something of its own, as in "Heat (1995).mkv".
bool isNameOfCopy(std::string_view name, std::string_view original);
