#include "Pages.h"
#include "Section.h"
#include "TidewellUI/Design/TidewellGlyph.h"
#include "TidewellUI/Design/TidewellPixelSprite.h"
#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

namespace {

constexpr AdaptiveGrid columns = {.minimumColumnWidth = 190, .spacing = 16, .cellAlignment = Alignment::top};

View glyphs(double size) {
  return grid(columns, forEach(allCases<TidewellGlyph>(), [=](TidewellGlyph glyph) {
                return named(std::string(rawValue(glyph)), TidewellGlyphView{glyph, size});
              }));
}

View symbols(Font font) {
  return grid(columns, forEach(allCases<TidewellSymbol>(), [=](TidewellSymbol one) {
                return named(std::string(rawValue(one)), symbol(one) | tidewellFont(font));
              }));
}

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
  return vstack({.alignment = Alignment::leading}, section("Glyphs", glyphs(32)),
                section("Symbols", symbols({24})), section("Symbols among letters", amongLetters()),
                section("Sprites", hstack({.alignment = Alignment::bottom, .spacing = 24},
                                          named("2", TidewellPixelSpriteView{face(), 2}),
                                          named("4", TidewellPixelSpriteView{face(), 4}),
                                          named("10", TidewellPixelSpriteView{face(), 10}))));
}
