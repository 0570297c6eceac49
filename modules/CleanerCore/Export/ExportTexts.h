#pragma once

#include "CleanerCore/Model/ReportExportPrivacyMode.h"
#include "CleanerCore/Model/ReportExportRedactor.h"

/// The texts of one export, as its privacy mode wants them: tokens, or what they are, made valid text.
class ExportTexts {
 public:
  explicit ExportTexts(ReportExportPrivacyMode mode)
      : isRedacted_(mode == ReportExportPrivacyMode::redacted) {}

  std::string path(std::string_view path, std::string_view label);
  std::string name(std::string_view name, std::string_view label);
  std::string id(std::string_view id, std::string_view label);
  std::string text(std::string_view text, std::string_view label);

 private:
  const bool isRedacted_;
  ReportExportRedactor redactor_;
};
