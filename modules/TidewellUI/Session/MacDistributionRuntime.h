#pragma once

#include <optional>
#include <string>

/// Tells the two editions of the program apart. From any thread.
namespace MacDistributionRuntime {

/// Whether this is the edition that the maker hands out himself. It looks at the disk without being shown
/// each folder first, and cleans up by itself if people want that.
bool isDeveloperID();

/// The rule: no sandbox, for certain, and the channel that the program's bundle names.
bool isDeveloperID(std::optional<bool> appSandboxEntitlement,
                   const std::optional<std::string>& distributionChannel);

/// Whether this process may only open what people have shown it.
bool isSandboxed();

}  // namespace MacDistributionRuntime
