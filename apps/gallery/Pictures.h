#pragma once

#include <expected>
#include <string>
#include <vector>

#include "foundation/FileError.h"
#include "foundation/Path.h"

/// Saves pictures of the pages into `folder`, without a display, and returns their number.
///
/// There is one for each page, theme, language and text size, named after them, such as
/// "Buttons-dark-de-largest.png". With `words`, only those whose names hold all of them.
std::expected<int, FileError> savePictures(const Path& folder, const std::vector<std::string>& words);

/// The words of those names, a line for each kind: pages, themes, languages, text sizes.
std::string pictureWords();
