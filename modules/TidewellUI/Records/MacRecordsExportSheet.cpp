#include "TidewellUI/Records/MacRecordsExportSheet.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellGroupedRow.h"
#include "TidewellUI/Design/TidewellSegmentedControl.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

namespace {

std::string label(MacRecordsExportTarget target, const TidewellCopy& copy) {
  switch (target) {
    case MacRecordsExportTarget::cleanupHistory:
      return copy.cleanupHistoryTitle();
    case MacRecordsExportTarget::cleanupScan:
      return copy.text("점검 결과", "Check results");
    case MacRecordsExportTarget::insightScan:
      return copy.text("파일 목록", "File lists");
  }
  return {};
}

}  // namespace

View MacRecordsExportSheet::body(ViewContext& context) const {
  struct Local {
    std::optional<MacRecordsExportTarget> target;
    ScanResultExportFormat format = ScanResultExportFormat::json;
    bool hidesPaths = true;
  };
  const auto local = context.state<Local>();
  const bool canExport = !availableTargets.empty();
  const MacRecordsExportTarget target =
      local->target.value_or(canExport ? availableTargets.front() : MacRecordsExportTarget::cleanupHistory);

  const std::string title = copy.text("기록 내보내기", "Export Records");
  const auto targets = [&] {
    std::vector<std::pair<MacRecordsExportTarget, std::string>> options;
    for (const MacRecordsExportTarget each : availableTargets) options.emplace_back(each, label(each, copy));
    return TidewellSegmentedControl<MacRecordsExportTarget>{
               {[=] { return target; }, [=](auto chosen) { local.set(&Local::target, chosen); }}, options}
           | accessibility({.label = title});
  };
  const View formats =
      TidewellSegmentedControl<ScanResultExportFormat>{
          local.binding(&Local::format),
          {{ScanResultExportFormat::json, "JSON"}, {ScanResultExportFormat::csv, "CSV"}}}
      | frame({.maxWidth = scaledFontSize(200, context)});
  const View privacy = button(
      TidewellGroupedRow{.title = copy.text("경로와 파일 이름 가리기", "Hide paths and file names"),
                         .detail = local->hidesPaths ? copy.redactedExportNote() : copy.fullExportNote(),
                         .accessory = TidewellRowAccessory::checkbox(local->hidesPaths)},
      [=] { local.set(&Local::hidesPaths, !local->hidesPaths); });
  const auto chosen = [=] {
    return MacRecordsExport{
        target, local->format,
        local->hidesPaths ? ReportExportPrivacyMode::redacted : ReportExportPrivacyMode::full};
  };
  const View buttons = hstack(
      {}, spacer(),
      button(copy.cancelTitle(), onCancel) | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered})
          | shortcut(Shortcut::cancelAction()),
      button(copy.text("내보내기…", "Export…"), [=, handOver = onExport] { handOver(chosen()); })
          | buttonStyle(TidewellButtonStyle{TidewellButtonKind::primary})
          | shortcut(Shortcut::defaultAction()) | disabled(!canExport));
  const double width = scaledFontSize(480, context);
  return vstack({.alignment = Alignment::leading, .spacing = 18},
                text(title) | tidewellFont({20, Weight::semibold})
                    | foreground(TidewellDesign::palette(context).ink) | accessibility({.isHeader = true}),
                when(availableTargets.size() > 1, targets), formats, privacy, buttons)
         | padding(24) | frame({.idealWidth = width, .maxWidth = width, .alignment = Alignment::leading})
         | tidewellSurface(TidewellSurfaceLevel::base);
}
