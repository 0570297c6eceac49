/*
 * Picks a few members out of a JSON object and checks only the structure of the rest. The Skimmer
 * moves forward through the text, and readMembers cuts out the slice between two of its positions
 * to decode a key or a wanted value. A structural fault anywhere discards what was already read,
 * whereas a wanted value that can't be decoded merely becomes null.
 */
#include "AgentSpaceNotice/Hook/InputMembers.h"

#include <algorithm>

namespace {

/// Goes through a JSON text without making anything of it. The functions return false at the first fault.
class Skimmer {
 public:
  explicit Skimmer(std::string_view text) : text_(text) {}

  size_t at() const { return at_; }

  bool isAtEnd() {
    skipSpace();
    return at_ == text_.size();
  }

  /// Steps over `sign` if it comes next.
  bool skip(char sign) {
    skipSpace();
    if (at_ == text_.size() || text_[at_] != sign) return false;
    ++at_;
    return true;
  }

  bool skipText() {
    if (!skip('"')) return false;
    for (; at_ < text_.size(); ++at_) {
      // The position is at least 2 here, so it converts to true.
      if (text_[at_] == '"') return ++at_;
      // Together with the loop's own step this passes the escaped character, so that \" doesn't
      // end the text.
      if (text_[at_] == '\\') ++at_;
    }
    return false;
  }

  /// Steps over one value, however deep.
  bool skipValue() {
    std::string awaited;  // The closing brackets. A call for each level would need too much stack.
    while (true) {
      bool isFirstInside = true;
      if (skip('{')) {
        awaited += '}';
      } else if (skip('[')) {
        awaited += ']';
      } else if (skipScalar()) {
        isFirstInside = false;
      } else {
        return false;
      }
      // One value can end several levels. In [{"a":1}] the brackets awaited after the 1 are "]}",
      // and both are taken here. A closed container is itself a finished value, so a comma must
      // follow it like any other.
      while (!awaited.empty() && skip(awaited.back())) {
        awaited.pop_back();
        isFirstInside = false;
      }
      if (awaited.empty()) return true;
      // Right after an opening bracket no comma is taken, so [,1] fails at the next value. [1,]
      // fails too, as "]" starts no value.
      if (!isFirstInside && !skip(',')) return false;
      if (awaited.back() == '}' && !skipKey()) return false;
    }
  }

 private:
  bool skipKey() { return skipText() && skip(':'); }

  bool skipScalar() {
    skipSpace();
    if (at_ < text_.size() && text_[at_] == '"') return skipText();
    const size_t start = at_;
    while (at_ < text_.size() && isWordOrNumber(text_[at_])) ++at_;
    // Only the characters are checked: 1.2.3 passes as a scalar, and decoding judges it if the
    // value is wanted.
    return at_ > start;
  }

  static bool isWordOrNumber(char c) {
    return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == 'E' || c == '.' || c == '+' || c == '-';
  }

  void skipSpace() {
    while (at_ < text_.size() &&
           (text_[at_] == ' ' || text_[at_] == '\n' || text_[at_] == '\r' || text_[at_] == '\t'))
      ++at_;
  }

  const std::string_view text_;
  size_t at_ = 0;
};

}  // namespace

std::optional<JsonObject> readMembers(std::string_view text, std::initializer_list<std::string_view> keys) {
  Skimmer skimmer(text);
  if (!skimmer.skip('{')) return std::nullopt;
  JsonObject members;
  if (skimmer.skip('}')) return skimmer.isAtEnd() ? std::optional(members) : std::nullopt;
  do {
    const size_t keyStart = skimmer.at();
    if (!skimmer.skipText()) return std::nullopt;
    const auto key = Json::parse(text.substr(keyStart, skimmer.at() - keyStart));
    if (!skimmer.skip(':')) return std::nullopt;
    const size_t valueStart = skimmer.at();
    if (!skimmer.skipValue()) return std::nullopt;
    // `continue` goes on to the loop's condition, so the comma is still consumed. A key that can't
    // be decoded counts as unwanted.
    if (!key || std::ranges::find(keys, *key->text()) == keys.end()) continue;
    // When a key is repeated, the last value stands.
    members[*key->text()] = Json::parse(text.substr(valueStart, skimmer.at() - valueStart)).value_or(Json());
  } while (skimmer.skip(','));
  if (!skimmer.skip('}') || !skimmer.isAtEnd()) return std::nullopt;
  return members;
}
