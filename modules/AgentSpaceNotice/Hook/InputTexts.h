#pragma once

#include <initializer_list>
#include <map>
#include <optional>
#include <string>
#include <string_view>

/// Members of a JSON object by key. One that is no text, or is damaged, is there without a text.
using InputTexts = std::map<std::string, std::optional<std::string>, std::less<>>;

/// Reads the members called `keys` of the object that `document` holds. Nothing when it holds no object.
///
/// Everything else is stepped over and not decoded: hook input carries what tools have printed, of any
/// encoding, size and depth. So only its brackets, commas and quotes have to be right.
std::optional<InputTexts> readInputTexts(std::string_view document,
                                         std::initializer_list<std::string_view> keys);
