/*
 * Turns identifiers and relative paths into keyed tokens, so that items can be matched without
 * showing the text behind them. `make` wraps a key in an HMAC-SHA256 function; `resourceToken` and
 * `pathToken` check their input and have `token` build the message, run that function and write
 * the code in hex after a fixed prefix. Tokens match only if the key, the root and the parts were
 * the same. `validate` checks the form alone and can't tell which key made a token.
 */
#include "CleanerCore/Unused/Comparison/DeltaBlameIdentityHMACProvider.h"

#include <algorithm>
#include <ranges>

#include "hashing/Sha256.h"

namespace {

using Error = DeltaBlameIdentityError;

constexpr size_t authenticationCodeByteCount = 32;

// Every token depends on these texts. They can never change.
constexpr std::string_view resourceDomain = "tidewell.delta-blame.identity-hmac.v1.resource";
// It differs from the resource domain, so a path and an identifier with the same text get
// different tokens.
constexpr std::string_view pathDomain = "tidewell.delta-blame.identity-hmac.v1.relative-path";

/// With its length before it, so that no other parts make the same message.
void append(std::string& message, std::string_view part) {
  // The length takes eight bytes, the highest first: 300 ends in the bytes 1 and 44. Without it,
  // "ab" and "c" would make the same message as "a" and "bc".
  for (int shift = 56; shift >= 0; shift -= 8) message += static_cast<char>(part.size() >> shift);
  message += part;
}

std::expected<std::string, Error> token(const DeltaBlameIdentityHMACProvider& provider,
                                        std::string_view domain, const DeltaBlameRootToken& root,
                                        std::span<const std::string> components) {
  if (root.rawValue.empty()) return std::unexpected(Error{Error::emptyRootToken});
  std::string message;
  append(message, domain);
  append(message, root.rawValue);
  for (const std::string& component : components) append(message, component);

  const Data code = provider.authenticationCode(message);
  if (code.bytes.empty()) return std::unexpected(Error{Error::emptyAuthenticationCode});
  if (code.bytes.size() != authenticationCodeByteCount)
    return std::unexpected(Error{Error::invalidAuthenticationCodeLength, code.bytes.size()});
  return std::string(DeltaBlameIdentityTokenValidator::tokenPrefix) + code.hex();
}

std::optional<Error::Kind> faultOf(std::string_view relativePath) {
  if (relativePath.empty()) return Error::emptyRelativePath;
  if (relativePath.starts_with('/')) return Error::absoluteRelativePath;
  const auto hasPart = [&](std::string_view name) {
    // The added slashes let the first and last part match like the others. "a/" and "a//b" both
    // have an empty part, while "a..b" has no ".." part.
    return ("/" + std::string(relativePath) + "/").contains("/" + std::string(name) + "/");
  };
  if (hasPart("..")) return Error::parentTraversal;
  if (hasPart(".") || hasPart("")) return Error::nonCanonicalRelativePath;
  return std::nullopt;
}

}  // namespace

std::expected<DeltaBlameIdentityHMACProvider, Error> DeltaBlameIdentityHMACProvider::make(std::string key) {
  if (key.empty()) return std::unexpected(Error{Error::emptyKey});
  return DeltaBlameIdentityHMACProvider{
      [key = std::move(key)](std::string_view message) { return hmacSha256(key, message); }};
}

std::expected<DeltaBlameResourceToken, Error> DeltaBlameIdentityHMACProvider::resourceToken(
    const DeltaBlameRootToken& rootToken, std::span<const std::string> stableIdentifierComponents) const {
  if (stableIdentifierComponents.empty())
    return std::unexpected(Error{Error::emptyStableIdentifierComponents});
  if (std::ranges::any_of(stableIdentifierComponents, &std::string::empty))
    return std::unexpected(Error{Error::emptyStableIdentifierComponent});
  auto text = token(*this, resourceDomain, rootToken, stableIdentifierComponents);
  if (!text) return std::unexpected(text.error());
  return DeltaBlameResourceToken{*std::move(text)};
}

std::expected<DeltaBlamePathToken, Error> DeltaBlameIdentityHMACProvider::pathToken(
    const DeltaBlameRootToken& rootToken, const std::string& relativePath) const {
  if (const auto fault = faultOf(relativePath)) return std::unexpected(Error{*fault});
  // The whole path goes in as one component and isn't split at its slashes.
  auto text = token(*this, pathDomain, rootToken, {&relativePath, 1});
  if (!text) return std::unexpected(text.error());
  return DeltaBlamePathToken{*std::move(text)};
}

std::expected<void, Error> DeltaBlameIdentityTokenValidator::validate(std::string_view token) {
  // Two hex digits for each byte make 64 after the prefix. Upper-case digits are refused.
  const size_t length = tokenPrefix.size() + 2 * authenticationCodeByteCount;
  const bool isToken = token.size() == length && token.starts_with(tokenPrefix)
                       && token.find_first_not_of("0123456789abcdef", tokenPrefix.size()) == token.npos;
  if (!isToken) return std::unexpected(Error{Error::invalidTokenFormat});
  return {};
}
