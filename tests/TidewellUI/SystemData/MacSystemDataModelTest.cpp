#include <gmock/gmock.h>

#include "TidewellUI/SystemData/MacSystemDataModel.h"

using testing::ElementsAre;
using enum SystemDataPieceKind;
using enum SystemDataMeasurement::Kind;
using enum SystemDataMeasurementScope;
using Phase = MacSystemDataModel::Phase;

namespace {

/// Tells at once what a test has put into it.
struct PreparedScanner final : SystemDataBreakdownScanning {
  SystemDataBreakdown everythingThere = {}, otherAppData = {};
  bool isCancelled = false;
  mutable std::vector<SystemDataMeasurementScope> asked = {};

  SystemDataBreakdown breakdown(SystemDataMeasurementScope scope, const ProgressHandler&) const override {
    asked.push_back(scope);
    if (isCancelled) Task::cancelCurrent();
    return scope == otherAppDataOnly ? otherAppData : everythingThere;
  }
};

class SystemDataModel : public testing::Test {
 protected:
  void finish() {
    ASSERT_TRUE(MainQueue::runUntil(
        [&] { return *model_.phase != Phase::measuring && !*model_.isMeasuringOtherAppData; }));
  }
  void appear() {
    model_.startIfNeeded();
    finish();
  }
  std::vector<SystemDataPieceKind> shownKinds() const {
    std::vector<SystemDataPieceKind> kinds;
    for (const SystemDataPiece& piece : *model_.pieces) kinds.push_back(piece.kind);
    return kinds;
  }

  const std::shared_ptr<PreparedScanner> scanner_ = std::make_shared<PreparedScanner>();
  const std::shared_ptr<MacOtherAppDataConsent> consent_ = std::make_shared<MacOtherAppDataConsent>();
  MacSystemDataModel model_{scanner_, consent_};
};

}  // namespace

TEST_F(SystemDataModel, ShowsTheLargestFirstAndWhatIsNotKnownAfterThem) {
  scanner_->everythingThere = {{{.kind = operatingSystem, .measurement = {unknown}},
                                {.kind = deviceBackups, .measurement = {absent}},
                                {.kind = userLogs, .measurement = {atLeast, 0}},
                                {.kind = appContainers, .measurement = {notMeasuredYet}},
                                {.kind = developerCaches, .measurement = {exact, 0}},
                                {.kind = userCaches, .measurement = {atLeast, 5}},
                                {.kind = applicationSupport, .measurement = {exact, 9}}}};
  scanner_->everythingThere.disks = {.totalBytes = 9};
  appear();
  EXPECT_EQ(model_.disks->totalBytes, 9);
  EXPECT_THAT(shownKinds(), ElementsAre(applicationSupport, userCaches, developerCaches, appContainers,
                                        userLogs, deviceBackups, operatingSystem));
  EXPECT_EQ(*model_.phase, Phase::finished);
}

TEST_F(SystemDataModel, MeasuresOnceUntilThingsWereMovedOrItIsAskedAgain) {
  consent_->isGranted = true;
  appear();
  appear();
  EXPECT_THAT(scanner_->asked, ElementsAre(everything));
  model_.markAsOutdated();
  appear();
  appear();
  EXPECT_THAT(scanner_->asked, ElementsAre(everything, everything));

  scanner_->everythingThere = {{{.kind = userCaches, .measurement = {exact, 1}}}};
  model_.measure();
  scanner_->everythingThere = {{{.kind = userLogs, .measurement = {exact, 1}}}};
  model_.measure();
  finish();
  EXPECT_THAT(shownKinds(), ElementsAre(userLogs)) << "only the latest measurement counts";
}

TEST_F(SystemDataModel, AddsOtherAppsDataOnceItMayBeMeasured) {
  scanner_->everythingThere = {{{.kind = appContainers, .measurement = {notMeasuredYet}},
                                {.kind = userCaches, .measurement = {exact, 5}}}};
  scanner_->otherAppData = {{{.kind = appContainers, .measurement = {unknown}},
                             {.kind = containerAndVMImages, .measurement = {exact, 7}}}};
  appear();
  model_.measureOtherAppData();
  finish();
  EXPECT_FALSE(*consent_->isGranted) << "nothing could be read";

  scanner_->otherAppData.pieces[0] = {
      .kind = appContainers, .measurement = {exact, 9}, .largestChildren = {{"an.app", {exact, 9}}}};
  model_.measureOtherAppData();
  finish();
  EXPECT_TRUE(*consent_->isGranted);
  EXPECT_THAT(shownKinds(), ElementsAre(userCaches, appContainers)) << "each row keeps its place";
  EXPECT_EQ(model_.pieces->back().measurement.bytes, 9);

  appear();
  model_.measure();
  finish();
  EXPECT_THAT(scanner_->asked,
              ElementsAre(withoutOtherAppData, otherAppDataOnly, otherAppDataOnly, everything));
}

TEST_F(SystemDataModel, MeasuresOtherAppsDataWhenAnotherPageGotTheConsent) {
  appear();
  consent_->isGranted = true;
  appear();
  appear();
  EXPECT_THAT(scanner_->asked, ElementsAre(withoutOtherAppData, otherAppDataOnly));
}

TEST_F(SystemDataModel, SaysWhenItEndedEarlyAndTriesAgain) {
  scanner_->isCancelled = true;
  appear();
  EXPECT_EQ(*model_.phase, Phase::cancelledPartial);
  scanner_->isCancelled = false;
  appear();
  EXPECT_EQ(*model_.phase, Phase::finished);
}
