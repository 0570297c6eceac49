#pragma once

#include <string>
#include <vector>

using Lines = std::vector<std::string>;

/// The paragraphs as one text, with an empty line between them and no line break at the end.
std::string joinParagraphs(const std::vector<Lines>& paragraphs);
