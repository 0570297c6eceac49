#pragma once

#include <initializer_list>
#include <optional>
#include <string_view>

#include "foundation/Json.h"

/// Reads the members called `keys` of the JSON object that `text` holds; a damaged one reads as null. Nothing
/// when it holds no object.
///
/// Everything else is stepped over and not decoded: hook input carries what tools have printed, of any
/// encoding, size and depth. So only its brackets, commas and quotes have to be right.
std::optional<JsonObject> readMembers(std::string_view text, std::initializer_list<std::string_view> keys);
