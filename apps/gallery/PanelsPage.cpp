#include "Pages.h"
#include "Section.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/Views.h"

namespace {

/// What comes up over the rest of a window.
struct Panels {
  enum class Panel { none, question, warning, sheet, popover };

  TidewellCopy copy;
  Panel opened = Panel::none;

  View body(ViewContext& context) const {
    const auto panel = context.state(opened);
    const auto close = [=] { panel.set(Panel::none); };
    const auto opens = [&](const char* name, Panel one) { return button(name, [=] { panel.set(one); }); };
    const std::string title = copy.text("휴지통 비우기", "Empty Trash");
    const std::string message = copy.text("휴지통으로 옮겨요. 휴지통을 비워야 공간이 늘어나요.",
                                          "Moves to Trash. Space comes back only after you empty the Trash.");
    const std::string cancel = copy.text("취소", "Cancel");
    const TidewellButtonStyle bordered = {TidewellButtonKind::bordered};

    std::optional<Dialog> dialogue;
    if (*panel == Panel::question) {
      dialogue = {.id = "question",
                  .title = copy.moveSelectionConfirmationTitle(),
                  .message = message,
                  .buttons = {{cancel, close, Dialog::Button::Role::cancel, true},
                              {copy.moveSelectedToTrashTitle(), close}}};
    } else if (*panel == Panel::warning) {
      dialogue = {.id = "warning",
                  .title = title,
                  .message = copy.text("지우면 되돌릴 수 없어요.", "This can't be undone."),
                  .buttons = {{cancel, close, Dialog::Button::Role::cancel, true},
                              {title, close, Dialog::Button::Role::destructive}}};
    }
    const View content =
        vstack({.alignment = Alignment::leading, .spacing = 12},
               text(title) | tidewellFont({16, Weight::semibold}), text(message) | tidewellFont({14}),
               button(cancel, close) | buttonStyle(bordered) | shortcut(Shortcut::cancelAction()))
        | padding(20) | frame({.width = 320});
    const Binding<bool> isPopoverShown(
        [=] { return *panel == Panel::popover; },
        [=](bool isShown) { panel.set(isShown ? Panel::popover : Panel::none); });
    const View buttons = group(
        opens("Question", Panel::question), opens("Warning", Panel::warning), opens("Sheet", Panel::sheet),
        opens("Popover", Panel::popover) | popover(isPopoverShown, [=] { return content; }),
        text("Tooltip and menu") | tidewellFont({14}) | padding({.vertical = 8}) | tooltip(message)
            | contextMenu({{title, [] {}}, MenuItem::divider(), {cancel, [] {}}}));
    return section("Over the window",
                   firstThatFits(Axis::horizontal, hstack({.spacing = 16}, buttons),
                                 vstack({.alignment = Alignment::leading, .spacing = 16}, buttons))
                       | buttonStyle(bordered))
           | dialog(dialogue) | sheet(when(*panel == Panel::sheet, [&] { return content; }));
  }
};

}  // namespace

View panelsPage(AppLanguage language) {
  return Panels{.copy = {language}};
}
View questionPage(AppLanguage language) {
  return Panels{.copy = {language}, .opened = Panels::Panel::question};
}
View warningPage(AppLanguage language) {
  return Panels{.copy = {language}, .opened = Panels::Panel::warning};
}
