/*
 * Checks the localizer's texts for each key and language, and the string tables that are read from
 * a bundle. A table lookup tries the language asked for, then English, and at last shows the key
 * between ‼️ marks, so a missing text can be seen but never fails.
 */
#include <gtest/gtest.h>
#include <set>

#include "TidewellUI/Language/TidewellLocalizer.h"
#include "propertylist/Bundle.h"
#include "testsupport/TestFolder.h"

TEST(TidewellLocalizer, HasItsTextsInEveryLanguage) {
  std::set<std::string> seen;
  for (const TidewellI18nKey key : allCases<TidewellI18nKey>()) {
    for (const AppLanguage language : allCases<AppLanguage>()) {
      const std::string text = TidewellLocalizer(language).string(key);
      EXPECT_FALSE(text.contains("‼️")) << text;
      // One set serves all keys and languages, so a text left in English or copied from another
      // key is found. It also means that no two languages may share a text.
      EXPECT_TRUE(seen.insert(text).second) << text;
    }
  }
}

TEST(TidewellStringsTables, TakeTheEnglishTextForOneThatIsMissingOrEmpty) {
  const TestFolder folder;
  const std::string resources = "Pebblo.app/Contents/Resources/TidewellDeveloperIDModules_TidewellUI.bundle/";
  // "c" is empty in English too, so no text is left for it and the lookup shows the marked key.
  folder.write(resources + "en.lproj/Localizable.strings", "\"a\" = \"A\"; \"b\" = \"100 %\"; \"c\" = \"\";");
  folder.write(resources + "ja.lproj/Localizable.strings", "\"a\" = \"\"; \"b\" = \"百\";");
  // This file breaks off in the middle. It must count as missing, so that German gets the English
  // "A".
  folder.write(resources + "de.lproj/Localizable.strings", "\"a\" = ");
  const TidewellStringsTables tables(Bundle(folder / "Pebblo.app"));

  EXPECT_EQ(tables.lookup("b", AppLanguage::japanese), "百");
  EXPECT_EQ(tables.lookup("a", AppLanguage::japanese), "A");
  EXPECT_EQ(tables.lookup("a", AppLanguage::german), "A");
  EXPECT_EQ(tables.lookup("b", AppLanguage::french), "100 %");
  EXPECT_EQ(tables.lookup("c", AppLanguage::english), "‼️c‼️");
}

TEST(TidewellStringsTables, ShowTheKeyWhereThereAreNoFiles) {
  const TestFolder folder;
  const TidewellStringsTables tables(Bundle(folder.path()));
  EXPECT_EQ(tables.lookup("language.title", AppLanguage::korean), "‼️language.title‼️");
}
