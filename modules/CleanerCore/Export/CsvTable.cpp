/*
 * Each field is made valid UTF-8, then guarded against being read as a formula, then quoted if it
 * needs it.
 */
#include "CleanerCore/Export/CsvTable.h"

#include "foundation/Utf8.h"
#include "text/Characters.h"

namespace {

// Looks past leading white space and control characters, so " =1" counts too; an empty or blank
// field doesn't.
bool looksLikeFormula(std::string_view field) {
  for (size_t at = 0; at < field.size();) {
    const Utf8Step step = nextUtf8(field, at);
    if (!isWhiteSpace(step.codePoint) && !isControl(step.codePoint))
      return std::u32string_view(U"+-=@").contains(step.codePoint);
    at += step.length;
  }
  return false;
}

void appendField(std::string& text, std::string field) {
  field = validUtf8(field);
  // Comes before the quoting, so the apostrophe ends up inside the quotes: =a,b becomes "'=a,b".
  if (looksLikeFormula(field)) field.insert(0, 1, '\'');
  if (field.find_first_of(",\"\n\r") == field.npos) {
    text += field;
    return;
  }
  text += '"';
  for (const char byte : field) text.append(byte == '"' ? 2 : 1, byte);
  text += '"';
}

}  // namespace

std::string csvTable(const std::vector<std::vector<std::string>>& rows) {
  std::string text;
  for (const auto& row : rows) {
    for (const std::string& field : row) {
      if (&field != &row.front()) text += ',';
      appendField(text, field);
    }
    text += '\n';
  }
  return text;
}
