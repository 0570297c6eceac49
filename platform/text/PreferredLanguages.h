#pragma once

#include <string>
#include <vector>

/// The languages that the user's session asks for, the most wanted first, as names such as "de" and
/// "zh_TW". Empty when it asks for none.
std::vector<std::string> preferredLanguages();
