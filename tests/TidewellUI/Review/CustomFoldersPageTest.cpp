#include <gmock/gmock.h>

#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Review/CandidateRowView.h"
#include "TidewellUI/Review/CustomFoldersPage.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

using testing::HasSubstr;
using testing::Not;

namespace {

const TidewellCopy copy{AppLanguage::english};

CleanupCandidate candidate(const char* path, std::int64_t size,
                           CleanupCategory category = CleanupCategory::customFolder) {
  return CleanupCandidate::make(
      {.url = Path(path), .category = category, .sizeBytes = size, .safety = CleanupSafety::manualReview});
}

/// The page with what has been done on it.
class CustomFolders : public testing::Test {
 protected:
  CustomFoldersPage page(std::set<std::string> selectedIDs = {}) {
    const auto note = [this](std::string what) {
      return [this, what](const std::string& id) { done_ += what + " " + Path(id).display() + "\n"; };
    };
    return {
        .report = report_,
        .selectedIDs = std::move(selectedIDs),
        .actions = {.onBack = [this] { done_ += "back\n"; },
                    .onToggleAll = [this] { done_ += "all\n"; },
                    .onMove = [this] { done_ += "move\n"; },
                    .candidate = {.onToggle = note("toggle"),
                                  .onReveal = note("reveal"),
                                  .ignoreDurations =
                                      [](const auto&) { return std::vector{CleanupIgnoreDuration::oneDay}; },
                                  .onIgnore = [this](const auto&, auto) { done_ += "ignore\n"; }}},
        .copy = copy};
  }
  View shown(const View& view) { return view | tidewellLook({.language = copy.language}); }

  const CleanupCandidate small_ = candidate("/data/small", 1 << 20);
  const CleanupCandidate other_ = candidate("/cache/other", 1 << 30, CleanupCategory::userCaches);
  const std::shared_ptr<const ScanReport> report_ = std::make_shared<ScanReport>(ScanReport::make(
      {.candidates = {small_, candidate("/data/large", 1 << 30), other_}, .hasCompletedScan = true}));
  std::string done_;
};

}  // namespace

TEST_F(CustomFolders, ShowsItsOwnCandidatesTheLargestFirst) {
  ViewDriver driver(shown(page()), {800, 900});
  const std::string words = driver.readOut();
  EXPECT_LT(words.find("Cleanup candidate large."), words.find("Cleanup candidate small."));
  EXPECT_THAT(words, Not(HasSubstr("/cache/other")));
  EXPECT_THAT(words, HasSubstr("2 items found"));
}

TEST_F(CustomFolders, MovesOnlyWhatIsChosenOnIt) {
  ViewDriver driver(shown(page({other_.id})), {800, 900});
  driver.key("Delete");
  EXPECT_EQ(done_, "") << "what is chosen stands on another page";
  driver.show(shown(page({small_.id})));
  EXPECT_TRUE(driver.has(copy.selectionSummary(1, "1 MB")));
  driver.key("Delete");
  EXPECT_EQ(done_, "move\n");
}

TEST_F(CustomFolders, ExplainsACandidateAndHandsOnWhatIsDoneWithIt) {
  ViewDriver driver(shown(CandidateRowView{small_, true, page().actions.candidate, copy}), {800, 700});
  driver.press("Why is this here?");
  EXPECT_THAT(driver.readOut(), HasSubstr(copy.policyProofCardTitle()));
  driver.press("Show in Files, small");
  driver.press(copy.ignoreMenuTitle() + ", small");
  driver.choose(copy.ignoreDurationTitle(CleanupIgnoreDuration::oneDay));
  EXPECT_THAT(done_, HasSubstr("reveal "));
  EXPECT_THAT(done_, HasSubstr("ignore\n"));
}
