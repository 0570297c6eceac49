/*
 * Runs the language compiler as a process of its own on a folder with one faulty ja.po, and
 * compares its message together with the line number. complaint() writes the file, runs the
 * command and cuts the message out of the output; it also checks that the compiler fails and
 * leaves no tables behind. entry() makes three lines per entry, from which the expected line
 * numbers follow.
 */
#include <cstdio>
#include <filesystem>
#include <gtest/gtest.h>

#include "testsupport/TestFolder.h"

namespace {

/// What the compiler says about a Japanese file of these lines.
std::string complaint(const std::string& lines) {
  const TestFolder folder;
  folder.write("ja.po", lines);
  const std::string tables = (folder / "tables").bytes();
  // LANGUAGE_COMPILER is a string literal that joins its neighbours. The quotes keep paths with
  // blanks whole, and 2>&1 is needed because popen reads only the standard output.
  const std::string command = "'" LANGUAGE_COMPILER "' '" + folder.path().bytes() + "' '" + tables + "' 2>&1";
  FILE* output = popen(command.c_str(), "r");
  std::string said;
  // An int keeps EOF apart from the byte 0xFF, which a signed char would confuse.
  for (int byte; (byte = std::fgetc(output)) != EOF;) said += static_cast<char>(byte);
  EXPECT_NE(pclose(output), 0);
  EXPECT_FALSE(std::filesystem::exists(tables));
  // Drops the folder's path before the file name. Without a message the start becomes the end of
  // the output, so substr gives an empty text instead of throwing.
  const size_t start = std::min(said.find("ja.po:"), said.size());
  return said.substr(start, said.find('\n', start) - start);
}

// Nothing is escaped, so a quote in a text yields an unreadable line on purpose.
std::string entry(const std::string& context, const std::string& english, const std::string& translation) {
  return "msgctxt \"" + context + "\"\nmsgid \"" + english + "\"\nmsgstr \"" + translation + "\"\n";
}

}  // namespace

TEST(LanguageCompiler, StopsAtAFaultWithItsLine) {
  const std::string sound = entry("text", "Trash", "ゴミ箱");
  const std::string unreadable = "error: expected msgctxt, msgid or msgstr with a text in double quotes";
  const struct {
    std::string lines, expected;
  } cases[] = {
      {entry("text", "Trash", ""), "1: error: not translated: Trash"},
      {sound + entry("text", "Trash", "ごみ"), "4: error: stands in line 1 already"},
      {sound + entry("txt", "Look", "見る"), "4: error: there is no table \"txt\""},
      {sound + "msgid Look\n", "4: " + unreadable},
      {sound + entry("text", "a \" b", "見る"), "5: " + unreadable},
      {sound + "msgctxt \"text\"\nmsgid \"Look\"\n", "5: error: the last entry has no translation line"},
      {sound + entry("text", "Look", "\xE8"), "6: error: not UTF-8"},
      {entry("text", "{} of {}", "{0}"), "1: error: the translation must have {1} once"},
      {entry("list A", "{0} of {1}", "{0}"), "1: error: the translation must have {1} once"},
      {entry("list A", "{0} items", "{0} {0}"), "1: error: the translation must have {0} once"},
      {entry("list A", "{0} items", "{0} {2}"), "1: error: the English sentence has no hole {2}"},
      {entry("list A", "{0} items", "{0"),
       "1: error: braces in the translation that are no hole such as {0}"},
      {entry("list A", "{0:number} items", "{0}"), "1: error: no hole is called \"number\""},
      {entry("list B", "{0} of", "{0}") + entry("list B", "{0} of", "{0}"),
       "4: error: stands in line 1 already"},
  };
  for (const auto& [lines, expected] : cases) EXPECT_EQ(complaint(lines), "ja.po:" + expected);
}
