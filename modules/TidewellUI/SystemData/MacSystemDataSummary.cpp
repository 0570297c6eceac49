#include "TidewellUI/SystemData/MacSystemDataSummary.h"

#include <algorithm>
#include <map>

#include "TidewellUI/Wording/SizeTexts.h"

namespace {

using Measurement = SystemDataMeasurement;

/// Several pieces taken together.
class Total {
 public:
  void add(const SystemDataPiece& piece) {
    // Nobody can measure that one, so it would leave every total open.
    if (piece.kind == SystemDataPieceKind::operatingSystem) return;
    const Measurement& measured = piece.measurement;
    const bool isHeldBack = piece.deferredOtherAppDataRootCount > 0;
    isEmpty_ = false;
    bytes_ += std::max<std::int64_t>(measured.bytes, 0);
    isAbsent_ &= measured.kind == Measurement::absent;
    isComplete_ &=
        !isHeldBack && (measured.kind == Measurement::exact || measured.kind == Measurement::absent);
    isWaiting_ |= isHeldBack || measured.kind == Measurement::notMeasuredYet;
  }

  bool isEmpty() const { return isEmpty_; }
  std::int64_t bytes() const { return bytes_; }

  Measurement measurement(bool wasCancelled) const {
    const bool isExact = isComplete_ && !wasCancelled;
    if (bytes_ > 0) return {isExact ? Measurement::exact : Measurement::atLeast, bytes_};
    if (isExact && !isEmpty_) return {isAbsent_ ? Measurement::absent : Measurement::exact};
    return {isWaiting_ ? Measurement::notMeasuredYet : Measurement::unknown};
  }

 private:
  std::int64_t bytes_ = 0;
  bool isEmpty_ = true, isAbsent_ = true, isComplete_ = true, isWaiting_ = false;
};

/// What this app can clear is never all of it, so its total is the most that it can be.
std::optional<std::string> legendText(MacSystemDataReducer reducer, const Measurement& total,
                                      const TidewellCopy& copy) {
  if (reducer == MacSystemDataReducer::thisApp && total.bytes > 0) {
    if (total.kind == Measurement::atLeast) return std::nullopt;
    return boundedSize(total.bytes, MacCheckBound::upperBound, copy);
  }
  return measurementText(total, copy);
}

MacCleanRingCentre centre(const Measurement& measured, std::optional<std::int64_t> used,
                          const TidewellCopy& copy) {
  const std::string number = formattedByteCount(measured.bytes, copy);
  MacCleanRingCentre centre = {
      .top = copy.text("잰 것", "Measured"),
      .value = measured.kind == Measurement::absent ? number : measurementText(measured, copy)};
  if (measured.bytes > 0) centre.emphasis = number;
  if (used) centre.bottom = usedSpacePhrase(formattedByteCount(*used, copy), copy);
  centre.accessibilityLabel = *centre.top + ", " + centre.value;
  if (centre.bottom) centre.accessibilityLabel += ", " + *centre.bottom;
  return centre;
}

}  // namespace

MacSystemDataSummary MacSystemDataSummary::measuring(const std::string& status) {
  return {.centre = {.value = status, .accessibilityLabel = status},
          .ring = MacCleanRingPlaceholder::scanning};
}

MacSystemDataSummary MacSystemDataSummary::of(const MacSystemDataFacts& facts,
                                              const std::vector<MacSystemDataRow>& rows,
                                              const TidewellCopy& copy) {
  const bool wasCancelled = facts.phase == MacSystemDataModel::Phase::cancelledPartial;
  Total whole;
  std::map<MacSystemDataReducer, Total> parts;
  for (const SystemDataPiece& piece : facts.pieces) {
    const auto row = std::ranges::find(rows, piece.kind, &MacSystemDataRow::kind);
    if (row == rows.end()) continue;
    whole.add(piece);
    parts[row->reducer].add(piece);
  }

  const auto used = facts.disks.usedBytes();
  const auto all = static_cast<double>(std::max(used.value_or(0), whole.bytes()));
  std::vector<MacSystemDataReducerSlice> slices;
  MacSystemDataSummary summary = {.centre = ::centre(whole.measurement(wasCancelled), used, copy)};
  for (const auto& [reducer, part] : parts) {
    if (part.bytes() > 0) slices.push_back({reducer, static_cast<double>(part.bytes()) / all});
    summary.legend.push_back({reducer, reducerTitle(reducer, copy)});
    if (!part.isEmpty())
      summary.legend.back().totalText = legendText(reducer, part.measurement(wasCancelled), copy);
  }
  summary.ring = std::move(slices);
  return summary;
}
