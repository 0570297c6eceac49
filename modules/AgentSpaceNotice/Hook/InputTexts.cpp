#include "AgentSpaceNotice/Hook/InputTexts.h"

#include <algorithm>

#include "foundation/Json.h"

namespace {

/// Goes through a JSON text without making anything of it.
class Skimmer {
 public:
  explicit Skimmer(std::string_view text) : text_(text) {}

  bool isAtEnd() {
    skipSpace();
    return at_ >= text_.size();
  }

  /// Steps over `sign` if it comes next.
  bool skip(char sign) {
    if (isAtEnd() || text_[at_] != sign) return false;
    ++at_;
    return true;
  }

  /// The next text or value as it stands there. Nothing when there is none; reading can't go on then.
  std::optional<std::string_view> takeText() { return take(&Skimmer::skipText); }
  std::optional<std::string_view> takeValue() { return take(&Skimmer::skipValue); }

 private:
  std::optional<std::string_view> take(bool (Skimmer::*skipIt)()) {
    skipSpace();
    const size_t start = at_;
    if (!(this->*skipIt)()) return std::nullopt;
    return text_.substr(start, at_ - start);
  }

  bool skipText() {
    if (!skip('"')) return false;
    for (; at_ < text_.size(); ++at_) {
      if (text_[at_] == '"') return ++at_;
      if (text_[at_] == '\\') ++at_;
    }
    return false;
  }

  bool skipKey() { return skipText() && skip(':'); }

  bool skipValue() {
    std::string awaited;  // The closing brackets. A call for each level would need too much stack.
    while (true) {
      bool isFirstInside = true;
      if (skip('{')) {
        awaited += '}';
      } else if (skip('[')) {
        awaited += ']';
      } else if (skipText() || skipWord()) {
        isFirstInside = false;
      } else {
        return false;
      }
      while (!awaited.empty() && skip(awaited.back())) {
        awaited.pop_back();
        isFirstInside = false;
      }
      if (awaited.empty()) return true;
      if (!isFirstInside && !skip(',')) return false;
      if (awaited.back() == '}' && !skipKey()) return false;
    }
  }

  /// A number, true, false or null.
  bool skipWord() {
    constexpr std::string_view signs = "0123456789+-.Eabcdefghijklmnopqrstuvwxyz";
    const size_t start = at_;
    while (at_ < text_.size() && signs.contains(text_[at_])) ++at_;
    return at_ > start;
  }

  void skipSpace() {
    constexpr std::string_view space = " \n\r\t";
    while (at_ < text_.size() && space.contains(text_[at_])) ++at_;
  }

  const std::string_view text_;
  size_t at_ = 0;
};

/// The text that `json` is.
std::optional<std::string> decoded(std::string_view json) {
  if (!json.starts_with('"')) return std::nullopt;
  const auto value = Json::parse(json);
  return value ? std::optional(*value->text()) : std::nullopt;
}

}  // namespace

std::optional<InputTexts> readInputTexts(std::string_view document,
                                         std::initializer_list<std::string_view> keys) {
  Skimmer skimmer(document);
  if (!skimmer.skip('{')) return std::nullopt;
  InputTexts texts;
  if (!skimmer.skip('}')) {
    do {
      const auto key = skimmer.takeText();
      if (!key || !skimmer.skip(':')) return std::nullopt;
      const auto value = skimmer.takeValue();
      if (!value) return std::nullopt;
      const auto name = decoded(*key);
      if (name && std::ranges::find(keys, *name) != keys.end()) texts[*name] = decoded(*value);
    } while (skimmer.skip(','));
    if (!skimmer.skip('}')) return std::nullopt;
  }
  return skimmer.isAtEnd() ? std::optional(texts) : std::nullopt;
}
