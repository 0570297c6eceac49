#include "TestSession.h"
#include "foundation/FileStatus.h"

using Phase = CleanerViewModel::Phase;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

TEST(CleanerViewModel, TakesThingsFromTheScanToTheTrashAndBackAndAwayAgain) {
  TestSession session;
  const Path cache = session.home.write("Library/Caches/editor/one");
  session.home.write("Library/Logs/app/today.log");
  session.scan();
  EXPECT_THAT(session.names(), ElementsAre("app", "editor"));
  EXPECT_THAT(*session.model->selectedIDs, SizeIs(2));

  session.select({"editor"});
  const auto id = session.id("editor");
  for (int round = 0; round < 2; ++round) {
    session.model->setSelected(id, true);
    session.startMove();
    EXPECT_EQ(*session.model->phase, Phase::cleaning);
    session.waitFor(Phase::finished);
    EXPECT_FALSE(itemExists(cache));
    EXPECT_THAT(session.names(), ElementsAre("app"));
    EXPECT_THAT(*session.model->selectedIDs, IsEmpty());
    EXPECT_THAT((*session.model->lastCleanResult)->cleanedItems, SizeIs(1));

    session.startRestore({id});
    session.waitFor(Phase::finished);
    EXPECT_EQ(contentOf(cache), "content");
    EXPECT_THAT(session.names(), ElementsAre("app", "editor"));
    EXPECT_THAT(*session.model->selectedIDs, IsEmpty());
    EXPECT_EQ(*session.model->lastCleanResult, std::nullopt);
    EXPECT_EQ(*session.model->errorMessage, std::nullopt);
  }
  EXPECT_THAT(*session.model->auditEntries, SizeIs(4));
  EXPECT_EQ(session.auditStore.loadEntries(), *session.model->auditEntries);
}
