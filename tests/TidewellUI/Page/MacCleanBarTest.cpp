#include <gmock/gmock.h>

#include "TidewellUI/Page/MacCleanBar.h"

using testing::ElementsAre;
using enum MacCleanBarPart;

namespace {

using Pieces = std::vector<MacCleanBarPiece>;
using Shares = std::vector<MacSystemDataReducerSlice>;

std::vector<double> widths(const MacCleanRingContent& content, double width) {
  std::vector<double> widths;
  for (const auto& segment : MacCleanBarSegment::segments(content, width)) widths.push_back(segment.width);
  return widths;
}

/// A bar of three pieces with these shares.
MacCleanRingContent three(double first, double second, double third) {
  return Shares{{MacSystemDataReducer::thisApp, first},
                {MacSystemDataReducer::user, second},
                {MacSystemDataReducer::macOS, third}};
}

}  // namespace

TEST(MacCleanBar, NeverShowsMoreThanTheWholeDisk) {
  const struct {
    MacCleanRingUsage usage;
    Pieces expected;
  } cases[] = {
      {{}, {{track, 1}}},
      {{0, 0}, {{track, 1}}},
      {{0.7, 0.5}, {{used, 0.7}, {freed, 1 - 0.7}}},
      {{1.2, {}}, {{used, 1}}},
      {{0.5, -1}, {{used, 0.5}, {track, 0.5}}},
  };
  for (const auto& [usage, expected] : cases) EXPECT_EQ(MacCleanBarPiece::pieces(usage), expected);
}

TEST(MacCleanBar, ScalesSharesThatAreMoreThanAll) {
  const auto reducer = MacSystemDataReducer::user;
  EXPECT_EQ(MacCleanBarPiece::pieces(Shares{{reducer, 0.5}, {reducer, 0}, {reducer, 0.5}, {reducer, 0.25}}),
            (Pieces{{reducer, 0.4}, {reducer, 0.4}, {reducer, 0.2}}));
  EXPECT_EQ(MacCleanBarPiece::pieces(Shares{{reducer, 0.25}, {reducer, 0.25}}),
            (Pieces{{reducer, 0.25}, {reducer, 0.25}, {track, 0.5}}));
  EXPECT_EQ(MacCleanBarPiece::pieces(Shares{{reducer, 0}}), (Pieces{{track, 1}}));
}

TEST(MacCleanBar, ShowsWhatIsNotChosenAsEmpty) {
  const MacCleanRingSlice slice = {MacCheckBundle::appCaches, 0.25, 1, 0.5};
  EXPECT_EQ(MacCleanBarPiece::pieces(std::vector{slice}),
            (Pieces{{MacCheckBundle::appCaches, 0.25}, {track, 0.5}}));
}

TEST(MacCleanBar, KeepsSmallPiecesLongEnoughToBeSeen) {
  EXPECT_THAT(widths(three(0.9, 0.05, 0.05), 300), ElementsAre(248, 22, 22));
  // The least width of the last one makes the one before it too short as well.
  EXPECT_THAT(widths(three(0.9, 0.078, 0.022), 300), ElementsAre(248, 22, 22));
  EXPECT_THAT(widths(three(0.9, 0.05, 0.05), 60), ElementsAre(52.0 / 3, 52.0 / 3, 52.0 / 3));
  EXPECT_THAT(widths(three(0.9, 0.05, 0.05), 8), ElementsAre());
}

TEST(MacCleanRingSlice, SharesTheRingAmongTheGroupsThatHaveASize) {
  const std::vector<MacCheckBundleRow> rows = {{MacCheckBundle::appCaches, 0, 0},
                                               {MacCheckBundle::otherDeveloperFiles, 100, 500},
                                               {MacCheckBundle::cachesAndLogs, 300, -5},
                                               {MacCheckBundle::cachesAndLogs, 900, 0},
                                               {MacCheckBundle::developerCaches, {}, 0}};
  EXPECT_THAT(MacCleanRingSlice::slices(rows),
              ElementsAre(MacCleanRingSlice{MacCheckBundle::cachesAndLogs, 0, 0.75, 0},
                          MacCleanRingSlice{MacCheckBundle::otherDeveloperFiles, 0.75, 1, 1}));
  EXPECT_THAT(MacCleanRingSlice::slices({}), ElementsAre());
}
