#include <gmock/gmock.h>

#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Records/MacRecordsCalendarIndex.h"
#include "TidewellUI/Records/MacRecordsExportSheet.h"
#include "TidewellUI/Records/MacRecordsMonthCard.h"
#include "TidewellUI/Records/MacRecordsView.h"
#include "TidewellUI/Records/RecordTexts.h"
#include "samples/Records/RecordsSamples.h"
#include "text/DateTexts.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

using Text = MacRecordsScreenText;
using Trigger = CleanupAuditTrigger;

const TidewellCopy copy{AppLanguage::english};

calendar::Day day(int year, unsigned month, unsigned number) {
  return calendar::Day(std::chrono::year(year) / month / number);
}

CleanupAuditEntry recordOn(calendar::Day on,
                           CleanupAuditEntry entry = {.succeededItemCount = 1, .affectedBytes = 1 << 20}) {
  entry.id = Uuid::random();
  entry.occurredAt = *calendar::firstTime(on, 15, 5);
  return entry;
}

}  // namespace

TEST(MacRecordsMonth, BeginsWeeksAsTheLanguageDoes) {
  const std::vector<CleanupAuditEntry> none;
  const MacRecordsCalendarIndex index(none, day(2025, 3, 5));
  const Text::Month english = Text::Month::of(index, index.latest(), copy);
  EXPECT_EQ(english.head.title, "March 2025");
  EXPECT_EQ(english.leadingBlankCount, 6u);  // It begins on a Saturday.
  EXPECT_EQ(english.weekdays.front(), "Sun");
  EXPECT_EQ(Text::Month::of(index, index.latest(), {AppLanguage::german}).leadingBlankCount, 5u);
  EXPECT_EQ(english.days.size(), 31u);
  EXPECT_EQ(english.head.total, "None");
  EXPECT_TRUE(english.days[4].isToday && english.days[4].isSelected && english.days[4].isEnabled);
  EXPECT_FALSE(english.days[5].isEnabled) << "nothing can have happened yet";
  EXPECT_FALSE(english.previous || english.next) << "there is nothing to go to";
}

TEST(MacRecordsMonth, LeadsToAllRecordsAndToToday) {
  const std::vector<CleanupAuditEntry> entries = {recordOn(day(2025, 3, 7)),
                                                  recordOn(day(2025, 1, 20), {.failedItemCount = 1}),
                                                  recordOn(day(2025, 1, 3))};
  const MacRecordsCalendarIndex index(entries, day(2025, 2, 5));
  EXPECT_EQ(index.latest().day, day(2025, 3, 7)) << "a clock may have been set back";
  const auto february = index.neighbour(2025y / 3, -1);
  ASSERT_TRUE(february);
  EXPECT_EQ(february->day, std::nullopt);
  const auto january = index.neighbour(february->month, -1);
  ASSERT_TRUE(january);
  EXPECT_EQ(january->day, day(2025, 1, 20));
  EXPECT_FALSE(index.neighbour(january->month, -1));
  EXPECT_FALSE(index.neighbour(2025y / 3, 1));

  const Text::Month month = Text::Month::of(index, *january, copy);
  EXPECT_EQ(month.days[19].mark, Text::DayMark::failure);
  EXPECT_EQ(month.days[19].accessibilityLabel, "January 20, 1 record, 1 with failures");
  EXPECT_EQ(month.days[2].mark, Text::DayMark::record);
  EXPECT_EQ(month.head.total, "1 MB");
}

TEST(MacRecordsMonth, SaysThatOlderRecordsAreGone) {
  std::vector<CleanupAuditEntry> entries;
  for (int number = 0; number < 3; ++number) entries.push_back(recordOn(day(2025, 3, 30)));
  const auto textsOn = [&](std::chrono::year_month month, std::optional<calendar::Day> on) {
    const MacRecordsCalendarIndex index(entries, day(2025, 3, 31));
    return std::pair(Text::Month::of(index, {month, on}, copy),
                     Text::DayPane::of(index, {month, on}, false, copy).message.value_or(""));
  };
  EXPECT_EQ(textsOn(2025y / 3, day(2025, 3, 5)).second, "No records on this day.");
  EXPECT_FALSE(textsOn(2025y / 3, {}).first.previous);

  entries.push_back(recordOn(day(2025, 3, 10)).chained("that of a dropped one"));
  const char* const gone = "Only the latest records are kept. Older ones are gone.";
  const auto [march, message] = textsOn(2025y / 3, day(2025, 3, 5));
  EXPECT_EQ(message, gone);
  EXPECT_EQ(march.head.total, "At least 4 MB");
  EXPECT_EQ(march.days[4].accessibilityLabel, "March 5");
  EXPECT_EQ(textsOn(2025y / 3, day(2025, 3, 11)).second, "No records on this day.");
  ASSERT_TRUE(march.previous);
  const auto [february, february_message] = textsOn(march.previous->month, march.previous->day);
  EXPECT_EQ(february_message, gone);
  EXPECT_EQ(february.head.total, "—");
  EXPECT_FALSE(february.previous);

  entries.back() = recordOn(day(2025, 3, 1)).chained("that of a dropped one, maybe of the same day");
  EXPECT_EQ(textsOn(2025y / 3, {}).first.head.total, "At least 4 MB");
}

TEST(ClearedTotal, CountsOnlyWhatWasClearedFromItsPlace) {
  const CleanupAuditEntry cleaned = {
      .succeededItemCount = 1, .affectedBytes = 5, .isAffectedBytesLowerBound = true};
  const CleanupAuditEntry others[] = {
      {.operation = CleanupAuditOperation::restore, .succeededItemCount = 1, .affectedBytes = 7},
      {.succeededItemCount = 1, .affectedBytes = 7, .trigger = Trigger::emptyTrash},
      {.failedItemCount = 1, .affectedBytes = 7}};
  EXPECT_FALSE(ClearedTotal::of({&others[0], &others[1], &others[2]}));
  const auto total = ClearedTotal::of({&others[0], &cleaned, &cleaned});
  ASSERT_TRUE(total);
  EXPECT_EQ(total->bytes, 10);
  EXPECT_TRUE(total->isLowerBound);
}

TEST(RecordTexts, SayWhatReallyHappened) {
  const std::pair<CleanupAuditEntry, const char*> records[] = {
      {{.succeededItemCount = 1}, "Cleaned on May 9"},
      {{.failedItemCount = 1}, "Couldn't clean on May 9"},
      {{.succeededItemCount = 1, .trigger = Trigger::autoClean}, "Moved to Trash automatically on May 9"},
      {{.mode = CleaningMode::deletePermanently, .succeededItemCount = 1, .trigger = Trigger::autoClean},
       "Deleted automatically on May 9"},
      {{.failedItemCount = 1, .trigger = Trigger::autoCleanTrashPurge},
       "Couldn't empty from Trash automatically on May 9 (only items this app had moved there)"}};
  for (const auto& [entry, heading] : records) EXPECT_EQ(recordHeading(entry, "May 9", copy), heading);

  CleanupAuditEntry emptied = {.requestedItemCount = 10,
                               .succeededItemCount = 7,
                               .failedItemCount = 1,
                               .trigger = Trigger::emptyTrash};
  EXPECT_EQ(leftAloneCount(emptied), 2);
  emptied.succeededItemCount = std::numeric_limits<std::int64_t>::max();
  EXPECT_EQ(leftAloneCount(emptied), 0);
}

TEST(RecordTexts, TellWhyThingsStayedWhereTheyWere) {
  const CleanupAuditEntry entry = {
      .failureReasons = {"Permission denied: …", "<text:audit-failure-reason-1>",
                         "partially removed; entry removal failed (NSPOSIXErrorDomain 13)",
                         "partially removed: 12 entries left; stopped during removal",
                         "Refusing to clean because the item changed since it was scanned: …",
                         "Could not restore because an item already exists at: …"}};
  EXPECT_THAT(failureReasonTexts(entry, copy),
              ElementsAre("Permission denied", "Stopped while it was being deleted",
                          "Refusing to clean because the item changed since it was scanned",
                          "Could not restore because an item already exists there"));
  EXPECT_THAT(failureReasonTexts(entry, {AppLanguage::korean}).back(),
              "같은 자리에 이미 항목이 있어 되돌리지 못했습니다.");
}

TEST(MacRecordsDayPane, SaysWhyItIsEmpty) {
  const std::vector<CleanupAuditEntry> none, one = {recordOn(day(2025, 3, 5))};
  const auto message = [&](const std::vector<CleanupAuditEntry>& entries, std::optional<calendar::Day> on,
                           bool isLoading) {
    const MacRecordsCalendarIndex index(entries, day(2025, 3, 5));
    return Text::DayPane::of(index, {2025y / 3, on}, isLoading, copy).message.value_or("");
  };
  EXPECT_EQ(message(none, day(2025, 3, 5), true), "Loading cleanup history…");
  EXPECT_EQ(message(none, day(2025, 3, 5), false), "No cleanup activity has been recorded yet.");
  EXPECT_EQ(message(one, day(2025, 3, 4), true), "No records on this day.");
  EXPECT_EQ(message(one, std::nullopt, false), "No records this month.");
  EXPECT_EQ(message(one, day(2025, 3, 5), false), "");
}

TEST(MacRecordsMonth, CountsNothingBeforeTheHistoryIsRead) {
  const std::vector<CleanupAuditEntry> none;
  const auto chain = CleanupAuditChainReport::verifying(none);
  const Date now = *calendar::firstTime(day(2025, 3, 5), 12, 0);
  for (const bool isLoading : {true, false}) {
    const Text text = Text::of(
        {.entries = none, .chain = chain, .now = now, .isLoading = isLoading, .isDamaged = !isLoading}, copy);
    EXPECT_EQ(text.month.head.total, "—");
    EXPECT_EQ(text.month.head.note, "");
    EXPECT_EQ(text.month.days[4].accessibilityLabel, "March 5");
    EXPECT_THAT(*text.dayPane.message, HasSubstr(isLoading ? "Loading" : "can't be read"));
  }
}

TEST(MacRecordsView, KeepsRecordsOpenWhilePeopleLookAtOtherDays) {
  const std::vector<CleanupAuditEntry> history = sampleHistory();
  const auto chain = CleanupAuditChainReport::verifying(history);
  std::optional<Text::CalendarSelection> selection;
  std::set<Uuid> expanded;
  const auto view = [&] {
    return MacRecordsView{
               .text = Text::of({.entries = history,
                                 .chain = chain,
                                 .now = history.front().occurredAt,
                                 .selection = selection},
                                copy),
               .selection = {[&] { return selection; }, [&](auto value) { selection = value; }},
               .expandedEntryIDs = {[&] { return expanded; }, [&](auto value) { expanded = value; }},
               .copy = copy,
               .onExport = [] {}}
           | tidewellLook({.language = copy.language});
  };
  ViewDriver driver(view(), {1000, 1400});
  const std::string newest = Text::Row::of(history.front(), copy).accessibilityLabel;
  const std::string heading = Text::Row::of(history.front(), copy).heading;
  driver.press(newest);
  EXPECT_THAT(expanded, ElementsAre(history.front().id));
  driver.show(view());
  EXPECT_TRUE(driver.has(heading));

  const Text::CalendarSelection before = {monthOf(calendar::day(history.back().occurredAt)),
                                          calendar::day(history.back().occurredAt)};
  driver.press(DateTexts("en").fields(*before.day, "MMMMd") + ", 2 records, 1 with failures");
  EXPECT_EQ(selection, before);
  driver.show(view());
  EXPECT_FALSE(driver.has(heading));
  selection.reset();
  driver.show(view());
  EXPECT_TRUE(driver.has(heading));
}

TEST(MacRecords, LeavesOutASizeThatNobodyKnows) {
  CleanupAuditEntry entry = {.succeededItemCount = 1};
  entry.wasCancelled = entry.isAffectedBytesLowerBound = true;
  const auto row = Text::Row::of(entry, copy);
  EXPECT_EQ(row.size, "");
  EXPECT_EQ(row.summary, "1 succeeded, 0 failed, cancelled");
  EXPECT_THAT(row.accessibilityLabel, testing::HasSubstr("M, " + row.summary));
}

TEST(MacRecordsView, KeepsTheLimitsOpenWhenTheWindowGetsNarrow) {
  const std::vector<CleanupAuditEntry> history = sampleHistory();
  const auto chain = CleanupAuditChainReport::verifying(history);
  const Text words = Text::of({.entries = history, .chain = chain, .now = history.front().occurredAt}, copy);
  ViewDriver driver(
      MacRecordsView{.text = words,
                     .selection = {[] { return std::optional<Text::CalendarSelection>(); }, [](auto) {}},
                     .expandedEntryIDs = {[] { return std::set<Uuid>(); }, [](auto) {}},
                     .copy = copy,
                     .onExport = [] {}}
          | tidewellLook({.language = copy.language}),
      {1000, 2000});
  driver.press(words.audit->foldTitle);
  ASSERT_TRUE(driver.has(words.audit->foldNote));
  driver.resize({450, 2000});
  EXPECT_TRUE(driver.has(words.audit->foldNote));
}

TEST(MacRecordsView, KeepsTheArrowsInTheirPlaceFromMonthToMonth) {
  const std::vector<CleanupAuditEntry> entries = {recordOn(day(2025, 9, 7)), recordOn(day(2025, 1, 3))};
  const MacRecordsCalendarIndex index(entries, day(2025, 9, 7));
  const auto card = [&](std::chrono::year_month month) {
    return MacRecordsMonthCard{Text::Month::of(index, {month}, copy), [](auto) {}} | fill(Alignment::top)
           | tidewellLook({.language = copy.language});
  };
  ViewDriver driver(card(2025y / 5), {350, 600});
  const Rect may = driver.find("Next month").bounds;
  driver.show(card(2025y / 8));
  EXPECT_EQ(driver.find("Next month").bounds, may);
}

TEST(MacRecordsExportSheet, HidesNamesUnlessToldOtherwise) {
  using enum MacRecordsExportTarget;
  std::vector<MacRecordsExport> exports;
  const auto sheet = [&](std::vector<MacRecordsExportTarget> targets) {
    return MacRecordsExportSheet{targets, copy,
                                 [&](const MacRecordsExport& wanted) { exports.push_back(wanted); }, [] {}}
           | tidewellLook({.language = copy.language});
  };
  ViewDriver driver(sheet({cleanupHistory, cleanupScan}), {600, 500});
  driver.key("Return");
  driver.press("Check results");
  driver.press("CSV");
  driver.press("Hide paths and file names, " + copy.redactedExportNote());
  EXPECT_TRUE(driver.has("Hide paths and file names, " + copy.fullExportNote()));
  driver.key("Return");
  driver.show(sheet({cleanupHistory}));  // A new check has begun.
  driver.key("Return");
  driver.show(sheet({}));
  driver.key("Return");
  const auto csv = ScanResultExportFormat::csv;
  EXPECT_THAT(exports, ElementsAre(MacRecordsExport{cleanupHistory},
                                   MacRecordsExport{cleanupScan, csv, ReportExportPrivacyMode::full},
                                   MacRecordsExport{cleanupHistory, csv, ReportExportPrivacyMode::full}));
}

TEST(MacRecordsExportSheet, KeepsItsButtonsInTheSmallestWindowWithTheLargestTexts) {
  using enum MacRecordsExportTarget;
  const MacRecordsExportSheet content = {{cleanupHistory, cleanupScan, insightScan},
                                         {AppLanguage::french},
                                         [](const MacRecordsExport&) {},
                                         [] {}};
  ViewDriver driver(
      text("Page") | fill() | sheet(content)
          | tidewellLook({.textScale = TidewellTextScale::extraLarge, .language = AppLanguage::french}),
      {1024, 700});
  driver.set(Environment::dynamicTypeSize, DynamicTypeSize::accessibility5);
  EXPECT_LT(driver.find("Annuler").bounds.bottom(), 700);
}
