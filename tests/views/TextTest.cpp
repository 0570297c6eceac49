/*
 * Checks line breaking, shrinking and digit widths mostly through the bounds of laid-out text,
 * since the width of the widest line tells where a break fell. `widthOf` measures words on one
 * line, and several tests build their narrow windows from it, so they don't rely on fixed widths
 * for a font. The last test compares pixels instead, because bounds don't tell the order within a
 * line.
 */
#include <gtest/gtest.h>

#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

double widthOf(const std::string& words, Font font = {14}, const std::string& language = "en") {
  // The parameter hides the function of the same name, hence the `::`. A width of 2000 leaves
  // these short strings unbroken.
  ViewDriver driver(text(words) | ::font(font), {2000, 100});
  driver.set(Environment::language, language);
  return driver.find(words).bounds.width;
}

}  // namespace

TEST(Text, TakesTheHeightItNeedsAndNoMoreThanTheWidthItIsOffered) {
  const std::string words = "Caches apps rebuild and old logs. Apps may open slowly once afterward.";
  ViewDriver driver(text(words) | font({14}), {200, 20});
  EXPECT_LE(driver.find(words).bounds.width, 200);
  // Only 20 is offered in height, but the text must take the lines it needs rather than be cut.
  EXPECT_GT(driver.find(words).bounds.height, 40);
  driver.show(text(words) | font({14}) | lineLimit(1));
  EXPECT_LT(driver.find(words).bounds.height, 25);
}

TEST(Text, KeepsKoreanWordsWhole) {
  // Both end in a word that doesn't fit on the first line. Broken inside, the text would need less
  // room than with the whole word on the next line.
  const std::string first = "앱이 다시 만드는";
  // There is room for two syllables of the last word. Breaking there would widen the first line by
  // them, far beyond the tolerance of 5.
  ViewDriver driver(text(first + " 캐시와로그예요") | font({14}), {widthOf(first) + widthOf(" 캐시"), 100});
  EXPECT_NEAR(driver.find(first + " 캐시와로그예요").bounds.width, widthOf(first), 5);
}

TEST(Text, KeepsTogetherWhatBelongsTogetherAndLeavesNoWordAlone) {
  const struct {
    // `whatWouldFit` still has room on the first line but must move down with `rest`: "10.9" may
    // not be parted from "GB".
    std::string firstLine, whatWouldFit, rest, language = "en";
  } cases[] = {
      {"Moves at least", " 10.9", " GB"},
      {"Pour le reste, utilisez", " «", " Restaurer »"},
      {"Qu’est-ce qui occupe", " l’espace", " ?"},
      {"Just looking. I won't", " delete", " anything."},
      {"To empty it, run “truncate", " -", "s 0 errors”."},
      {"片付きました。", "ちょっとお昼寝しま", "す。", "ja"},
      {"ゴミ箱に入れました。まだ何も", "削除", "していません。", "ja"},
      {"サイズより少ないことがあります", "（スナップ", "ショット）。", "ja"},
      {"回收站中的项目共", " 4", " 个", "zh-Hans"},
      {"什么都不", "会删除", "。", "zh-Hans"},
  };
  for (const auto& [firstLine, whatWouldFit, rest, language] : cases) {
    const std::string whole = firstLine + whatWouldFit + rest;
    // One extra unit makes sure that `whatWouldFit` really fits, so that only the breaking rules
    // can send it down.
    ViewDriver driver(text(whole) | font({14}), {widthOf(firstLine + whatWouldFit, {14}, language) + 1, 100});
    driver.set(Environment::language, language);
    const double lastLine = widthOf(whole.substr(firstLine.size()), {14}, language);
    // Either line may be the wider: "片付きました。" has seven characters and what follows it eleven. A
    // wrong break would show as the width of nearly the whole window.
    EXPECT_NEAR(driver.find(whole).bounds.width, std::max(widthOf(firstLine, {14}, language), lastLine), 5)
        << whole;
  }
}

TEST(Text, ShrinksBeforeItIsCut) {
  const std::string value = "123.45 GB";
  const double whole = widthOf(value, {40});
  const View shrinking = text(value) | font({40}) | lineLimit(1) | shrinkingTo(0.6);
  // 0.7 lies above the limit of 0.6, so shrinking alone is enough to fit the value in.
  ViewDriver driver(shrinking, {whole * 0.7, 100});
  // Read before the resize, which brings back the full size. About 0.7 of that height is expected,
  // so 0.8 leaves some margin.
  const double height = driver.find(value).bounds.height;
  EXPECT_LE(driver.find(value).bounds.width, whole * 0.7);
  driver.resize({whole * 2, 100});
  EXPECT_LT(height, driver.find(value).bounds.height * 0.8);
}

TEST(Text, HasNothingToReadOutWhereItIsEmpty) {
  ViewDriver driver(vstack({}, text("Measuring"), text("")), {200, 100});
  EXPECT_EQ(driver.readOut(), "text \"Measuring\"\n");
}

TEST(Text, GivesDigitsOneWidthOnDemand) {
  for (const FontDesign design : {FontDesign::standard, FontDesign::rounded}) {
    const auto width = [&](const char* digits) {
      ViewDriver driver(text(digits) | font({40, Weight::bold, design}) | equalWidthDigits(), {900, 100});
      return driver.find(digits).bounds.width;
    };
    // Ones are usually narrower than eights, so exact equality holds only if every digit gets the
    // same width.
    EXPECT_EQ(width("1111"), width("8888"));
  }
}

TEST(Text, BeginsOnTheLeftWhateverTheScriptOfItsFirstWord) {
  const std::string name = "ملف";
  const auto start = [](const std::string& words) {
    ViewDriver driver(text(words) | font({40}) | fill(Alignment::topLeading), {500, 80});
    const Image picture = driver.picture();
    // Takes only the 30 leftmost columns, where the name should stand in both pictures. Laid out
    // from right to left, the path would put "/home/ann" there.
    std::vector<double> ink;
    for (int y = 0; y < picture.height(); ++y)
      for (int x = 0; x < 30; ++x) ink.push_back(picture.at(x, y).red);
    return ink;
  };
  EXPECT_EQ(start(name + " /home/ann"), start(name)) << "a path keeps its order behind a name in Arabic";
}
