#pragma once

#include "CleanerCore/SystemData/SystemDataBreakdownScanner.h"
#include "TidewellUI/Session/MacOtherAppDataConsent.h"
#include "foundation/LatestWork.h"
#include "foundation/Observable.h"

/// How large the pieces of System Data are, as last measured.
///
/// Where the user has to be asked before other apps' data is measured, that is left out at first, and
/// measured by itself once it may be.
class MacSystemDataModel : public Observable {
 public:
  enum class Phase {
    idle,
    measuring,  ///< With the pieces of the measurement before, if there was one.
    finished,
    cancelledPartial,  ///< It ended early, with what was measured until then.
  };

  MacSystemDataModel(std::shared_ptr<const SystemDataBreakdownScanning> scanner,
                     std::shared_ptr<MacOtherAppDataConsent> otherAppDataConsent)
      : scanner_(std::move(scanner)), otherAppDataConsent_(std::move(otherAppDataConsent)) {}

  Published<Phase> phase{this, Phase::idle};
  /// The largest first, then those whose size isn't known.
  Published<std::vector<SystemDataPiece>> pieces{this};
  Published<VolumeSpace> disks{this};  ///< Those that the pieces lie on, together.
  Published<std::optional<SystemDataMeasurementProgress>> progress{this};
  Published<bool> isMeasuringOtherAppData{this, false};

  /// For each time that the page comes up: measures what hasn't been measured yet.
  void startIfNeeded();
  /// For each time that things were moved, put back or deleted: the sizes no longer hold.
  void markAsOutdated() { isOutdated_ = true; }
  /// Measures everything anew, in place of whatever is being measured.
  void measure();
  /// Adds the data of other apps to what is shown. The system may ask the user about it.
  void measureOtherAppData();

 private:
  struct Result {
    SystemDataBreakdown breakdown;
    bool wasCancelled = false;
  };
  void finish(Result result);
  void addOtherAppData(const SystemDataBreakdown& measured);

  const std::shared_ptr<const SystemDataBreakdownScanning> scanner_;
  const std::shared_ptr<MacOtherAppDataConsent> otherAppDataConsent_;
  bool hasMeasuredOtherAppData_ = false, isOutdated_ = false;
  LatestWork measuring_;
};
