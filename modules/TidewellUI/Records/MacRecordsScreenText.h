#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "CleanerCore/History/CleanupAuditChainReport.h"
#include "CleanerCore/Model/SkippedItem.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "foundation/Calendar.h"
#include "foundation/Uuid.h"

class MacRecordsCalendarIndex;

/// All that the records page says, in the words of the user's language. Its views only lay it out.
struct MacRecordsScreenText {
  /// Which month is shown, and which of its days is picked.
  struct CalendarSelection {
    std::chrono::year_month month = {};
    std::optional<calendar::Day> day = {};
    bool operator==(const CalendarSelection&) const = default;
  };

  enum class DayMark { none, record, failure };

  struct DayCell {
    calendar::Day id = {};
    std::string number = {};
    DayMark mark = {};
    bool isToday = false;
    bool isSelected = false;
    bool isEnabled = false;
    std::string accessibilityLabel = {};
    CalendarSelection selection = {};  ///< That picking the day makes.
    bool operator==(const DayCell&) const = default;
  };

  /// What stands above the days of a month.
  struct MonthHead {
    std::string heading = {};
    std::string total = {};
    bool isTotalNumber = false;  ///< Else it's the word for none.
    std::string note = {};
    std::string title = {};

    static MonthHead of(const MacRecordsCalendarIndex& index, std::chrono::year_month month,
                        const TidewellCopy& copy);
    bool operator==(const MonthHead&) const = default;
  };

  struct Month {
    MonthHead head = {};
    /// Those of all months of its year. The largest of them decide where the arrows stand, so that one can
    /// be pressed several times without aiming.
    std::vector<MonthHead> headsOfYear = {};
    std::string previousTitle = {};
    std::string nextTitle = {};
    /// Where the arrows lead, if anywhere.
    std::optional<CalendarSelection> previous = {};
    std::optional<CalendarSelection> next = {};
    std::vector<std::string> weekdays = {};
    size_t leadingBlankCount = 0;  ///< Empty places before the first day.
    std::vector<DayCell> days = {};

    static Month of(const MacRecordsCalendarIndex& index, const CalendarSelection& selection,
                    const TidewellCopy& copy);
    bool operator==(const Month&) const = default;
  };

  struct Status {
    std::string text = {};
    bool isFailure = false;
    bool operator==(const Status&) const = default;
  };

  struct Item {
    std::string path = {};
    std::optional<std::string> size = {};
    bool operator==(const Item&) const = default;
  };

  /// One record of the history.
  struct Row {
    Uuid id = {};
    std::string time = {};
    std::string action = {};
    std::vector<Status> statuses = {};
    std::string size = {};
    std::string count = {};
    bool isSizeShown = false;                   ///< And the count with it.
    std::optional<std::string> sizeLimit = {};  ///< Why less space may have come free.
    std::string heading = {};
    std::string summary = {};
    std::vector<std::string> reasons = {};  ///< Why not all of it was done.
    std::string accessibilityLabel = {};
    std::vector<Item> items = {};

    static Row of(const CleanupAuditEntry& entry, const TidewellCopy& copy);
    bool operator==(const Row&) const = default;
  };

  struct DayPane {
    std::optional<std::string> title = {};
    std::optional<std::string> summary = {};
    std::vector<Row> rows = {};
    std::optional<std::string> message = {};  ///< Why there are no rows.

    static DayPane of(const MacRecordsCalendarIndex& index, const CalendarSelection& selection,
                      bool isLoading, const TidewellCopy& copy);
    bool operator==(const DayPane&) const = default;
  };

  struct LimitRow {
    std::string name = {};
    std::string detail = {};
    bool operator==(const LimitRow&) const = default;
  };

  /// Whether somebody has changed the history, and how well that can be told.
  struct Audit {
    std::string title = {};
    std::string result = {};
    CleanupAuditChainStatus status = {};
    std::optional<std::string> unverifiableLimit = {};
    std::string visibleLimit = {};
    std::string foldTitle = {};
    std::vector<LimitRow> foldRows = {};
    std::string foldNote = {};

    static Audit of(const CleanupAuditChainReport& report, const TidewellCopy& copy);
    bool operator==(const Audit&) const = default;
  };

  /// What the last scans left alone.
  struct Skipped {
    std::string title = {};
    std::string rowTitle = {};
    std::string count = {};
    std::string summary = {};
    std::shared_ptr<const std::vector<SkippedItem>> items = {};

    /// Nothing without any.
    static std::optional<Skipped> of(std::shared_ptr<const std::vector<SkippedItem>> items,
                                     const TidewellCopy& copy);
    bool operator==(const Skipped&) const = default;
  };

  std::string title = {};
  std::string exportTitle = {};
  std::optional<Audit> audit = {};  ///< Absent without a history.
  Month month = {};
  DayPane dayPane = {};
  std::optional<Skipped> skipped = {};

  struct Facts {
    /// In the order of their store: newest first.
    const std::vector<CleanupAuditEntry>& entries;
    /// Of the same entries. It takes longer than all the rest of the page, so whoever has it keeps it.
    const CleanupAuditChainReport& chain;
    Date now;
    bool isLoading = false;
    bool isDamaged = false;                           ///< There is a history, but nothing of it can be read.
    std::optional<CalendarSelection> selection = {};  ///< Nothing until the user has picked something.
    std::shared_ptr<const std::vector<SkippedItem>> skippedItems = {};
  };
  static MacRecordsScreenText of(const Facts& facts, const TidewellCopy& copy);

  bool operator==(const MacRecordsScreenText&) const = default;
};
