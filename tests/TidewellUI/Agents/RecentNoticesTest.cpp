#include <gmock/gmock.h>

#include "TidewellUI/Agents/RecentNotices.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Line = MacAgentNoticeSettingsModel::NoticeLine;
using Change = Line::Change;
using Comparison = Line::Comparison;

constexpr std::int64_t gigabyte = 1'000'000'000, smallest = std::numeric_limits<std::int64_t>::min();

NoticeRecord notice(double date, std::optional<std::string> folder, std::optional<std::int64_t> freeBytes) {
  return {.id = Uuid::random(),
          .date = {date},
          .kind = NoticeRecord::Kind::notified,
          .agent = AgentKind::codex,
          .workingFolder = std::move(folder),
          .freeBytes = freeBytes};
}
NoticeRecord memoryNotice(double date, std::optional<MemoryPressureLevel> level = {}) {
  return {
      .id = Uuid::random(), .date = {date}, .kind = NoticeRecord::Kind::memoryNotified, .memoryLevel = level};
}

/// With 50 GB free on every disk, but for the one of a folder that has gone.
std::vector<Line> lines(const std::vector<NoticeRecord>& records) {
  return recentNoticeLines(records, [](const Path& folder) {
    return folder == Path("/gone") ? FreeSpaceReading() : FreeSpaceReading(50 * gigabyte, {}, {}, {});
  });
}

std::vector<double> dates(const std::vector<Line>& lines) {
  std::vector<double> dates;
  for (const Line& line : lines) dates.push_back(line.date.seconds);
  return dates;
}

}  // namespace

TEST(RecentNotices, CompareWithTheNextOneForTheSameFolder) {
  const auto found = lines({notice(1, "/a", 10 * gigabyte), notice(3, "/a", 30 * gigabyte),
                            notice(2, "/b", 60 * gigabyte), notice(4, std::nullopt, 5 * gigabyte)});
  ASSERT_THAT(dates(found), ElementsAre(4, 3, 2, 1));
  EXPECT_EQ(found[0].comparison, Comparison::notCompared);
  EXPECT_EQ(found[1].comparison, Comparison::currentReading);
  EXPECT_EQ(found[1].change, (Change{Change::Kind::grew, 20 * gigabyte}));
  EXPECT_EQ(found[2].change, (Change{Change::Kind::shrank, 10 * gigabyte}));
  EXPECT_EQ(found[3].comparison, Comparison::laterNotice);
  EXPECT_EQ(found[3].change, (Change{Change::Kind::grew, 20 * gigabyte}));
}

TEST(RecentNotices, KnowNothingWhereAFigureIsMissingAndStandExtremeOnes) {
  const auto change = [](std::vector<NoticeRecord> records) { return lines(records).back().change; };
  EXPECT_EQ(change({notice(1, "/a", 50 * gigabyte - 99'999'999)}), Change{Change::Kind::same});
  EXPECT_EQ(change({notice(1, "/a", 50 * gigabyte - 100'000'000)}),
            (Change{Change::Kind::grew, 100'000'000}));
  EXPECT_EQ(change({notice(1, "/gone", 1)}), Change());
  EXPECT_EQ(change({notice(1, "/a", 1), notice(2, "/a", std::nullopt)}), Change())
      << "a later notice counts even without a figure";
  EXPECT_EQ(change({notice(1, "/a", smallest)}).kind, Change::Kind::grew);
  EXPECT_EQ(change({notice(1, "/a", 0), notice(2, "/a", smallest)}),
            (Change{Change::Kind::shrank, std::numeric_limits<std::int64_t>::max()}));
}

TEST(RecentNotices, AreTheNewestFiveOfBothKinds) {
  EXPECT_THAT(lines({{.kind = NoticeRecord::Kind::readFailed}}), IsEmpty());
  std::vector<NoticeRecord> records;
  for (int date = 0; date < 7; ++date) records.push_back(notice(date, "/a", gigabyte));
  for (const double date : {2.5, 6.0}) records.push_back(memoryNotice(date));
  const auto found = lines(records);
  EXPECT_THAT(dates(found), ElementsAre(6, 6, 5, 4, 3));
  EXPECT_FALSE(found[0].memoryLevel) << "disk space comes first";
  EXPECT_EQ(found[1].memoryLevel, MemoryPressureLevel::warning) << "when none was stored";
}

TEST(RecentNotices, ReadAsSentences) {
  const Date date = {800'000'000};  // 2026-05-09, 06:13 UTC.
  const TidewellCopy english = {AppLanguage::english}, korean = {AppLanguage::korean},
                     german = {AppLanguage::german};
  Line line = {.date = date, .agent = AgentKind::grok, .change = {Change::Kind::grew, std::int64_t(2) << 30}};
  EXPECT_EQ(noticeLineText(line, english), "Told Grok on May 9, 6:13\u202fAM.");
  line.comparison = Comparison::laterNotice;
  EXPECT_EQ(noticeLineText(line, english),
            "Told Grok on May 9, 6:13\u202fAM. At the next check, total free space was 2 GB higher.");
  line.comparison = Comparison::currentReading;
  line.change.kind = Change::Kind::shrank;
  EXPECT_EQ(noticeLineText(line, korean),
            "5월 9일 오전 6:13 Grok에게 알렸어요. 지금은 그때보다 전체 남은 공간이 2GB 더 적어요.");
  line.memoryLevel = MemoryPressureLevel::critical;
  EXPECT_EQ(noticeLineText(line, german),
            "9. Mai, 06:13: Grok über sehr knappen Arbeitsspeicher informiert.");
}
