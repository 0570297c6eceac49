#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

/// Stands in a stored text for the place that it was about.
inline constexpr std::string_view omittedPlace = "…";

/// Replaces the texts of one export that could identify something by tokens such as "<path:candidate-3>":
/// what kind of text stood there, in which field, and a running number. Equal texts get equal tokens.
///
///     ReportExportRedactor redactor;  // One for each export.
///     row.path = redactor.redactPath(item.url.bytes(), "candidate");
///
/// Each kind counts on its own. A text that comes again under another label keeps its first token, and
/// an empty text stays empty.
class ReportExportRedactor {
 public:
  std::string redactPath(std::string_view path, std::string_view label);
  std::string redactName(std::string_view name, std::string_view label);
  std::string redactID(std::string_view id, std::string_view label);
  std::string redactText(std::string_view text, std::string_view label);

 private:
  using Tokens = std::unordered_map<std::string, std::string>;

  Tokens pathTokens_;
  Tokens nameTokens_;
  Tokens idTokens_;
  Tokens textTokens_;
};

/// The label in lower case, with one hyphen for whatever stands between its letters and numbers;
/// "item" when there are none.
std::string redactionLabelSlug(std::string_view label);

// Whether a text for people names a path. One counts at the start of the text and after white space,
// quotation marks, opening brackets and ",", ":", ";", "=": "and/or" is none.

/// "~/notes" or "~ann/".
bool containsHomeRelativePath(std::string_view text);
/// "/home/ann".
bool containsAbsolutePath(std::string_view text);
