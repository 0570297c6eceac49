#include "TidewellUI/Records/MacRecordsExportSheet.h"

#include <algorithm>

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellGroupedRow.h"
#include "TidewellUI/Design/TidewellSegmentedControl.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/PageScroll.h"
#include "views/Views.h"

namespace {

struct Choice {
  std::optional<MacRecordsExportTarget> target = {};
  ScanResultExportFormat format = ScanResultExportFormat::json;
  bool hidesPaths = true;
};

/// What was chosen may have gone meanwhile.
std::optional<MacRecordsExportTarget> chosenOrFirst(std::optional<MacRecordsExportTarget> chosen,
                                                    const std::vector<MacRecordsExportTarget>& available) {
  if (available.empty()) return std::nullopt;
  const bool isThere = std::ranges::find(available, chosen) != available.end();
  return isThere ? chosen : available.front();
}

}  // namespace

View MacRecordsExportSheet::body(ViewContext& context) const {
  const auto choice = context.state<Choice>();
  const std::string title = copy.text("기록 내보내기", "Export Records");
  const std::optional<MacRecordsExportTarget> target = chosenOrFirst(choice->target, availableTargets);

  const auto targets = [&] {
    std::vector<std::pair<MacRecordsExportTarget, std::string>> options;
    for (const MacRecordsExportTarget each : availableTargets) options.emplace_back(each, label(each));
    const Binding<MacRecordsExportTarget> selection = {
        [target] { return *target; },
        [choice](MacRecordsExportTarget chosen) { choice.set(&Choice::target, chosen); }};
    return TidewellSegmentedControl<MacRecordsExportTarget>{selection, std::move(options)}
           | accessibility({.label = title});
  };
  const View privacy =
      TidewellGroupedRow{.title = copy.text("경로와 파일 이름 가리기", "Hide paths and file names"),
                         .detail = choice->hidesPaths ? copy.redactedExportNote() : copy.fullExportNote(),
                         .accessory = TidewellRowAccessory::checkbox(choice->hidesPaths)};
  const auto exportChosen = [choice, target, onExport = onExport] {
    using enum ReportExportPrivacyMode;
    if (target) onExport({*target, choice->format, choice->hidesPaths ? redacted : full});
  };
  const StackOptions column = {.alignment = Alignment::leading, .spacing = 18};
  const View choices =
      vstack(column,
             text(title) | tidewellFont({20, Weight::semibold})
                 | foreground(TidewellDesign::palette(context).ink) | accessibility({.isHeader = true}),
             when(availableTargets.size() > 1, targets),
             TidewellSegmentedControl<ScanResultExportFormat>{
                 choice.binding(&Choice::format),
                 {{ScanResultExportFormat::json, "JSON"}, {ScanResultExportFormat::csv, "CSV"}}}
                 | frame({.width = scaledFontSize(200, context)}),
             button(privacy, [choice] { choice.set(&Choice::hidesPaths, !choice->hidesPaths); })
                 | buttonStyle(PlainButtonStyle()));
  const View buttons = hstack({.spacing = 8}, spacer(),
                              button(copy.cancelTitle(), onCancel)
                                  | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered})
                                  | shortcut(Shortcut::cancelAction()) | idealSize(),
                              button(copy.text("내보내기…", "Export…"), exportChosen)
                                  | buttonStyle(TidewellButtonStyle{TidewellButtonKind::primary})
                                  | shortcut(Shortcut::defaultAction()) | disabled(!target) | idealSize());
  // With the largest texts, the choices can be higher than the window.
  return vstack(column, pageScroll(choices | fillWidth(Alignment::leading)), buttons) | padding(24)
         | frame({.width = std::min(scaledFontSize(480, context), 720.0)})
         | tidewellSurface(TidewellSurfaceLevel::base);
}

std::string MacRecordsExportSheet::label(MacRecordsExportTarget target) const {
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
