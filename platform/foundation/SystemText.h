#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/FolderNames.h"

// The texts in which the kernel tells about the machine. Only the readings of this folder use them.

/// What the kernel says at `path` now; empty when it says nothing.
std::string systemText(const Path& path);

/// What the kernel lists in the folder at `path`.
std::expected<FolderNames, FileError> systemNames(const Path& path);

/// The rest of the line that begins with `name`, without the white space before it.
std::string_view valueAfter(std::string_view text, std::string_view name);

/// The decimal number at the start of `text`.
std::optional<std::int64_t> leadingNumber(std::string_view text);

/// Cuts the next word off `text`; empty at its end.
std::string_view nextWord(std::string_view& text);

/// The word as it was before the kernel wrote its blanks, line breaks and backslashes as "\040".
std::string unescaped(std::string_view word);
