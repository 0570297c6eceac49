#include "Pages.h"
#include "Section.h"
#include "TidewellUI/Design/TidewellGlyph.h"
#include "views/Views.h"

View picturesPage(AppLanguage) {
  const auto glyphs = [](double size) {
    return grid(AdaptiveGrid{.minimumColumnWidth = 100, .spacing = 16},
                forEach(allCases<TidewellGlyph>(), [=](TidewellGlyph glyph) {
                  return named(std::string(rawValue(glyph)), TidewellGlyphView{glyph, size});
                }));
  };
  return vstack({.alignment = Alignment::leading}, section("Glyphs", glyphs(32)),
                section("Glyphs, small", glyphs(14)));
}
