#include <cstdio>
#include <gtest/gtest.h>
#include <string>

// The texts in the sources of all modules, held against the language files. One changed letter in an English
// text, and six languages would fall back to it.

namespace {

/// What script/words finds wrong: a line for each text.
std::string complaints(const std::string& option) {
  FILE* output = popen(("'" WORDS_SCRIPT "' " + option + " 2>&1").c_str(), "r");
  std::string lines;
  for (int byte; (byte = std::fgetc(output)) != EOF;) lines += static_cast<char>(byte);
  EXPECT_EQ(pclose(output), 0);
  return lines;
}

}  // namespace

TEST(TextsInSources, AreTranslatedIntoEveryLanguage) {
  EXPECT_EQ(complaints("--missing"), "");
}

TEST(TextsInSources, AskForAllThatIsTranslated) {
  EXPECT_EQ(complaints("--unused"), "");
}

TEST(TextsInSources, AreQuotedToTranslatorsAsTheyAre) {
  EXPECT_EQ(complaints("--outdated"), "");
}

TEST(TextsInSources, AreFoundByWhatPeopleRead) {
  const std::string places = complaints("'7 éléments'");
  EXPECT_NE(places.find("{} items\n"), places.npos) << places;
  EXPECT_NE(places.find("modules/TidewellUI/Wording/TidewellCopyRuns.cpp:"), places.npos) << places;
  EXPECT_NE(places.find("resources/languages/de.po:"), places.npos) << places;
}
