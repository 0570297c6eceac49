#include "TidewellUI/SystemData/MacSystemDataModel.h"

#include <algorithm>

namespace {

using Measurement = SystemDataMeasurement;

/// By what is known of them, then by size.
std::pair<int, std::int64_t> displayOrder(const SystemDataPiece& piece) {
  if (piece.kind == SystemDataPieceKind::operatingSystem) return {4, 0};
  const Measurement& measured = piece.measurement;
  if (measured.kind == Measurement::exact || (measured.kind == Measurement::atLeast && measured.bytes > 0))
    return {0, -measured.bytes};
  if (measured.kind == Measurement::notMeasuredYet || piece.deferredOtherAppDataRootCount > 0) return {1, 0};
  return {measured.kind == Measurement::absent ? 3 : 2, 0};
}

}  // namespace

void MacSystemDataModel::startIfNeeded() {
  if (*phase == Phase::measuring) return;
  if (*phase != Phase::finished || isOutdated_) return measure();
  if (*otherAppDataConsent_->isGranted && !hasMeasuredOtherAppData_) measureOtherAppData();
}

void MacSystemDataModel::measure() {
  using enum SystemDataMeasurementScope;
  phase = Phase::measuring;
  progress = std::nullopt;
  isMeasuringOtherAppData = isOutdated_ = false;
  hasMeasuredOtherAppData_ = *otherAppDataConsent_->isGranted;
  measuring_.start<SystemDataMeasurementProgress>(
      [scanner = scanner_,
       scope = hasMeasuredOtherAppData_ ? everything : withoutOtherAppData](const auto& report) {
        SystemDataBreakdown breakdown = scanner->breakdown(scope, report);
        return Result{std::move(breakdown), Task::isCancelled()};
      },
      [this](SystemDataMeasurementProgress now) { progress = std::move(now); },
      [this](Result result) { finish(std::move(result)); });
}

void MacSystemDataModel::finish(Result result) {
  std::ranges::stable_sort(result.breakdown.pieces, {}, displayOrder);
  pieces = std::move(result.breakdown.pieces);
  disks = result.breakdown.disks;
  phase = result.wasCancelled ? Phase::cancelledPartial : Phase::finished;
  progress = std::nullopt;
}

void MacSystemDataModel::measureOtherAppData() {
  if (*phase == Phase::idle || *phase == Phase::measuring || *isMeasuringOtherAppData) return;
  isMeasuringOtherAppData = true;
  measuring_.start(
      [scanner = scanner_] {
        SystemDataBreakdown breakdown =
            scanner->breakdown(SystemDataMeasurementScope::otherAppDataOnly, [](const auto&) {});
        return Result{std::move(breakdown), Task::isCancelled()};
      },
      [this](const Result& result) {
        isMeasuringOtherAppData = false;
        if (!result.wasCancelled) addOtherAppData(result.breakdown);
      });
}

void MacSystemDataModel::addOtherAppData(const SystemDataBreakdown& measured) {
  std::vector<SystemDataPiece> shown = *pieces;
  for (SystemDataPiece& piece : shown) {
    const auto found = std::ranges::find(measured.pieces, piece.kind, &SystemDataPiece::kind);
    if (found != measured.pieces.end()) piece = *found;
  }
  pieces = std::move(shown);
  disks = measured.disks;

  const auto apps =
      std::ranges::find(measured.pieces, SystemDataPieceKind::appContainers, &SystemDataPiece::kind);
  const bool isThere = apps != measured.pieces.end();
  // What couldn't be read is tried again when the page comes up the next time.
  if (!isThere || apps->measurement.kind != Measurement::unknown) hasMeasuredOtherAppData_ = true;
  if (isThere && !apps->largestChildren.empty()) otherAppDataConsent_->isGranted = true;
}
