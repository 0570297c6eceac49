#include "TidewellUI/Settings/DisplaySettings.h"

#include <algorithm>
#include <cmath>

#include "TidewellUI/Animals/MacNowAnimalChooser.h"
#include "TidewellUI/Design/StoredChoice.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellLookTexts.h"
#include "TidewellUI/Design/TidewellSegmentedControl.h"
#include "TidewellUI/Language/TidewellLocalizer.h"
#include "TidewellUI/Page/MacSettingsRow.h"
#include "views/Views.h"

namespace {

/// Makes a control of equal segments wide enough for the longest title, also once that one is chosen and
/// drawn bolder.
View wideEnough(View control, const std::vector<std::string>& titles) {
  const auto rule = [](const ProposedSize& proposal, const std::vector<LayoutChild>& children) {
    constexpr double leastWidth = 260;
    double segment = 0;
    for (size_t index = 1; index < children.size(); ++index)
      segment = std::max(segment, std::ceil(children[index].size({}).width) + 16);
    const auto count = static_cast<double>(children.size() - 1);
    const double ideal = std::max(leastWidth, std::ceil(2 * (count - 1) + segment * count + 4));
    const ProposedSize offer = {proposal.width ? std::min(*proposal.width, ideal) : ideal, proposal.height};
    LayoutResult result = {children.front().size(offer)};
    result.place(children.front(), {}, offer);
    return result;
  };
  const auto measured = [](const std::string& title) {
    return text(title) | tidewellFont({14, Weight::semibold});
  };
  return layout(rule, group(std::move(control), forEach(titles, measured)));
}

/// All values of a setting side by side.
template <NamedEnumeration Choice>
View segments(const Binding<Choice>& selection, std::string (*name)(Choice, const TidewellCopy&),
              const TidewellCopy& copy, Accessibility words) {
  std::vector<std::pair<Choice, std::string>> options;
  std::vector<std::string> titles;
  for (const Choice choice : allCases<Choice>()) {
    titles.push_back(name(choice, copy));
    options.emplace_back(choice, titles.back());
  }
  return wideEnough(TidewellSegmentedControl<Choice>{selection, std::move(options)}, titles)
         | accessibility(std::move(words));
}

}  // namespace

View LanguageRow::body(ViewContext&) const {
  const Binding<AppLanguage> language = {
      [current = copy.language] { return current; },
      [](AppLanguage chosen) { Settings::standard().set(appLanguageStorageKey, rawValue(chosen)); }};
  std::vector<std::pair<AppLanguage, std::string>> options;
  for (const AppLanguage each : allCases<AppLanguage>()) options.emplace_back(each, nativeName(each));
  const std::string hint = TidewellLocalizer(copy.language).string(TidewellI18nKey::settingsLanguageBody);
  return MacSettingsRow{.title = copy.languageTitle(),
                        .trailing = picker(copy.languageTitle(), language, std::move(options))
                                    | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered})
                                    | accessibility({.hint = hint}) | idealSize()};
}

View AppearanceRow::body(ViewContext& context) const {
  return MacSettingsRow{
      .title = copy.text("화면 모드", "Appearance"),
      .trailing = segments(storedChoice(context, appearanceModeStorageKey, TidewellAppearanceMode::system),
                           appearanceModeName, copy,
                           {.label = copy.text("앱 화면 모드", "App appearance mode"),
                            .hint = copy.text("데스크톱 설정을 따르거나, 이 앱의 모드를 따로 고를 수 있어요.",
                                              "Follow the desktop, or give this app a look of its own.")})};
}

View TextSizeRow::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const auto scale = storedChoice(context, textScaleStorageKey, TidewellTextScale::large);
  const std::string title = copy.text("글자 크기", "Text size");
  const View row = MacSettingsRow{
      .title = title,
      .trailing = segments(
          scale, textScaleName, copy,
          {.label = title,
           .hint = copy.text(
               "대시보드와 상태 패널의 글자 크기예요. 표준, 크게, 아주 크게 중에서 고르세요.",
               "The text size of the dashboard and the status panel: Standard, Large, or Extra Large.")})};
  // What the choice itself does, whatever the desktop's own text size adds.
  const double size = scaledFontSize(14, scale.get(), DynamicTypeSize::large);
  const View preview =
      text(copy.text("미리보기: 대용량 파일 3.2GB 발견", "Preview: Found a 3.2 GB large file")) | font({size})
      | foreground(palette.ink) | lineLimit(1) | shrinkingTo(0.6)
      | padding({.horizontal = 18, .vertical = 10}) | fillWidth(Alignment::leading)
      | accessibility({.label = sizePreviewLabel(scale.get(), copy)});
  return vstack({.spacing = 0}, row,
                palette.separator | frame({.height = 1, .maxWidth = unlimited}) | accessibilityHidden(),
                preview);
}

View MainAnimalRow::body(ViewContext& context) const {
  const TidewellCopy& copy = info.copy;
  const std::string title = copy.text("메인 동물", "Main animal");
  const auto animal = storedChoice(context, mainAnimalStorageKey, MacNowAnimal::cat);
  const std::string whereItShows =
      iconSync ? iconSync->caption(copy)
               : copy.text("앱이 꺼져 있을 때는 작업 표시줄과 앱 메뉴의 아이콘이 바뀌지 않아요.",
                           "The icon in the dock and the app menu doesn't change while the app is closed.");
  return MacSettingsRow{.title = title,
                        .detail = whereItShows,
                        .info = info,
                        .trailing = MacMainAnimalChooser{title, animal, copy}};
}
