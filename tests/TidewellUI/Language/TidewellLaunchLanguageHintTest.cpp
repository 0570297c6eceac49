/*
 * Follows a language hint from the marks on a downloaded bundle to the settings. Links are
 * searched for a language parameter; seedIfNeeded stores what it finds there, or else the bundle's
 * default, unless the stored language is already one that the app has. The last test reads the
 * links themselves from extended attributes on real files, and is skipped where the first
 * attribute can't be set.
 */
#include <gmock/gmock.h>
#include <sys/xattr.h>

#include "TidewellUI/Language/TidewellDownloadAttribution.h"
#include "TidewellUI/Language/TidewellLaunchLanguageHint.h"
#include "foundation/Settings.h"
#include "propertylist/Bundle.h"
#include "testsupport/TestFolder.h"

using namespace TidewellLaunchLanguageHint;
using testing::ElementsAre;

namespace {

PropertyList infoWith(std::string_view language) {
  return PropertyList(
      PropertyList::Dictionary{{"TidewellDefaultLanguage", PropertyList(std::string(language))}});
}

/// False where files can't be marked.
bool mark(const Path& path, const char* attribute, std::string_view value) {
  return setxattr(path.c_str(), attribute, value.data(), value.size(), 0) == 0;
}

}  // namespace

TEST(TidewellLaunchLanguageHint, TakesTheFirstUsableLanguageOfTheLinks) {
  // Parameter names are compared without regard to case. An unknown value, a parameter without one
  // and a text that is no address are passed over, and the search goes on. A path or a longer name
  // such as "slang" doesn't count.
  const struct {
    std::vector<std::string> links;
    std::optional<AppLanguage> expected;
  } cases[] = {
      {{"https://a.example/?lang=ja"}, AppLanguage::japanese},
      {{"https://a.example/?LANG=xx&tidewellLANGUAGE=zh_TW"}, AppLanguage::traditionalChinese},
      {{"no address at all", "https://a.example/?language", "https://b.example/?language=fr-CA"},
       AppLanguage::french},
      {{"https://a.example/lang=ja", "https://a.example/?slang=ja"}, {}},
  };
  for (const auto& [links, expected] : cases)
    EXPECT_EQ(languageFromDownloadURLs(links), expected) << links[0];
}

TEST(TidewellLaunchLanguageHint, NeverReplacesALanguageThatTheUserCanRead) {
  const TestFolder folder;
  Settings settings(folder / "settings.json");
  const std::vector<std::string> link = {"https://a.example/?lang=ja"};

  // "Deutsch" is a name and no code, so nothing is returned and nothing stored.
  EXPECT_EQ(seedIfNeeded(settings, infoWith("Deutsch"), {}), std::nullopt);
  EXPECT_EQ(settings.text(appLanguageStorageKey), std::nullopt);
  EXPECT_EQ(seedIfNeeded(settings, infoWith("de"), {}), AppLanguage::german);
  EXPECT_EQ(settings.text(appLanguageStorageKey), "de");

  // This can be read as English, so it stays, and in its own spelling.
  settings.set(appLanguageStorageKey, "EN-us");
  EXPECT_EQ(seedIfNeeded(settings, infoWith("de"), link), std::nullopt);
  EXPECT_EQ(settings.text(appLanguageStorageKey), "EN-us");

  // The app has no Portuguese, so this choice may be replaced. The link goes before the bundle's
  // default: "ja" is stored and not "de".
  settings.set(appLanguageStorageKey, "pt-BR");
  EXPECT_EQ(seedIfNeeded(settings, infoWith("de"), link), AppLanguage::japanese);
  EXPECT_EQ(settings.text(appLanguageStorageKey), "ja");
}

TEST(TidewellDownloadAttribution, ReadsWhatTheBrowserNotedOnTheBundleAndItsProgram) {
  const TestFolder folder;
  const Bundle bundle(folder / "Pebblo.app");
  // The program is found by this name, so it must match the file written next.
  folder.write("Pebblo.app/Contents/Info.plist", "\"CFBundleExecutable\" = \"Pebblo\";");
  const Path program = folder.write("Pebblo.app/Contents/MacOS/Pebblo");
  // Linux lets ordinary programs set attributes of their own under the "user." prefix.
  const char* whereFroms = "user.com.apple.metadata:kMDItemWhereFroms";
  const char* quarantine = "user.com.apple.quarantine";
  const auto list = [](std::string_view items) {
    return std::string("<plist><array>").append(items).append("</array></plist>");
  };

  // Fields are parted by semicolons. The HTTPS link counts in spite of its capitals, while the ftp
  // link is left out.
  if (!mark(program, quarantine, "0081;5f;Browser;;HTTPS://a.example/?lang=ja;ftp://b.example")) GTEST_SKIP();
  ASSERT_TRUE(mark(program, whereFroms, list("<string>https://c.example</string><string>x</string>")));
  ASSERT_TRUE(mark(bundle.path(), quarantine, "0081;http://d.example"));
  // A mark on a folder inside the bundle must not be read: "e" is missing from the result.
  ASSERT_TRUE(mark(bundle.path() / "Contents", whereFroms, list("<string>e</string><integer>1</integer>")));
  // The bundle comes before its program, and for the program the list of origins comes before the
  // quarantine mark. "x" stays, though it is no address.
  EXPECT_THAT(TidewellDownloadAttribution::originURLs(bundle),
              ElementsAre("http://d.example", "https://c.example", "x", "HTTPS://a.example/?lang=ja"));
}
