#include <gmock/gmock.h>

#include "TidewellUI/Wording/OutcomeTexts.h"
#include "testsupport/TestHome.h"

using testing::ElementsAre;
using testing::IsEmpty;

TEST(OutcomeTexts, SayOfAnUndoOnlyWhatIsSo) {
  const TestHome home;
  const TidewellCopy copy = {AppLanguage::english};
  const std::string remade =
      "Their programs have made 2 items anew in the meantime; the old ones stay in the Trash.";
  const RestoreOutcome onlyRemade = {{.kind = OutcomeKind::nothing}, 2};
  EXPECT_THAT(restoreResultLines(onlyRemade, copy), ElementsAre("Nothing was put back.", remade));
  EXPECT_THAT(outcomeLines(onlyRemade, copy), ElementsAre("Nothing was put back.", remade));

  const RestoreOutcome whole = {{.kind = OutcomeKind::done, .requestedCount = 3, .doneCount = 3}};
  EXPECT_THAT(restoreResultLines(whole, copy), ElementsAre("3 restored, 0 failed"));
  EXPECT_THAT(outcomeLines(whole, copy), IsEmpty());

  RestoreOutcome partial = {{.kind = OutcomeKind::partial,
                             .requestedCount = 4,
                             .doneCount = 3,
                             .failedCount = 1,
                             .firstLeft = {{"a", {ItemCause::missing}}}}};
  EXPECT_THAT(outcomeLines(partial, copy), ElementsAre("3 restored, 1 failed", "a: it's no longer there"))
      << "nothing of it is in the Trash";
  partial.leftCount = 1;
  partial.leftBytes = 2 << 20;
  partial.firstLeft = {{"hub", {ItemCause::nameTaken}, home / ".cache/huggingface/hub"}};
  EXPECT_THAT(outcomeLines(partial, copy),
              ElementsAre("Put back 3 of 4 items. Still in the Trash: 1 (2 MB)",
                          "hub: there is a new one at ~/.cache/huggingface/hub"));
}
