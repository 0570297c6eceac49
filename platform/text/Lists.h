#pragma once

#include <string>
#include <string_view>
#include <vector>

/// The items as one list that ends in the language's "and": "Ann, Ben, and Carl", "Ann、Ben和Carl".
std::string joinedWithAnd(const std::vector<std::string>& items, std::string_view language);
