#include <fmt/format.h>
#include <gmock/gmock.h>

#include "CleanerCore/Model/ByteSizeFormatter.h"
#include "TidewellUI/Dashboard/MacCleanerDashboardView.h"
#include "TidewellUI/Records/MacRecordsExportSheet.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/CleanupHistory.h"
#include "desktop/TestDesktop.h"
#include "foundation/Files.h"
#include "foundation/Json.h"
#include "testsupport/TestClock.h"
#include "testsupport/TestHome.h"
#include "views/ViewDriver.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

/// That of somebody who knows the program, with a cache and a history.
struct HomeWithHistory : TestHome {
  HomeWithHistory() {
    Settings::standard().set("tidewell.language", "en");
    Settings::standard().set(OnboardingCoversSeen::storageKey, "welcome,clean,agents,history,settings");
    write(".cache/thumbnails/large/one.png", std::string(200'000, 'x'));
    setModified(path() / ".cache", {700'000'000});
    record({.succeededItemCount = 2, .failedItemCount = 1, .affectedBytes = 3 << 20},
           {{"thumbnails", 1 << 20}, {"pip", 2 << 20}});
    record({.requestedItemCount = 4,
            .succeededItemCount = 3,
            .affectedBytes = 7 << 20,
            .trigger = CleanupAuditTrigger::emptyTrash});
  }

  void record(CleanupAuditEntry entry,
              const std::vector<std::pair<std::string, std::int64_t>>& items = {}) const {
    entry.id = Uuid::random();
    entry.occurredAt = Date::now();
    const Path trash = path() / ".local/share/Trash/files";
    for (const auto& [name, bytes] : items)
      entry.cleanedItems.push_back(
          {.candidate = CleanupCandidate::make({.url = path() / ".cache" / name, .sizeBytes = bytes}),
           .destinationURL = trash / name,
           .restoreSourceRootURL = trash,
           .restoreSourceIdentity = FileResourceIdentity()});
    ASSERT_TRUE(CleanupAuditStore(CleanupAuditStore::defaultFileURL()).appendReportingSuccess(entry));
  }
};

class RecordsPage : public testing::Test {
 protected:
  void waitFor(std::string_view text) {
    ASSERT_TRUE(MainQueue::runUntil([&] { return driver_.readOut().contains(text); })) << text << "\n"
                                                                                       << driver_.readOut();
  }
  /// What the element with these words is called.
  std::string labelWith(std::string_view words) {
    const std::string label = labelWith(words, driver_.elements());
    EXPECT_NE(label, "") << words << "\n" << driver_.readOut();
    return label;
  }
  /// All that the history file holds, read as any program would.
  static Json::Array storedRecords() {
    return *Json::parse(contentOf(CleanupAuditStore::defaultFileURL())).value().array();
  }

  static std::string labelWith(std::string_view words, const std::vector<views::Semantics>& elements) {
    for (const views::Semantics& element : elements) {
      if (element.label.contains(words)) return element.label;
      if (const std::string inside = labelWith(words, element.children); !inside.empty()) return inside;
    }
    return {};
  }

  const TestClock clock_;  ///< It's 9 May 2026.
  const HomeWithHistory home_;
  TestDesktop desktop_;
  MacDashboard dashboard_{MacCleanerDashboardDependencies::live(true)};
  ViewDriver driver_{MacCleanerDashboardView{&dashboard_}, {1240, 820}};
};

}  // namespace

TEST_F(RecordsPage, SaysWhatTheHistoryFileSays) {
  driver_.press("Records");
  waitFor("2 records checked: no broken links");
  std::int64_t cleared = 0;
  for (const Json& record : storedRecords()) {
    const auto number = [&](const char* key) { return record.member(key)->integer<std::int64_t>().value(); };
    const auto size = [](std::int64_t bytes) { return ByteSizeFormatter::format(bytes, "en"); };
    const std::string counts = fmt::format("{} succeeded, {} failed, {}", number("succeededItemCount"),
                                           number("failedItemCount"), size(number("affectedBytes")));
    const std::string row = labelWith(counts);
    driver_.press(row);
    for (const Json& item : *record.member("cleanedItems")->array()) {
      const Json& candidate = *item.member("candidate");
      const std::string name = *candidate.member("displayName")->text();
      const auto bytes = candidate.member("sizeBytes")->integer<std::int64_t>().value();
      EXPECT_TRUE(driver_.has("~/.cache/" + name + ", " + size(bytes))) << driver_.readOut();
    }
    if (!record.member("trigger")) cleared += number("affectedBytes");
    EXPECT_THAT(labelWith("Cleared from original locations"), HasSubstr("2 records."));
  }
  EXPECT_THAT(labelWith("Cleared from original locations in May"),
              HasSubstr(ByteSizeFormatter::format(cleared, "en")));
}

TEST_F(RecordsPage, ShowsWhatOthersHaveRecordedSince) {
  driver_.press("Records");
  waitFor("2 records checked");
  driver_.press("Clean");
  home_.record({.mode = CleaningMode::moveToTrash,
                .succeededItemCount = 5,
                .trigger = CleanupAuditTrigger::autoClean});
  driver_.press("Records");
  waitFor("3 records checked");
}

TEST_F(RecordsPage, ExportsTheHistoryWithoutNamingThings) {
  desktop_.fileToSave = home_ / "history.json";
  driver_.press("Records");
  waitFor("2 records checked");
  driver_.press("Export…");
  EXPECT_THAT(desktop_.savePanels, IsEmpty());
  driver_.key("Return");
  ASSERT_TRUE(MainQueue::runUntil([&] { return !desktop_.selectedItems.empty(); }));
  EXPECT_THAT(desktop_.selectedItems, ElementsAre(*desktop_.fileToSave));
  EXPECT_EQ(desktop_.savePanels.at(0).suggestedName,
            "tidewell-cleanup-history-redacted-20260509-061320.json");
  const std::string written = contentOf(*desktop_.fileToSave);
  EXPECT_TRUE(Json::parse(written));
  EXPECT_THAT(written, Not(HasSubstr("thumbnails")));
}

TEST_F(RecordsPage, TellsWhyAnExportCouldNotBeSaved) {
  home_.write("taken", "");
  desktop_.fileToSave = home_ / "taken/history.csv";
  driver_.press("Records");
  waitFor("2 records checked");
  driver_.press("Export…");
  driver_.press("CSV");
  driver_.key("Return");
  waitFor("Pebblo could not save the cleanup history: Not a directory");
  EXPECT_THAT(desktop_.selectedItems, IsEmpty());
  driver_.press("OK");
  EXPECT_FALSE(driver_.has("Export Failed"));
}

TEST_F(RecordsPage, OffersTheScansThatHaveEnded) {
  using enum MacRecordsExportTarget;
  auto& cleaner = *dashboard_.models.cleanerViewModel;
  ASSERT_TRUE(MainQueue::runUntil([&] { return *dashboard_.models.history->isLoaded; }));
  EXPECT_THAT(dashboard_.exports.targets(), ElementsAre(cleanupHistory));
  dashboard_.checkFlow->startCleanupScan();
  EXPECT_THAT(dashboard_.exports.targets(), ElementsAre(cleanupHistory));
  ASSERT_TRUE(MainQueue::runUntil([&] { return *cleaner.phase == CleanerViewModel::Phase::ready; }));
  EXPECT_THAT(dashboard_.exports.targets(), ElementsAre(cleanupHistory, cleanupScan));

  desktop_.fileToSave = home_ / "scan.csv";
  dashboard_.exports.run({cleanupScan, ScanResultExportFormat::csv, ReportExportPrivacyMode::full});
  ASSERT_TRUE(MainQueue::runUntil([&] { return !desktop_.selectedItems.empty(); }));
  EXPECT_THAT(desktop_.savePanels.at(0).suggestedName,
              AllOf(HasSubstr("tidewell-cleanup-2"), HasSubstr(".csv")));
  EXPECT_THAT(contentOf(*desktop_.fileToSave), HasSubstr("thumbnails"));
}

TEST_F(RecordsPage, FindsNothingChangedWhenTheClockWasSetBack) {
  CleanupHistory& history = *dashboard_.models.history;
  ASSERT_TRUE(MainQueue::runUntil([&] { return *history.isLoaded; }));
  // The next record lies below the others, which are linked anew.
  const CleanupAuditEntry late = {
      .id = Uuid::random(), .occurredAt = Date::now() + -60, .succeededItemCount = 1};
  history.take({late, CleanupAuditStore(CleanupAuditStore::defaultFileURL()).append(late)});
  EXPECT_EQ(dashboard_.historyChain().status, CleanupAuditChainStatus::intact);
}
