#include "Pages.h"
#include "Section.h"
#include "TidewellUI/Design/MacNightSkyStarsView.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

namespace {

View swatch(const std::string& name, Color color, const TidewellDesign::Palette& palette) {
  const Shape shape = roundedRectangle(10);
  return named(
      name, group(shape.filled(color)) | overlay(shape.border(palette.separator, 1)) | frame({.height = 48}));
}

struct Colors {
  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    const ColorScheme scheme = context[Environment::colorScheme];
    const AdaptiveGrid columns = {
        .minimumColumnWidth = scaledFontSize(118, context), .spacing = 14, .cellAlignment = Alignment::top};
    return vstack(
        {.alignment = Alignment::leading},
        section("Palette",
                grid(columns, group(swatch("background", palette.background, palette),
                                    swatch("ink", palette.ink, palette),
                                    swatch("secondaryText", palette.secondaryText, palette),
                                    swatch("groupedBackground", palette.groupedBackground, palette),
                                    swatch("separator", palette.separator, palette),
                                    swatch("controlBorder", palette.controlBorder, palette),
                                    swatch("accent", palette.accent, palette),
                                    swatch("primaryButton", palette.primaryButton, palette),
                                    swatch("primaryButtonLip", palette.primaryButtonLip, palette),
                                    swatch("primaryButtonText", palette.primaryButtonText, palette),
                                    swatch("usageFill", palette.usageFill, palette),
                                    swatch("destructive", palette.destructive, palette),
                                    when(palette.barTrack,
                                         [&](Color track) { return swatch("barTrack", track, palette); })))),
        section("Tints", grid(columns, group(forEach(allCases<MacCheckBundle>(),
                                                     [&](MacCheckBundle bundle) {
                                                       return swatch(
                                                           std::string(rawValue(bundle)),
                                                           TidewellDesign::bundleTint(bundle, scheme),
                                                           palette);
                                                     }),
                                             forEach(allCases<MacSystemDataReducer>(),
                                                     [&](MacSystemDataReducer reducer) {
                                                       return swatch(
                                                           std::string(rawValue(reducer)),
                                                           TidewellDesign::reducerTint(reducer, scheme),
                                                           palette);
                                                     }),
                                             swatch("subtleFill", TidewellDesign::subtleFill(scheme),
                                                    palette)))),
        section("Stars, in the night sky only",
                MacNightSkyStarsView{tidewellTheme(context)} | frame({.height = 120})
                    | overlay(roundedRectangle(10).border(palette.separator, 1))));
  }
};

}  // namespace

View colorsPage(AppLanguage) {
  return Colors{};
}
