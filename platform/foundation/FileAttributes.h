#pragma once

#include "foundation/Descriptor.h"

/// What files and folders have beside their content.
namespace files {

/// Whether an error only says that a volume can't keep a detail. Nobody would do without a copy for it.
bool isOnlyUnsupported(int error);

/// Lets the owner of an open folder change what is in it.
std::expected<void, FileError> makeWritable(const Descriptor& folder);

std::expected<void, FileError> copyExtendedAttributes(const Descriptor& from, const Descriptor& to);

}  // namespace files
