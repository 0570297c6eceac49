#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// An address that others wrote, such as the link from which a file was downloaded, taken apart.
struct WebAddress {
  struct QueryItem {
    std::string name;
    std::optional<std::string> value;  ///< Nothing when the item has no "=".
  };

  std::string scheme;            ///< In lower case; empty for an address without one.
  std::vector<QueryItem> query;  ///< In its order. A "+" stays a "+".

  /// Nothing for a text that is no address.
  static std::optional<WebAddress> parse(std::string_view text);
};

/// The text with "%41" and the like replaced by the bytes that they stand for; nothing when one of them
/// is incomplete.
std::optional<std::string> percentDecoded(std::string_view text);
