#pragma once

#include "propertylist/PropertyList.h"

// One reader for each form of property list. Each gives nothing when the bytes are damaged.

/// Arrays and dictionaries lie in one another at most this deep.
constexpr int deepestPropertyList = 128;

std::optional<PropertyList> readBinaryPropertyList(std::string_view bytes);
std::optional<PropertyList> readXmlPropertyList(std::string_view text);
/// The texts of a strings file as a dictionary.
std::optional<PropertyList> readStringsFile(std::string_view text);
