/*
 * Checks that random identifiers differ and that their text can be read back, in strict form only.
 */
#include <gtest/gtest.h>

#include "foundation/Uuid.h"

TEST(Uuid, ReadsEitherLetterCaseAndNothingElse) {
  const Uuid id = Uuid::random();
  EXPECT_NE(id, Uuid::random());
  EXPECT_EQ(Uuid::parse(id.text()), id);
  EXPECT_EQ(Uuid::parse("c56a4180-65aa-42ec-a945-5fd21dec0538")->text(),
            "C56A4180-65AA-42EC-A945-5FD21DEC0538");
  // Wrong in turn: empty, no hyphens, a brace for a digit, the letter G, a digit too many, a
  // misplaced hyphen.
  for (const char* text : {"", "C56A418065AA42ECA9455FD21DEC0538", "{56A4180-65AA-42EC-A945-5FD21DEC0538",
                           "C56A4180-65AA-42EC-A945-5FD21DEC053G", "C56A4180-65AA-42EC-A945-5FD21DEC05380",
                           "C56A41806-5AA-42EC-A945-5FD21DEC0538"})
    EXPECT_EQ(Uuid::parse(text), std::nullopt) << text;
}
