#pragma once

#include "foundation/Descriptor.h"

/// What a copy of a file takes over beside its content.
namespace files {

/// Whether an error only says that a volume can't keep a detail. Nobody would do without a copy for it.
bool isOnlyUnsupported(int error);

std::expected<void, FileError> copyExtendedAttributes(const Descriptor& from, const Descriptor& to);

}  // namespace files
