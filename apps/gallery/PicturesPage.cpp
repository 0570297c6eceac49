/*
 * Lays out the page of drawn things: glyphs, symbols, symbols among letters, and animals. Glyphs
 * and symbols share one template, which walks an enumeration with allCases and puts each case's
 * name below its picture, so there is no list to keep up here. Animals are walked the same way,
 * each as a row of its moods that ends with its icon. Nothing here keeps state, and only the
 * animals' names are asked for in the page's language.
 */
#include "Pages.h"
#include "Section.h"
#include "TidewellUI/Animals/MacMainAnimalIcon.h"
#include "TidewellUI/Animals/MacNowSprites.h"
#include "TidewellUI/Design/TidewellGlyph.h"
#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

namespace {

/// All cases of an enumeration with their names.
template <class Value>
struct Named {
  // Must be set, since body calls it for every case and an empty std::function throws when called.
  std::function<View(Value)> picture;

  View body(ViewContext& context) const {
    // Follows the text size, because the name below a picture is text and needs more room when it
    // grows.
    const double width = scaledFontSize(155, context);
    return grid(AdaptiveGrid{.minimumColumnWidth = width, .spacing = 16, .cellAlignment = Alignment::top},
                forEach(allCases<Value>(),
                        [&](Value value) { return named(std::string(rawValue(value)), picture(value)); }));
  }
};

/// Symbols of several sizes and weights beside letters.
View amongLetters() {
  // One font covers the whole row, so symbols and letters are set alike and a symbol off the
  // baseline stands out.
  const auto line = [](Font font) {
    return hstack({.alignment = Alignment::firstTextBaseline, .spacing = 6}, symbol(TidewellSymbol::folder),
                  text("Hxg"), symbol(TidewellSymbol::exclamationmarkTriangleFill), text("폴더"),
                  symbol(TidewellSymbol::chevronRight))
           | tidewellFont(font) | idealWidth();
  };
  return vstack({.alignment = Alignment::leading}, line({12}), line({14, Weight::semibold}),
                line({24, Weight::bold}));
}

/// An animal in all its moods, and on the program's icon.
View portrait(MacNowAnimal animal) {
  // The animal is captured by value, as the drawing may run after portrait has returned.
  const View icon = canvas([animal](Canvas& on, Size size) {
                      MacMainAnimalIconScene::draw(animal, on, {0, 0, size.width, size.height});
                    })
                    | frame({.width = 88, .height = 88})
                    | background(roundedRectangle(19).filled(Color::hex(0xFBF4E8)));
  return hstack({.alignment = Alignment::bottom, .spacing = 16},
                forEach(allCases<MacNowSprites::Mood>(),
                        [&](MacNowSprites::Mood mood) {
                          return TidewellPixelSpriteView{MacNowSprites::sprite(animal, mood), 4};
                        }),
                icon);
}

}  // namespace

View picturesPage(AppLanguage language) {
  return vstack(
      {.alignment = Alignment::leading}, section("Glyphs", Named<TidewellGlyph>{[](TidewellGlyph glyph) {
                                                   return TidewellGlyphView{glyph, 32};
                                                 }}),
      section("Symbols",
              Named<TidewellSymbol>{[](TidewellSymbol one) { return symbol(one) | tidewellFont({24}); }}),
      section("Symbols among letters", amongLetters()),
      section("Animals", grid(AdaptiveGrid{.minimumColumnWidth = 340, .spacing = 24},
                              forEach(allCases<MacNowAnimal>(), [&](MacNowAnimal animal) {
                                return named(displayName(animal, {language}), portrait(animal));
                              }))));
}
