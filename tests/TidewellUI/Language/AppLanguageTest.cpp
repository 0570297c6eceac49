/*
 * Checks with fixed inputs how a locale identifier becomes one of the app's languages, how a
 * stored choice ranks before the system's list, and how codes from elsewhere are read. The two
 * readers aren't interchangeable: for "zh-Hans-HK" appLanguage goes by the script, while
 * normalizedLanguage goes by the region.
 */
#include <gtest/gtest.h>

#include "TidewellUI/Language/AppLanguage.h"
#include "TidewellUI/Language/TidewellLaunchLanguageHint.h"

TEST(AppLanguage, TellsTheLanguageOfALocale) {
  // For Chinese, Hans or Hant decides before the region does. Otherwise TW and HK mean
  // traditional, also behind another script as in "zh-Latn-TW". In "zh-419-TW" the number already
  // fills the region's place, so TW no longer counts.
  const struct {
    const char* identifier;
    std::optional<AppLanguage> expected;
  } cases[] = {
      {"en_US", AppLanguage::english},
      {"EN-us", AppLanguage::english},
      {"zh_hant", AppLanguage::traditionalChinese},
      {"pt-BR", {}},
      {"", {}},
      {"-", {}},
      {"zh", AppLanguage::simplifiedChinese},
      {"zh-TW", AppLanguage::traditionalChinese},
      {"zh_HK", AppLanguage::traditionalChinese},
      {"zh-SG", AppLanguage::simplifiedChinese},
      {"zh-Hans-HK", AppLanguage::simplifiedChinese},
      {"zh-Hant-CN", AppLanguage::traditionalChinese},
      {"zh-Latn-TW", AppLanguage::traditionalChinese},
      {"zh-419-TW", AppLanguage::simplifiedChinese},
      {"zh-yue", AppLanguage::simplifiedChinese},
  };
  for (const auto& [identifier, expected] : cases) EXPECT_EQ(appLanguage(identifier), expected) << identifier;
}

TEST(AppLanguage, TakesTheChosenLanguageThenTheSystemsThenEnglish) {
  // The first entry is no language of the app and is passed over, which makes German the system's
  // choice. An unknown stored code such as "xx" falls back to it as well.
  const std::vector<std::string> preferred = {"pt-BR", "de-DE", "fr-FR"};
  EXPECT_EQ(resolvedLanguage(std::nullopt, preferred), AppLanguage::german);
  EXPECT_EQ(resolvedLanguage("ja", preferred), AppLanguage::japanese);
  EXPECT_EQ(resolvedLanguage("JA", preferred), AppLanguage::japanese);
  EXPECT_EQ(resolvedLanguage("xx", preferred), AppLanguage::german);
  EXPECT_EQ(resolvedLanguage(std::nullopt, {}), AppLanguage::english);
}

TEST(AppLanguage, ReadsCodesThatOthersWrote) {
  using TidewellLaunchLanguageHint::normalizedLanguage;
  EXPECT_EQ(normalizedLanguage(" zh_TW\n"), AppLanguage::traditionalChinese);
  EXPECT_EQ(normalizedLanguage("zh-Hans-HK"), AppLanguage::traditionalChinese);
  EXPECT_EQ(normalizedLanguage("zh-CN"), AppLanguage::simplifiedChinese);
  EXPECT_EQ(normalizedLanguage("en_GB"), AppLanguage::english);
  EXPECT_EQ(normalizedLanguage("Deutsch"), std::nullopt);
  EXPECT_EQ(normalizedLanguage(" "), std::nullopt);
}
