/*
 * Checks that a history lists what its audit file on disk holds, newest first, whoever appended
 * it, and that an entry handed over directly shows at once without waiting for the reading under
 * way.
 */
#include <gmock/gmock.h>

#include "TestSession.h"
#include "TidewellUI/Session/CleanupHistory.h"

using testing::ElementsAre;

namespace {

CleanupAuditEntry entry(double occurredAt) {
  return {.id = Uuid::random(), .occurredAt = {occurredAt}};
}

auto dates(auto... seconds) {
  return ElementsAre(testing::Field(&CleanupAuditEntry::occurredAt, Date{static_cast<double>(seconds)})...);
}

}  // namespace

TEST(CleanupHistory, IsWhatTheDiskSaysWhoeverWroteItAndWhen) {
  const TestHome home;
  const CleanupAuditStore store(home / "records/history.json");
  store.append(entry(1));
  CleanupHistory history(store, std::nullopt);
  ASSERT_TRUE(MainQueue::runUntil([&] { return *history.isLoaded; }));
  EXPECT_THAT(*history.entries, dates(1));

  // Its reading may have begun before something was written that shows at once.
  history.load();
  const CleanupAuditEntry own = entry(2);
  history.take({own, store.append(own)});
  EXPECT_THAT(*history.entries, dates(2, 1));
  store.append(entry(3));
  history.load();
  // Three entries and not four: the one taken by hand is on disk too, and must not be listed
  // twice.
  ASSERT_TRUE(MainQueue::runUntil([&] { return history.entries->size() == 3; }));
  EXPECT_THAT(*history.entries, dates(3, 2, 1));
}
