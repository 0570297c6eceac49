/*
 * Pins down the digests that link the audit history and what checking that chain reports after
 * changes. The digest of an entry covers its main fields and the digest of the next older entry; a
 * second one covers the details and the first digest. One test spells out the hashed text byte for
 * byte, since stored histories stop verifying if it changes. The other damages a fresh chain of
 * four entries in one way per case and compares the whole report.
 */
#include <gtest/gtest.h>

#include "CleanerCore/History/CleanupAuditChainReport.h"
#include "hashing/Sha256.h"

using enum CleanupAuditChainStatus;

namespace {

CleanupAuditEntry example() {
  // Fields left unset, an empty volume name, the highest 64-bit number and a date below zero each
  // have their own spelling in the hashed text.
  const FileResourceIdentity identity = {.fileResourceIdentifier = "7",
                                         .volumeName = "",
                                         .isDirectory = true,
                                         .systemFileNumber = 18446744073709551615u,
                                         .creationDate = Date{-0.5}};
  return {.id = Uuid::parse("A1B2C3D4-0000-4000-8000-00000000002A").value(),
          .occurredAt = {757382400.25},
          .mode = CleaningMode::moveToTrash,
          .requestedItemCount = 2,
          .requestedBytes = 3072,
          .succeededItemCount = 1,
          .failedItemCount = 1,
          .affectedBytes = 1024,
          .cleanedItems = {{.candidate = {.url = Path("/Users/a/Library//Caches/x/"), .sizeBytes = 1024},
                            .destinationURL = Path("/Users/a/.Trash/x"),
                            .restoreSourceRootURL = Path("/"),
                            .restoreSourceIdentity = identity}}};
}

/// Four linked entries, newest first.
std::vector<CleanupAuditEntry> history() {
  std::vector<CleanupAuditEntry> entries(4, example());
  // The ids have to differ before the entries are linked: the digests cover them, and the report
  // names a broken entry by its id.
  for (auto& entry : entries) entry.id = Uuid::random();
  return CleanupAuditChainLink::rechain(std::move(entries));
}

}  // namespace

TEST(CleanupAuditChain, MakesTheDigestsThatOlderHistoriesHold) {
  // The path is hashed in its tidied form, without the double and the trailing slash. The last
  // line is the digest before this one, or "-" if there is none. The literals are split after \x1F
  // because a hex escape would swallow the digits that follow.
  EXPECT_EQ(CleanupAuditChainLink::entryDigestOf(example(), {}),
            sha256("A1B2C3D4-0000-4000-8000-00000000002A\n757382400.250000\nclean\ncleanupDashboard\n"
                   "moveToTrash\n2\n3072\n1\n1\n1024\n0\n1\n"
                   "/Users/a/Library/Caches/x\x1F"
                   "1024\x1F/Users/a/.Trash/x\n-")
                .hex());
  // A text that is present starts with "+" and a missing value is "-", so the empty volume name
  // and an unset one give different digests.
  EXPECT_EQ(CleanupAuditChainLink::detailDigestOf(example(), "abc"),
            sha256("detail-v1\nabc\n-\n0\n1\n/\x1F+7\x1D-\x1D+\x1D"
                   "1\x1D-\x1D-\x1D"
                   "18446744073709551615\x1D-\x1D-0.500000\x1D-")
                .hex());

  // Written out with six decimals this date has more than 300 characters, which must be hashed
  // uncut.
  CleanupAuditEntry plain = {.occurredAt = {1e300}, .trigger = CleanupAuditTrigger::emptyTrash};
  const std::string digits = std::to_string(1e300);
  EXPECT_EQ(CleanupAuditChainLink::entryDigestOf(plain, "before"),
            sha256("00000000-0000-0000-0000-000000000000\n" + digits
                   + "\nclean\ncleanupDashboard\n-\n0\n0\n0\n0\n0\n0\n0\n\nbefore")
                .hex());
  // The trigger is part of this digest only; the entry digest above does not show it.
  EXPECT_EQ(CleanupAuditChainLink::detailDigestOf(plain, "abc"),
            sha256("detail-v1\nabc\nemptyTrash\n0\n0\n").hex());
}

TEST(CleanupAuditChain, ShowsWhatWasChangedOrRemoved) {
  const auto entries = history();
  using Entries = std::vector<CleanupAuditEntry>;
  const struct {
    const char* change;
    void (*make)(Entries&);
    CleanupAuditChainStatus status;
    int verified, unverifiable, uncovered;
    // -1 stands for no broken entry and -2 for the all-zero id that one case puts in.
    int firstBroken = -1;  ///< Its place in the whole history.
  } cases[] = {
      {"nothing", [](Entries&) {}, intact, 4, 0, 0},
      {"everything removed", [](Entries& all) { all.clear(); }, intact, 0, 0, 0},
      {"the newest removed", [](Entries& all) { all.erase(all.begin()); }, intact, 3, 0, 0},
      {"the oldest removed", [](Entries& all) { all.pop_back(); }, intact, 3, 0, 0},
      {"one removed", [](Entries& all) { all.erase(all.begin() + 1); }, broken, 2, 0, 0, 0},
      {"two swapped", [](Entries& all) { std::swap(all[1], all[2]); }, broken, 1, 0, 0, 1},
      {"bytes", [](Entries& all) { all[2].affectedBytes++; }, broken, 3, 0, 0, 2},
      {"an id", [](Entries& all) { all[2].id = Uuid(); }, broken, 3, 0, 0, -2},
      {"a place in the Trash", [](Entries& all) { all[1].cleanedItems[0].destinationURL = Path("/x"); },
       broken, 3, 0, 0, 1},
      {"a restore identity", [](Entries& all) { all[1].cleanedItems[0].restoreSourceIdentity.reset(); },
       broken, 3, 0, 0, 1},
      {"a trigger", [](Entries& all) { all[1].trigger = CleanupAuditTrigger::autoClean; }, broken, 3, 0, 0,
       1},
      {"a trigger without its digest",
       [](Entries& all) {
         all[1].isAffectedBytesLowerBound = true;
         all[1].chainLink->detailDigest.reset();
       },
       intact, 4, 0, 1},
      {"what no digest covers", [](Entries& all) { all[1].failureReasons = {"x"}; }, intact, 4, 0, 0},
      {"a digest", [](Entries& all) { all[2].chainLink->entryDigest = "x"; }, broken, 2, 0, 0, 2},
      {"a link taken away", [](Entries& all) { all[3].chainLink.reset(); }, unverifiable, 3, 1, 0},
      {"two things",
       [](Entries& all) {
         // The check starts at the oldest entry, so of the two broken ones the one at 3 is named,
         // not the one at 1. Only the entry between them verifies.
         all[0].chainLink.reset();
         all[1].affectedBytes++;
         all[3].affectedBytes++;
       },
       broken, 1, 1, 0, 3},
  };
  for (const auto& each : cases) {
    auto changed = entries;
    each.make(changed);
    std::optional<Uuid> firstBroken;
    // Looked up in the untouched history, as places shift in the changed one: after the swap,
    // entry 1 is found at 2.
    if (each.firstBroken != -1) firstBroken = each.firstBroken == -2 ? Uuid() : entries[each.firstBroken].id;
    EXPECT_EQ(
        CleanupAuditChainReport::verifying(changed),
        (CleanupAuditChainReport{each.status, each.verified, each.unverifiable, firstBroken, each.uncovered}))
        << each.change;
  }
}
