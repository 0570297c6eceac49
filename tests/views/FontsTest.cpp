#include <gtest/gtest.h>

#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

Image pictureOf(const std::string& letter, Font font, const std::string& language) {
  return ViewDriver(text(letter) | ::font(font) | environment(Environment::language, language)
                        | background(Color::white()),
                    {40, 40})
      .picture();
}

}  // namespace

// A letter that no face has is shown as a box, and all boxes look alike.
TEST(Fonts, HaveTheLettersOfAllLanguagesInEveryDesign) {
  const struct {
    const char* language;
    const char* first;
    const char* second;
  } scripts[] = {{"en", "a", "g"},   {"de", "ß", "ü"},        {"ko", "한", "글"},
                 {"ja", "ゴ", "箱"}, {"zh-Hans", "缓", "篓"}, {"zh-Hant", "錄", "檔"}};
  for (const auto& [language, first, second] : scripts) {
    for (const FontDesign design :
         {FontDesign::standard, FontDesign::rounded, FontDesign::monospaced, FontDesign::serif}) {
      const Font font = {24, Weight::regular, design};
      EXPECT_NE(pictureOf(first, font, language), pictureOf(second, font, language))
          << language << ", design " << static_cast<int>(design);
    }
  }
}

TEST(Fonts, DrawHanCharactersAsTheChosenLanguageDoes) {
  EXPECT_NE(pictureOf("直", {24}, "ja"), pictureOf("直", {24}, "zh-Hans"));
  EXPECT_NE(pictureOf("骨", {24}, "zh-Hant"), pictureOf("骨", {24}, "zh-Hans"));
}

TEST(Fonts, GiveEqualWidthDigitsOneWidth) {
  const auto widthOf = [](const std::string& digits) {
    ViewDriver driver(text(digits) | font({40}) | equalWidthDigits() | fill(Alignment::topLeading),
                      {400, 100});
    return driver.find(digits).bounds.width;
  };
  EXPECT_EQ(widthOf("111.11"), widthOf("888.88"));
}
