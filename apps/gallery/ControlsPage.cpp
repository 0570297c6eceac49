#include "Pages.h"
#include "Section.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellCheckboxMark.h"
#include "TidewellUI/Design/TidewellFlatBar.h"
#include "TidewellUI/Design/TidewellLookTexts.h"
#include "TidewellUI/Design/TidewellRadioMark.h"
#include "TidewellUI/Design/TidewellSegmentedControl.h"
#include "views/Views.h"

namespace {

struct Controls {
  TidewellCopy copy;

  struct Local {
    TidewellTextScale scale = TidewellTextScale::large;
    std::string name = "Pebblo";
    int days = 30;
    TimeOfDay time = {9, 5};
  };

  View body(ViewContext& context) const {
    const auto local = context.state<Local>();
    const std::string large = textScaleName(TidewellTextScale::large, copy);
    const std::vector<std::pair<TidewellTextScale, std::string>> scales = {
        {TidewellTextScale::standard, textScaleName(TidewellTextScale::standard, copy)},
        {TidewellTextScale::large, large},
        {TidewellTextScale::extraLarge, textScaleName(TidewellTextScale::extraLarge, copy)}};
    const auto mark = [](const char* name, View drawing) {
      return named(name, std::move(drawing)) | accessibility({.children = Accessibility::Children::combined});
    };
    return vstack(
        {.alignment = Alignment::leading},
        section("One of a few",
                TidewellSegmentedControl<TidewellTextScale>{local.binding(&Local::scale), scales}
                    | frame({.maxWidth = scaledFontSize(340, context)})),
        section("Marks", hstack({.spacing = 24}, mark("off", TidewellCheckboxMark{}),
                                mark("on", TidewellCheckboxMark{.isOn = true}),
                                mark("mixed", TidewellCheckboxMark{.isMixed = true}),
                                mark("disabled", TidewellCheckboxMark{.isOn = true, .isEnabled = false}),
                                mark("off", TidewellRadioMark{}), mark("on", TidewellRadioMark{.isOn = true}),
                                mark("disabled", TidewellRadioMark{.isOn = true, .isEnabled = false}))),
        section("Bars", vstack({.spacing = 10}, TidewellFlatBar{0}, TidewellFlatBar{0.001},
                               TidewellFlatBar{0.4}, TidewellFlatBar{1})
                            | frame({.maxWidth = scaledFontSize(340, context)})),
        section(
            "Fields",
            hstack(
                {.spacing = 24},
                textField({.label = "Name", .text = local.binding(&Local::name)}) | frame({.width = 120}),
                hstack({}, text(std::to_string(local->days)) | tidewellFont({14}),
                       stepper(
                           {.label = "Days", .value = local.binding(&Local::days), .least = 3, .most = 180})),
                timeField("Time", local.binding(&Local::time)))
                | tidewellFont({14})),
        section("Menus and more",
                hstack({.spacing = 24}, picker("Text size", local.binding(&Local::scale), scales),
                       menu(text("Menu"), {{"First", [] {}}, MenuItem::divider(), {"Second", [] {}}})
                           | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered}),
                       spinner())
                    | tidewellFont({14})),
        section("Fold", disclosure(text(large), text("Content")) | tidewellFont({14})));
  }
};

}  // namespace

View controlsPage(AppLanguage language) {
  return Controls{language};
}
