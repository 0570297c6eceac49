/*
 * Tokens are checked from both ends here: the exact bytes handed to the authentication function,
 * and the text made from the code it returns. Some tests build the provider around a lambda, which
 * lets them see the message or choose the code, while others use make with a key. Inputs that
 * cannot identify anything, and codes of the wrong length, must come back as errors and not as
 * tokens. The validator is run on made tokens as well as on handwritten ones, so the two sides
 * have to agree on the format.
 */
#include <gtest/gtest.h>

#include "CleanerCore/Unused/Comparison/DeltaBlameIdentityHMACProvider.h"
#include "testsupport/ErrorOf.h"

using namespace std::string_literals;
using enum DeltaBlameIdentityError::Kind;
using DeltaBlameIdentityTokenValidator::validate;

namespace {

const DeltaBlameRootToken root = {"r"};

// Success becomes nullopt, so one table can hold accepted and refused inputs side by side.
std::optional<DeltaBlameIdentityError::Kind> kindOf(const auto& result) {
  if (result) return std::nullopt;
  return result.error().kind;
}

}  // namespace

TEST(DeltaBlameIdentityHMACProvider, MakesTheTokensThatOldSnapshotsHold) {
  std::string message;
  // The 32 bytes are picked for the hex step: 0x0f must keep its leading zero, and 0xa0 has its
  // high bit set and shows that the last byte stays last.
  const DeltaBlameIdentityHMACProvider provider = {[&](std::string_view bytes) {
    message = bytes;
    return Data{std::string(31, '\x0f') + "\xa0"};
  }};
  // The second component is a single zero byte. The s suffix keeps it, where a plain C string
  // would be empty.
  const std::vector<std::string> components = {"ab", "\0"s};
  std::string digits;
  for (int count = 0; count < 31; ++count) digits += "0f";
  EXPECT_EQ(provider.resourceToken(root, components).value().rawValue, "hmac-sha256-v1:" + digits + "a0");
  // Every part follows its length as eight bytes, highest first: 0x2e is 46, the length of the
  // purpose text, then 1 for "r", 2 for "ab" and 1 for the zero byte. Any change to these bytes
  // changes the tokens and breaks the match with stored ones.
  EXPECT_EQ(message,
            "\0\0\0\0\0\0\0\x2e"
            "tidewell.delta-blame.identity-hmac.v1.resource"
            "\0\0\0\0\0\0\0\1r\0\0\0\0\0\0\0\2ab\0\0\0\0\0\0\0\1\0"s);
  // The path is framed just like a component, so only the purpose text, 0x33 or 51 bytes long,
  // keeps it apart from a resource.
  EXPECT_TRUE(provider.pathToken(root, "ab"));
  EXPECT_EQ(message,
            "\0\0\0\0\0\0\0\x33"
            "tidewell.delta-blame.identity-hmac.v1.relative-path"
            "\0\0\0\0\0\0\0\1r\0\0\0\0\0\0\0\2ab"s);
}

TEST(DeltaBlameIdentityHMACProvider, GivesEachThingItsOwnTokenForEachKey) {
  const auto provider = DeltaBlameIdentityHMACProvider::make("key").value();
  const auto other = DeltaBlameIdentityHMACProvider::make("another key").value();
  // All three lists join to "abc", so only the lengths in the message tell them apart.
  const std::vector<std::string> two = {"ab", "c"}, shifted = {"a", "bc"}, one = {"abc"};
  // A set drops equal strings, so a size of six proves that no two tokens collide.
  const std::set<std::string> tokens = {
      provider.resourceToken(root, two)->rawValue, provider.resourceToken(root, shifted)->rawValue,
      provider.resourceToken(root, one)->rawValue, provider.resourceToken({"other"}, one)->rawValue,
      provider.pathToken(root, "abc")->rawValue,   other.pathToken(root, "abc")->rawValue};
  EXPECT_EQ(tokens.size(), 6u);
  for (const std::string& token : tokens) EXPECT_TRUE(validate(token)) << token;
  EXPECT_EQ(provider.resourceToken(root, two), provider.resourceToken(root, two));
}

TEST(DeltaBlameIdentityHMACProvider, RefusesWhatIdentifiesNothing) {
  EXPECT_EQ(kindOf(DeltaBlameIdentityHMACProvider::make("")), emptyKey);
  const auto provider = DeltaBlameIdentityHMACProvider::make("key").value();
  const std::vector<std::string> hole = {"a", ""}, good = {"a"};
  // The root is empty in the first three calls, which shows that the components are checked before
  // the root.
  EXPECT_EQ(kindOf(provider.resourceToken({}, {})), emptyStableIdentifierComponents);
  EXPECT_EQ(kindOf(provider.resourceToken({}, hole)), emptyStableIdentifierComponent);
  EXPECT_EQ(kindOf(provider.resourceToken({}, good)), emptyRootToken);
  EXPECT_EQ(kindOf(provider.pathToken({}, "a")), emptyRootToken);

  // An empty kind means the path is accepted. Dots inside a longer name are fine, as in "a..b".
  // Paths with several faults fix the order: "/a/.." counts as absolute, and "./a//b/.." as parent
  // traversal before it counts as not canonical.
  const std::pair<const char*, std::optional<DeltaBlameIdentityError::Kind>> paths[] = {
      {"a/b", {}},
      {"a..b/.c/...", {}},
      {"", emptyRelativePath},
      {"/a/..", absoluteRelativePath},
      {"../a", parentTraversal},
      {"./a//b/..", parentTraversal},
      {"a/./b", nonCanonicalRelativePath},
      {".", nonCanonicalRelativePath},
      {"a//b", nonCanonicalRelativePath},
      {"a/", nonCanonicalRelativePath},
  };
  for (const auto& [path, kind] : paths) EXPECT_EQ(kindOf(provider.pathToken(root, path)), kind) << path;
}

TEST(DeltaBlameIdentityHMACProvider, RefusesCodesOfAnotherLength) {
  // The length is captured by copy because the inner function runs after withCode has returned.
  const auto withCode = [](size_t length) {
    return DeltaBlameIdentityHMACProvider{[=](std::string_view) { return Data{std::string(length, 'x')}; }};
  };
  EXPECT_EQ(errorOf(withCode(16).pathToken(root, "a")),
            (DeltaBlameIdentityError{invalidAuthenticationCodeLength, 16}));
  EXPECT_EQ(errorOf(withCode(0).pathToken(root, "a")), DeltaBlameIdentityError{emptyAuthenticationCode});
}

TEST(DeltaBlameIdentityTokenValidator, KnowsTheFormOfTokens) {
  const std::string digits(64, 'a');
  EXPECT_TRUE(validate("hmac-sha256-v1:" + digits));
  // Each text departs from the accepted form: 63 digits, 65 digits, another version, an uppercase
  // digit, a letter beyond f, no prefix, and nothing at all.
  for (const std::string& text :
       {"hmac-sha256-v1:" + digits.substr(1), "hmac-sha256-v1:" + digits + "a", "hmac-sha256-v2:" + digits,
        "hmac-sha256-v1:" + digits.substr(1) + "A", "hmac-sha256-v1:" + digits.substr(1) + "g", digits, ""s})
    EXPECT_EQ(kindOf(validate(text)), invalidTokenFormat) << text;
}
