#include "TidewellUI/Check/MacCheckResultBundleRow.h"

#include <algorithm>

#include "TidewellUI/Check/MacCheckBundleEmptyState.h"
#include "TidewellUI/Design/MacCheckBundlePressableStyle.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellGlyph.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/Cards.h"
#include "TidewellUI/Page/OffBecause.h"
#include "TidewellUI/Page/RowArrow.h"
#include "TidewellUI/Page/RowText.h"
#include "TidewellUI/Page/SizeText.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "foundation/Task.h"
#include "views/Views.h"

namespace {

/// Of what can be pressed in the row.
constexpr double leastHeight = 36;

/// A round box in the colour of its group.
struct BundleCheckbox {
  MacCheckBundle bundle;
  MacCheckRowSelection selection;

  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    const double side = scaledFontSize(24, context);
    const Color tint = TidewellDesign::bundleTint(bundle, context[Environment::colorScheme]);
    View mark;
    if (selection == MacCheckRowSelection::some) {
      const double width = side * 14 / 24;
      mark = roundedRectangle(1).filled(palette.background)
             | frame({.width = width, .height = std::max(width / 6, 2.0)});
    } else if (selection == MacCheckRowSelection::all) {
      mark = TidewellGlyphView{TidewellGlyph::checkmark, 14} | foreground(palette.background);
    }
    const bool isChosen = selection != MacCheckRowSelection::none;
    return zstack(Alignment::center, when(isChosen, [&] { return circle().filled(tint); }),
                  circle().border(isChosen ? tint : palette.controlBorder, 2), mark)
           | frame({.width = side, .height = side}) | opacity(context[Environment::isEnabled] ? 1 : 0.4)
           | padding({.horizontal = 4});
  }
};

/// Shines over the row for a moment after it has come back.
struct ReturnLight {
  Color color;
  struct Local {
    bool isOn = true;
  };

  static Task fade(State<Local> local) {
    co_await Task::sleep(0.6);
    withAnimation(Animation::easeOut(0.9), [&] { local.set(&Local::isOn, false); });
  }

  View body(ViewContext& context) const {
    const auto local = context.state<Local>();
    // Light texts lie on it in the dark.
    const double strength = context[Environment::colorScheme] == ColorScheme::dark ? 0.3 : 0.5;
    return roundedRectangle(RowCard::cornerRadius).filled(color) | opacity(local->isOn ? strength : 0)
           | task([local] { return fade(local); });
  }
};

}  // namespace

bool isReadyToChoose(const MacCheckBundleRow& row) {
  const bool hasLooked = row.lookState.value_or(MacAppCacheLookState::looked) == MacAppCacheLookState::looked;
  const bool isUnread = row.bytes == 0 && row.bound == MacCheckBound::lowerBound;
  return hasLooked && !isUnread;
}

View MacCheckResultBundleRow::body(ViewContext& context) const {
  const ColorScheme scheme = context[Environment::colorScheme];
  const Color tint = TidewellDesign::bundleTint(row.id, scheme);
  const Shape card = roundedRectangle(RowCard::cornerRadius);
  const View light = when(isBack, [&] { return ReturnLight{tint}; });
  const View content = hstack({.spacing = 12}, checkbox(), words(context));
  // Always the same modifiers, or else the row would be another one and its check box lose the focus.
  const bool isChosen = row.selection != MacCheckRowSelection::none;

  // The paler colour does for the fill on light grounds as well.
  const Color fill = TidewellDesign::bundleTint(row.id).withOpacity(!isChosen                     ? 0
                                                                    : scheme == ColorScheme::dark ? 0.12
                                                                                                  : 0.18);
  return content | rowCard({.backdrop = zstack(Alignment::center, card.filled(fill), light)})
         | overlay(card.border(tint.withOpacity(isChosen ? 0.45 : 0), 1));
}

View MacCheckResultBundleRow::checkbox() const {
  const View box = BundleCheckbox{row.id, row.selection};
  if (!isReadyToChoose(row)) return box | accessibilityHidden();
  return button(box | frame({.minHeight = leastHeight}), onToggle)
         | buttonStyle(MacCheckBundlePressableStyle()) | withoutFocusRing()
         | accessibility({.label = bundleTitle(row.id, copy),
                          .isOn = row.selection == MacCheckRowSelection::all,
                          .isMixed = row.selection == MacCheckRowSelection::some});
}

View MacCheckResultBundleRow::words(ViewContext& context) const {
  const std::string title = bundleTitle(row.id, copy);
  const RowText text = {.title = title, .detail = bundleCaution(row.id, copy), .value = value()};
  if (!isReadyToChoose(row)) return hstack({.spacing = 12}, text, RowArrow() | invisible());

  const auto isFocused = context.state(wantsFocus);
  const std::string size = row.bytes ? ", " + boundedSize(*row.bytes, row.bound, copy) : "";
  return button(hstack({.spacing = 12}, text, RowArrow()) | frame({.minHeight = leastHeight}), onOpen)
         | buttonStyle(MacCheckBundlePressableStyle()) | withoutFocusRing() | focused(isFocused.binding())
         | accessibility({.label = title + size, .hint = text.detail});
}

View MacCheckResultBundleRow::value() const {
  if (isReadyToChoose(row))
    return when(row.bytes, [&](std::int64_t bytes) { return SizeText{boundedSize(bytes, row.bound, copy)}; });

  const auto lookState = row.lookState.value_or(MacAppCacheLookState::looked);
  const std::string state = lookState == MacAppCacheLookState::looked
                                ? candidateNoteText(MacCheckCandidateNoteKind::partlyUnread, copy)
                                : emptyStateText(emptyState(row), copy);
  std::optional<std::string> look;
  if (lookState == MacAppCacheLookState::notLooked) look = copy.text("보기", "Look");
  if (lookState == MacAppCacheLookState::couldNotLook) look = copy.text("다시 보기", "Look again");
  return hstack({.spacing = 10}, when(lookState == MacAppCacheLookState::looking, [] { return spinner(); }),
                SizeText{.text = state, .isNumber = false}, when(look, [&](const std::string& title) {
                  return button(title, onLook)
                         | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered})
                         | offBecause(lookObstacle) | idealSize()
                         | accessibility({.label = title + ", " + bundleTitle(row.id, copy)});
                }));
}
