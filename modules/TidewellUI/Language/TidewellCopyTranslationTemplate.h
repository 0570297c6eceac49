#pragma once

#include <expected>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// An English sentence with holes for names and numbers, and its translation.
///
/// In "{0} of {1} used" a hole takes any text on one line, as little as possible. Others say what
/// they take, as in "{0:digits} failed"; resources/languages/README.md lists them. The translation
/// has each hole once, in the order that its language needs.
class TidewellCopyTranslationTemplate {
 public:
  /// Says what is wrong with a pair that doesn't follow these rules. `pattern` must outlive the result.
  static std::expected<TidewellCopyTranslationTemplate, std::string> parse(std::string_view pattern,
                                                                           std::string replacement);

  /// The translation of a text that is such a sentence from end to end, and nothing for any other.
  /// What stood in the holes is put in as it was, also when it looks like a hole itself. The time
  /// grows with the length of the text and no faster.
  std::optional<std::string> translate(std::string_view english) const;

 private:
  enum class Kind { shortest, optional, longest, digits, amount, noComma };
  /// A hole and the fixed text behind it.
  struct Part {
    Kind kind;
    bool isLeftOut;  ///< The translation does without it.
    std::string_view then;
  };

  static bool accepts(Kind kind, std::string_view text, size_t at);
  bool mayFit(std::string_view text) const;
  std::vector<std::string_view> fillingsIn(std::string_view text) const;

  std::string_view start_;
  std::vector<Part> parts_;
  std::string replacement_;
};
