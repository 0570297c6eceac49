#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "CleanerCore/Export/ScanResultExportFormat.h"
#include "CleanerCore/Model/ReportExportPrivacyMode.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

enum class MacRecordsExportTarget { cleanupHistory, cleanupScan, insightScan };

struct MacRecordsExport {
  MacRecordsExportTarget target = {};
  ScanResultExportFormat format = ScanResultExportFormat::json;
  ReportExportPrivacyMode privacyMode = ReportExportPrivacyMode::redacted;

  bool operator==(const MacRecordsExport&) const = default;
};

/// Asks what to export, and how. Paths are hidden unless the user wants them.
struct MacRecordsExportSheet {
  std::vector<MacRecordsExportTarget> availableTargets;
  TidewellCopy copy;
  std::function<void(MacRecordsExport)> onExport;
  std::function<void()> onCancel;

  View body(ViewContext& context) const;
};
