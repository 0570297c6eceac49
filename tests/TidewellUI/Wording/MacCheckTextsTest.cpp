#include <gtest/gtest.h>
#include <limits>

#include "TidewellUI/Wording/MacCheckTexts.h"

TEST(MacCheckTexts, JoinsALineWithTheCommasOfTheLanguage) {
  EXPECT_EQ(joinedCheckLine({}, "2 GB", {}, {AppLanguage::english}), "2 GB");
  EXPECT_EQ(joinedCheckLine("Found", "2 GB", {"a", "b"}, {AppLanguage::english}), "Found 2 GB, a, b");
  EXPECT_EQ(joinedCheckLine("Found", "2 GB", {"a"}, {AppLanguage::japanese}), "Found 2 GB、a");
  EXPECT_EQ(joinedCheckLine({}, "2 GB", {"a"}, {AppLanguage::traditionalChinese}), "2 GB，a");
}

TEST(MacCheckTexts, SaysHowTheUseOfTheDiskChanged) {
  EXPECT_EQ(trendText(0, {AppLanguage::english}), std::nullopt);
  EXPECT_EQ(trendText(1 << 30, {AppLanguage::english}), "1 GB less free than last check");
  EXPECT_EQ(trendText(-(1 << 30), {AppLanguage::korean}), "남은 공간이 지난 점검보다 1GB 늘었어요");
  EXPECT_EQ(trendText(std::numeric_limits<std::int64_t>::min(), {AppLanguage::english}),
            "8192 PB more free than last check");
}

TEST(MacCheckTexts, FollowsTheCount) {
  EXPECT_EQ(movedItemsText(1, {AppLanguage::english}), "Moved 1 item to the Trash");
  EXPECT_EQ(movedItemsText(0, {AppLanguage::english}), "Moved 0 items to the Trash");
  EXPECT_EQ(recentlyChangedHiddenText(2, {AppLanguage::korean}), "최근 하루 안에 바뀐 2개는 목록에 없어요.");
  EXPECT_EQ(moveToTrashTitle("2 GB", true, {AppLanguage::english}), "Move at least 2 GB to Trash");
  EXPECT_EQ(agentLineText({}, true, {AppLanguage::english}), "See what agents left");
}

TEST(MacCheckTexts, SaysWhatTheButtonOfAGroupDoes) {
  using enum MacCheckRowSelection;
  EXPECT_EQ(selectAllText("Caches", some, {AppLanguage::english}), "Select all in Caches");
  EXPECT_EQ(selectAllText("Caches", all, {AppLanguage::english}), "Deselect all in Caches");
  EXPECT_EQ(selectAllText("캐시", none, {AppLanguage::korean}), "캐시 전체 선택");
}

// One changed letter in an English text, and six languages fall back to it.
TEST(MacCheckTexts, AreFoundInEveryLanguage) {
  const auto texts = [](const TidewellCopy& copy) {
    std::vector<std::string> all = {
        usageText("1 GB", "2 GB", copy),  usageChangeText("1 GB", "2 GB", "3 GB", copy),
        freeSpaceStillText("1 GB", copy), freeSpaceGrewText("1 GB", copy),
        lastCheckText(Date{8e8}, copy),   agentLineText({}, false, copy)};
    for (const int sign : {-1, 1}) all.push_back(trendText(sign * (1 << 30), copy).value());
    for (const bool isLowerBound : {false, true})
      for (const auto text : {moveToTrashTitle, canMoveText, ofSizeText})
        all.push_back(text("1 GB", isLowerBound, copy));
    for (const std::int64_t count : {1, 2})
      for (const auto text : {movedItemsText, recentlyChangedHiddenText}) all.push_back(text(count, copy));
    for (const auto bundle : allCases<MacCheckBundle>())
      for (const auto text : {bundleTitle, bundleNote}) all.push_back(text(bundle, copy));
    for (const auto kind : allCases<MacCheckCandidateNoteKind>())
      all.push_back(candidateNoteText(kind, copy));
    for (const auto selection : allCases<MacCheckRowSelection>()) {
      all.push_back(selectionText(selection, copy));
      all.push_back(selectAllText("A", selection, copy));
    }
    for (const auto stage : allCases<MacCleanStage>())
      if (const auto line = stageLine(stage, copy)) all.push_back(*line);
    return all;
  };
  const auto english = texts({AppLanguage::english});
  for (const AppLanguage language : allCases<AppLanguage>()) {
    if (language == AppLanguage::english) continue;
    const auto translated = texts({language});
    for (size_t index = 0; index < english.size(); ++index) EXPECT_NE(translated[index], english[index]);
  }
}
