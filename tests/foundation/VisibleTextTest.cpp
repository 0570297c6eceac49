/*
 * Checks that characters which could disguise a name are shown as U+FFFD, while ordinary text in
 * many scripts stays.
 */
#include <gtest/gtest.h>

#include "foundation/Path.h"
#include "foundation/VisibleText.h"

TEST(VisibleText, ShowsNoNameAsAnother) {
  EXPECT_EQ(visibleText("holiday\u202Egpj.sh"), "holiday\uFFFDgpj.sh");
  // A line break, an invisible direction mark, a control character and a broken byte give one sign
  // each.
  EXPECT_EQ(visibleText("photo.jpg\n\u2066.sh\x7F\xFF"), "photo.jpg\uFFFD\uFFFD.sh\uFFFD\uFFFD");
  for (const std::string_view hidden : {"\u00AD", "\u200B", "\u2060", "\u2064", "\uFEFF"})
    EXPECT_EQ(visibleText("report" + std::string(hidden) + ".pdf"), "report\uFFFD.pdf");
  // Joiners and variation selectors are invisible too, but emoji and Persian need them here.
  for (const std::string_view name :
       {"Grüße 你好", "👩\u200D💻.txt", "❤\uFE0F", "می\u200Cخواهم.txt", "שלום.txt", "a b"})
    EXPECT_EQ(visibleText(name), name);
  EXPECT_EQ(Path("/home/me/holiday\u202Egpj.sh").display(), "/home/me/holiday\uFFFDgpj.sh");
}
