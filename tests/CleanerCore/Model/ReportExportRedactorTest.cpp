/*
 * Checks that a report can be exported with its paths, names, ids and texts replaced by numbered
 * tokens, and that paths inside free text are found.
 */
#include <gtest/gtest.h>

#include "CleanerCore/Model/ReportExportRedactor.h"

TEST(ReportExportRedactor, NumbersEachKindAndKeepsTheFirstToken) {
  ReportExportRedactor redactor;
  EXPECT_EQ(redactor.redactPath("", "candidate"), "");
  EXPECT_EQ(redactor.redactPath("/a", "candidate"), "<path:candidate-1>");
  // The number counts distinct values, not labels: /b is the second path, so it gets 2 although
  // its label is new.
  EXPECT_EQ(redactor.redactPath("/b", "Skipped  item!"), "<path:skipped-item-2>");
  EXPECT_EQ(redactor.redactPath("/a", "other"), "<path:candidate-1>");
  // Each kind has a count of its own, so /a starts again at 1 here after two paths.
  EXPECT_EQ(redactor.redactName("/a", "file"), "<name:file-1>");
  EXPECT_EQ(redactor.redactID("/a", "file"), "<id:file-1>");
  EXPECT_EQ(redactor.redactText("/a", "file"), "<text:file-1>");
  // Two files, though they look alike.
  EXPECT_NE(redactor.redactName("é", "file"), redactor.redactName("e\u0301", "file"));
}

TEST(ReportExportRedactor, MakesSlugsOfLabelsInEveryScript) {
  EXPECT_EQ(redactionLabelSlug("temperature-detail"), "temperature-detail");
  EXPECT_EQ(redactionLabelSlug("-Été, ΟΔΟΣ 한글!"), "été-οδοσ-한글");
  EXPECT_EQ(redactionLabelSlug(" ?!"), "item");
}

TEST(ReportExportRedactor, FindsPathsWhereverTheyBegin) {
  for (const auto* text : {"~/a", "see ~/.config", "(~ann/", "at:~/한글", "~\xFF/x", "~/\uFFFD"})
    EXPECT_TRUE(containsHomeRelativePath(text)) << text;
  // A tilde needs a slash and a name after it, and must not follow a letter as in x~/a.
  for (const auto* text : {"", "~", "~/", "x~/a", "~ a/", "~//a", "~ann", "about ~5"})
    EXPECT_FALSE(containsHomeRelativePath(text)) << text;
  for (const auto* text : {"/a", "in /home", "x=/.ssh", "“/tmp”", "a/b, then\n/c", "/\xFF"})
    EXPECT_TRUE(containsAbsolutePath(text)) << text;
  for (const auto* text : {"", "/", "and/or", "1 / 2", "//a", "ends in /", "x|/home"})
    EXPECT_FALSE(containsAbsolutePath(text)) << text;
}
