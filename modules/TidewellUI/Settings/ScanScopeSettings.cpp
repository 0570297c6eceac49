#include "TidewellUI/Settings/ScanScopeSettings.h"

#include "CleanerCore/Scan/DeviceFileRootMatch.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MacSettingsDisclosureRow.h"
#include "TidewellUI/Page/MacSettingsGroup.h"
#include "TidewellUI/Wording/CandidateTitle.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "TidewellUI/Wording/SkippedItemTexts.h"
#include "views/Views.h"

View IgnoredItemsSection::body(ViewContext&) const {
  const View rows =
      items.empty() ? View(MacSettingsRow{copy.ignoreListEmptyText()})
                    : forEach(items, &IgnoredCleanupItem::id, [&](const auto& item) { return row(item); });
  return vstack(
      {.alignment = Alignment::leading, .spacing = 6}, MacSettingsGroup{copy.ignoreListTitle(), rows},
      MacSettingsNote{.text = copy.ignoreListExplanation(), .insetsToGroupText = true},
      when(!items.empty(), [&] {
        return button(copy.clearIgnoreListTitle(), onShowAllAgain)
               | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet}) | padding({.horizontal = 10});
      }));
}

View IgnoredItemsSection::row(const IgnoredCleanupItem& item) const {
  const Path path(item.path);
  // The files of phones and tablets have names that nobody knows.
  const auto deviceFiles = DeviceFileRootMatch::match(path);
  const CleanupCandidate asFound = {.url = path, .displayName = item.displayName, .category = item.category};
  const std::string title =
      deviceFiles ? copy.categoryName(deviceFiles->category) : candidateTitle(asFound, copy);
  const std::string place = tildeAbbreviatedPath(path), showAgain = copy.showAgainTitle();
  return MacSettingsRow{
      .title = title,
      .detail = place + "\n"
                + copy.text("{}, {}. {}", "From {}, {}. {}", copy.categoryName(item.category),
                            formattedByteCount(item.sizeBytes, copy),
                            copy.ignoredItemStatus(item.duration, item.expiresAt)),
      .trailing = button(showAgain, [show = onShowAgain, id = item.id] { show(id); })
                  | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered})
                  | accessibility({.label = showAgain + ", " + title, .hint = place}) | pressedRowByRow()
                  | idealSize()};
}

View ProtectedPathsSection::body(ViewContext& context) const {
  const std::vector<std::string> rules = {
      copy.text("정리 전 항상 현재 스캔 결과를 기준으로 확인합니다.",
                "Always review the current scan result before cleaning."),
      copy.skipDefaultsNote(),
      copy.text("키링·메일·브라우저 프로필처럼 민감한 위치는 보호되는 위치로 보고 정리하지 않습니다.",
                "Sensitive places such as key rings, mail and browser profiles are protected."),
      copy.trashFirstNote()};
  const auto line = [color = TidewellDesign::palette(context).ink](const std::string& rule) {
    return text(rule) | tidewellFont({14}) | foreground(color) | idealHeight();
  };
  return MacSettingsGroup{.rows = MacSettingsDisclosureRow{
                              copy.text("보호 경로", "Protected paths"),
                              copy.text("시스템과 프로그램 보호", "System and programs protected"),
                              isExpanded,
                              vstack({.alignment = Alignment::leading, .spacing = 8}, forEach(rules, line))}};
}
