/*
 * Hands each text to the redactor or, in a full export, makes it valid UTF-8. Tokens depend on the
 * redactor's state, so one object must serve a whole export.
 */
#include "CleanerCore/Export/ExportTexts.h"

#include "foundation/Utf8.h"

std::string ExportTexts::path(std::string_view path, std::string_view label) {
  return isRedacted_ ? redactor_.redactPath(path, label) : validUtf8(path);
}

std::string ExportTexts::name(std::string_view name, std::string_view label) {
  return isRedacted_ ? redactor_.redactName(name, label) : validUtf8(name);
}

std::string ExportTexts::id(std::string_view id, std::string_view label) {
  return isRedacted_ ? redactor_.redactID(id, label) : validUtf8(id);
}

std::string ExportTexts::text(std::string_view text, std::string_view label) {
  return isRedacted_ ? redactor_.redactText(text, label) : validUtf8(text);
}
