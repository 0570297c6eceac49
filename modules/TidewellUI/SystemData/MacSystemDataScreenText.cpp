#include "TidewellUI/SystemData/MacSystemDataScreenText.h"

#include <algorithm>

#include "TidewellUI/Wording/SizeTexts.h"

namespace {

using Phase = MacSystemDataModel::Phase;

/// What can't exist on every computer has a row only where it was found.
bool isShown(const SystemDataPiece& piece) {
  switch (piece.kind) {
    case SystemDataPieceKind::xcodeBuildData:
    case SystemDataPieceKind::deviceBackups:
    case SystemDataPieceKind::deviceSoftwareUpdates:
    case SystemDataPieceKind::swapAndSleepImage:
      return piece.measurement.kind != SystemDataMeasurement::absent;
    default:
      return true;
  }
}

std::optional<std::string> statusText(const MacSystemDataFacts& facts, const TidewellCopy& copy) {
  if (facts.phase == Phase::finished) return std::nullopt;
  if (facts.phase == Phase::cancelledPartial) return measuringStoppedText(copy);
  if (!facts.progress) return copy.measuringText();
  return measuringProgressText(facts.progress->completedCount, facts.progress->totalCount, copy);
}

std::vector<MacSystemDataRowGroup> groupsOf(const std::vector<MacSystemDataRow>& rows) {
  std::vector<MacSystemDataRowGroup> groups;
  for (const auto reducer : allCases<MacSystemDataReducer>()) {
    MacSystemDataRowGroup group = {reducer};
    std::ranges::copy_if(rows, std::back_inserter(group.rows),
                         [&](const MacSystemDataRow& row) { return row.reducer == reducer; });
    if (!group.rows.empty()) groups.push_back(std::move(group));
  }
  return groups;
}

std::vector<std::string> readingGuide(const DiskCapacitySnapshot& disks, const TidewellCopy& copy) {
  std::vector<std::string> lines;
  if (const auto used = disks.usedBytes())
    lines.push_back(usedSpaceLine(formattedByteCount(*used, copy), copy));
  const std::int64_t purgeable = disks.freeBytes - disks.immediatelyFreeBytes.value_or(disks.freeBytes);
  if (purgeable > 0) lines.push_back(purgeableSpaceLine(formattedByteCount(purgeable, copy), copy));
  return lines;
}

}  // namespace

MacSystemDataScreenText MacSystemDataScreenText::of(const MacSystemDataFacts& facts,
                                                    const TidewellCopy& copy) {
  const auto status = statusText(facts, copy);
  // A page that has just come up is about to measure.
  if (facts.pieces.empty() && (facts.phase == Phase::idle || facts.phase == Phase::measuring))
    return {.summary = MacSystemDataSummary::measuring(*status)};

  std::vector<MacSystemDataRow> rows;
  std::int64_t unreadableCount = 0;
  for (const SystemDataPiece& piece : facts.pieces) {
    unreadableCount += piece.unreadableRootCount;
    if (isShown(piece)) rows.push_back(MacSystemDataRow::of(piece, facts.rows, copy));
  }
  MacSystemDataScreenText text = {.status = status,
                                  .summary = MacSystemDataSummary::of(facts, rows, copy),
                                  .groups = groupsOf(rows),
                                  .readingGuideLines = readingGuide(facts.disks, copy)};
  if (unreadableCount > 0)
    text.unreadableLine = unreadablePlacesLine(unreadableCount, facts.rows.showsFullDiskAccessGuidance, copy);
  return text;
}

std::optional<std::string> MacSystemDataScreenText::phaseAnnouncement(Phase before, Phase now,
                                                                      const TidewellCopy& copy) {
  if (before != Phase::measuring) return std::nullopt;
  if (now == Phase::finished) return copy.text("다 쟀어요.", "Finished measuring.");
  if (now == Phase::cancelledPartial) return measuringStoppedText(copy);
  return std::nullopt;
}

std::string MacSystemDataScreenText::announcement(const std::set<SystemDataPieceKind>& kinds) const {
  std::string sizes;
  for (const MacSystemDataRowGroup& group : groups) {
    for (const MacSystemDataRow& row : group.rows) {
      if (!kinds.contains(row.kind)) continue;
      if (!sizes.empty()) sizes += ", ";
      sizes += row.title;
      if (row.sizeText) sizes += " " + *row.sizeText;
    }
  }
  return sizes;
}
