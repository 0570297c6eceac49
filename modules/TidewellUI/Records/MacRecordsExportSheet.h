#pragma once

#include <functional>
#include <vector>

#include "CleanerCore/Export/ScanResultExportFormat.h"
#include "CleanerCore/Model/ReportExportPrivacyMode.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// What can be exported from the page of records, in the order in which it's offered.
enum class MacRecordsExportTarget { cleanupHistory, cleanupScan, insightScan };

struct MacRecordsExport {
  MacRecordsExportTarget target = {};
  ScanResultExportFormat format = ScanResultExportFormat::json;
  ReportExportPrivacyMode privacyMode = ReportExportPrivacyMode::redacted;

  bool operator==(const MacRecordsExport&) const = default;
};

/// Lets the user choose what to export, to which kind of file, and whether it may name things.
struct MacRecordsExportSheet {
  std::vector<MacRecordsExportTarget> availableTargets;
  TidewellCopy copy;
  std::function<void(MacRecordsExport)> onExport;
  std::function<void()> onCancel;

  View body(ViewContext& context) const;

 private:
  std::string label(MacRecordsExportTarget target) const;
};
