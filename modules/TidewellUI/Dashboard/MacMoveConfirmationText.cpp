#include "TidewellUI/Dashboard/MacMoveConfirmationText.h"

#include <algorithm>
#include <fmt/ranges.h>

#include "CleanerCore/Model/CleanupSelectionPreview.h"
#include "TidewellUI/Check/MacCheckBundleConfirmationLine.h"
#include "TidewellUI/Wording/CandidateTitle.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "TidewellUI/Wording/ReviewTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"

namespace {

using Line = MacCheckBundleConfirmationLine;
using Lines = std::vector<std::string>;

std::string joined(const Lines& lines, std::string_view separator) {
  return fmt::format("{}", fmt::join(lines, separator));
}

std::string groupText(const Line& line, const TidewellCopy& copy) {
  return copy.middleDotJoined(bundleTitle(line.bundle, copy),
                              boundedSize(line.bytes, boundOfSize(line.isLowerBound), copy));
}

/// What to mind about these groups.
Lines cautions(const std::vector<Line>& groups, const TidewellCopy& copy) {
  Lines notes;
  if (std::ranges::any_of(groups, &Line::includesChangedToday))
    notes.push_back(
        copy.text("오늘 바뀐 것이 들어 있어요. 쓰고 있는 것이면 다 쓴 뒤에 옮기세요.",
                  "Includes items changed today. If they're in use, move them when you're done."));
  if (std::ranges::any_of(groups, &Line::includesUnreadOrUnknownAge))
    notes.push_back(copy.text("다 읽지 못했거나 언제 바뀌었는지 모르는 것이 들어 있어요.",
                              "Includes items that weren't fully read or whose last change is unknown."));
  for (const Line& group : groups)
    if (auto caution = bundleCaution(group.bundle, copy)) notes.push_back(*std::move(caution));
  return notes;
}

Lines groupParts(const std::vector<Line>& groups, const TidewellCopy& copy) {
  Lines texts;
  for (const Line& group : groups) texts.push_back(groupText(group, copy));
  Lines parts = {joined(texts, "\n"), movesToTrashText(copy)};
  if (const Lines notes = cautions(groups, copy); !notes.empty()) parts.push_back(joined(notes, "\n"));
  return parts;
}

}  // namespace

std::string moveConfirmationText(const MacCheckCandidates& moved, const ScanReport& report,
                                 const TidewellCopy& copy) {
  const std::vector<Line> groups = Line::lines(moved, report);
  Lines parts;
  if (groups.empty()) {
    const auto preview = CleanupSelectionPreview::of(moved);
    const std::string size = formattedByteCount(preview.bytes, copy);
    parts = {preview.count == 1 ? copy.moveConfirmation(candidateTitle(*moved.front(), copy), size)
                                : copy.moveSelectionConfirmation(preview.count, size),
             copy.text("{}.", "{}.", confidenceSummaryText(preview.safetyBreakdown, copy))};
  } else {
    parts = groupParts(groups, copy);
  }
  const auto isBackup = [](const CleanupCandidate* candidate) {
    return candidate->category == CleanupCategory::deviceBackups;
  };
  if (std::ranges::any_of(moved, isBackup))
    parts.push_back(
        copy.text("휴지통을 비우면 이 백업으로 기기를 복원할 수 없어요.",
                  "After the Trash is emptied, you can't restore a device from a backup moved there."));
  if (std::ranges::any_of(moved, &CleanupCandidate::isSynced)) parts.push_back(syncedText(copy));
  return joined(parts, "\n\n");
}
