#pragma once

#include <functional>
#include <span>

#include "CleanerCore/Unused/Comparison/DeltaBlameValue.h"

struct DeltaBlameIdentityError {
  enum class Kind {
    invalidAuthenticationCodeLength,  ///< With the length.
    emptyKey,
    emptyAuthenticationCode,
    invalidTokenFormat,
    emptyRootToken,
    emptyStableIdentifierComponents,
    emptyStableIdentifierComponent,
    emptyRelativePath,
    absoluteRelativePath,
    parentTraversal,           ///< A ".." in the path.
    nonCanonicalRelativePath,  ///< A "." in the path, or nothing between two slashes or at its end.
  };
  using enum Kind;

  Kind kind;
  size_t actual = 0;

  bool operator==(const DeltaBlameIdentityError&) const = default;
};

/// Makes the tokens by which snapshots recognise files and places. With the same key the same thing always
/// has the same token; without it, nobody can tell what a token stands for.
struct DeltaBlameIdentityHMACProvider {
  /// Gives 32 bytes that only the holder of the key can make of a message.
  std::function<Data(std::string_view message)> authenticationCode;

  /// With HMAC-SHA-256 and a secret key of any length.
  static std::expected<DeltaBlameIdentityHMACProvider, DeltaBlameIdentityError> make(std::string key);

  /// The thing in that root that all of `stableIdentifierComponents` together identify.
  std::expected<DeltaBlameResourceToken, DeltaBlameIdentityError> resourceToken(
      const DeltaBlameRootToken& rootToken, std::span<const std::string> stableIdentifierComponents) const;
  /// The place in that root. Nothing in the path is made equal, neither letter case nor accents.
  std::expected<DeltaBlamePathToken, DeltaBlameIdentityError> pathToken(
      const DeltaBlameRootToken& rootToken, const std::string& relativePath) const;
};

namespace DeltaBlameIdentityTokenValidator {

inline constexpr std::string_view tokenPrefix = "hmac-sha256-v1:";

/// Whether the text has the form of a token: the prefix and 64 lower-case hexadecimal digits.
std::expected<void, DeltaBlameIdentityError> validate(std::string_view token);

}  // namespace DeltaBlameIdentityTokenValidator
