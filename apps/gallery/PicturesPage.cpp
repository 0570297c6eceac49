#include "Pages.h"
#include "Section.h"
#include "TidewellUI/Design/TidewellGlyph.h"
#include "TidewellUI/Design/TidewellPixelSprite.h"
#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

namespace {

/// All cases of an enumeration with their names.
template <class Value>
struct Named {
  std::function<View(Value)> picture;

  View body(ViewContext& context) const {
    const double width = scaledFontSize(155, context);
    return grid(AdaptiveGrid{.minimumColumnWidth = width, .spacing = 16, .cellAlignment = Alignment::top},
                forEach(allCases<Value>(),
                        [&](Value value) { return named(std::string(rawValue(value)), picture(value)); }));
  }
};

/// Symbols of several sizes and weights beside letters.
View amongLetters() {
  const auto line = [](Font font) {
    return hstack({.alignment = Alignment::firstTextBaseline, .spacing = 6}, symbol(TidewellSymbol::folder),
                  text("Hxg"), symbol(TidewellSymbol::exclamationmarkTriangleFill), text("폴더"),
                  symbol(TidewellSymbol::chevronRight)) |
           tidewellFont(font) | idealWidth();
  };
  return vstack({.alignment = Alignment::leading}, line({12}), line({14, Weight::semibold}),
                line({24, Weight::bold}));
}

const TidewellPixelSprite& face() {
  static const TidewellPixelSprite sprite({"#....#", "##..##", "######", "#o##o#", "######", ".####."},
                                          {{"#", {0xC37E2E, 0xC08A4E}}, {"o", {0x4A3629, 0x251F1B}}});
  return sprite;
}

}  // namespace

View picturesPage(AppLanguage) {
  return vstack(
      {.alignment = Alignment::leading}, section("Glyphs", Named<TidewellGlyph>{[](TidewellGlyph glyph) {
                                                   return TidewellGlyphView{glyph, 32};
                                                 }}),
      section("Symbols",
              Named<TidewellSymbol>{[](TidewellSymbol one) { return symbol(one) | tidewellFont({24}); }}),
      section("Symbols among letters", amongLetters()),
      section("Sprites", hstack({.alignment = Alignment::bottom, .spacing = 24},
                                named("2", TidewellPixelSpriteView{face(), 2}),
                                named("4", TidewellPixelSpriteView{face(), 4}),
                                named("10", TidewellPixelSpriteView{face(), 10}))));
}
