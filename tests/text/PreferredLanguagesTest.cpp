#include <cstdlib>
#include <gtest/gtest.h>

#include "text/PreferredLanguages.h"

TEST(PreferredLanguages, ReadsTheSessionAsOtherProgramsDo) {
  const struct {
    const char *language, *all, *messages, *lang;
    std::vector<std::string> expected;
  } cases[] = {
      {"", "", "", "zh_TW.UTF-8", {"zh_TW"}},
      {"pt_BR:de", "", "", "ca_ES.UTF-8@valencia", {"pt_BR", "de", "ca_ES"}},
      {"", "ja_JP", "fr_FR", "de_DE", {"ja_JP"}},
      {"", "", "fr_FR", "de_DE", {"fr_FR"}},
      {"de", "C.UTF-8", "", "de_DE", {}},
      {"de", "", "", "", {}},
  };
  for (const auto& [language, all, messages, lang, expected] : cases) {
    setenv("LANGUAGE", language, 1);
    setenv("LC_ALL", all, 1);
    setenv("LC_MESSAGES", messages, 1);
    setenv("LANG", lang, 1);
    EXPECT_EQ(preferredLanguages(), expected) << language << ' ' << all << ' ' << lang;
  }
}
