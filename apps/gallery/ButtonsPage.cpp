#include "Pages.h"
#include "Section.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellHeroButtonStyle.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/Views.h"

namespace {

/// A button as it looks while it is held down.
template <class Style>
struct Held {
  Style style;
  View label;

  View body(ViewContext& context) const { return style.body(context, {.label = label, .isPressed = true}); }
};

template <class Style>
View states(Style style, const View& label) {
  const View plain = button(label, [] {}) | buttonStyle(style);
  const View all = group(named("enabled", plain), named("pressed", Held<Style>{style, label}),
                         named("disabled", plain | disabled(true)));
  return firstThatFits(Axis::horizontal, hstack({.alignment = Alignment::top, .spacing = 20}, all),
                       vstack({.alignment = Alignment::leading, .spacing = 20}, all));
}

}  // namespace

View buttonsPage(AppLanguage language) {
  const TidewellCopy copy{language};
  const View again = text(copy.text("다시 점검", "Check again"));
  const View open = text(copy.text("Pebblo 열기", "Open Pebblo"));
  return vstack(
      {.alignment = Alignment::leading},
      section("Primary", states(TidewellButtonStyle{TidewellButtonKind::primary}, again)),
      section("Bordered", states(TidewellButtonStyle{TidewellButtonKind::bordered}, again)),
      section("Quiet", states(TidewellButtonStyle{TidewellButtonKind::quiet}, again)),
      section("Hero", states(TidewellHeroButtonStyle{}, open | tidewellFont({18, Weight::semibold}))));
}
