#include "TidewellUI/Trash/MacTrashResultLines.h"

#include "TidewellUI/Session/MacTrashPurgeOutcome.h"
#include "TidewellUI/Trash/MacTrashTexts.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "TidewellUI/Wording/OutcomeTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"

namespace {

std::string deletedText(const MacTrashPurgeOutcome& outcome, const TidewellCopy& copy) {
  const std::int64_t count = outcome.deletedCount;
  if (outcome.deletedBytes == 0 && outcome.isDeletedBytesLowerBound)
    return copy.text("{}개를 지웠어요", {"Deleted {} item", "Deleted {} items"}, count);
  const std::string size = inlineSizeText(outcome.deletedBytes, outcome.isDeletedBytesLowerBound, copy);
  if (outcome.wasStopped && outcome.requestedCount == 1)
    return copy.text("1개 가운데 {}개, {}를 지웠어요", "Deleted {} of 1 item, {}", count, size);
  if (outcome.wasStopped)
    return copy.text("{1}개 가운데 {0}개, {2}를 지웠어요", "Deleted {} of {} items, {}", count,
                     outcome.requestedCount, size);
  return copy.text("{}개, {}를 지웠어요", {"Deleted {} item, {}", "Deleted {} items, {}"}, count, size);
}

/// Nothing where people would read the same size twice.
std::optional<std::string> freeSpaceText(const MacTrashPurgeOutcome& outcome, const TidewellCopy& copy) {
  if (!outcome.freeBytesBefore) return std::nullopt;
  const std::string before = formattedByteCount(*outcome.freeBytesBefore, copy);
  const std::string after = formattedByteCount(outcome.diskAfter.freeBytes, copy);
  if (before == after) return std::nullopt;
  return copy.text("여유 공간 {} → {}", "Free space {} → {}", before, after);
}

std::string leftAloneText(std::int64_t count, const TidewellCopy& copy) {
  return copy.text(
      "이미 없거나 바뀐 것 {}개는 건드리지 않았어요.",
      {"Left {} item alone: already gone or changed.", "Left {} items alone: already gone or changed."},
      count);
}

std::string failedText(std::int64_t count, const std::vector<TrashPurgeFailure>& failures,
                       const TidewellCopy& copy) {
  if (std::ranges::none_of(failures,
                           [](const auto& each) { return each.isPartlyDeleted && !each.interruption; }))
    return copy.text("{}개는 지우지 못했어요.", {"Couldn't delete {} item.", "Couldn't delete {} items."},
                     count);
  return copy.text("{}개는 지우지 못했어요. 일부만 지워졌을 수 있어요.",
                   {"Couldn't delete {} item. It may be partly deleted.",
                    "Couldn't delete {} items. Some may be partly deleted."},
                   count);
}

std::string movedDuringRemovalText(std::int64_t count, const TidewellCopy& copy) {
  return copy.text("{}개는 지우는 중 옮겨져서 그만뒀어요. 일부만 지워졌을 수 있어요.",
                   {"Stopped deleting {} item because it was moved. It may be partly deleted.",
                    "Stopped deleting {} items because they were moved. Some may be partly deleted."},
                   count);
}

}  // namespace

MacTrashResultLines MacTrashResultLines::of(const MacTrashPurgeOutcome& outcome, TidewellCopy copy) {
  const auto failures = [&](std::optional<TrashRemovalInterruption> interruption) {
    return std::ranges::count(*outcome.failed, interruption, &TrashPurgeFailure::interruption);
  };

  MacTrashResultLines lines;
  if (outcome.wasStopped) lines.stopped = copy.text("멈췄어요.", "Stopped.");
  if (outcome.deletedCount > 0) lines.deleted = deletedText(outcome, copy);
  lines.freeSpace = freeSpaceText(outcome, copy);
  if (!outcome.otherDisks.empty()) {
    lines.spaceLimit = otherDisksText(outcome.otherDisks, copy);
  } else if (outcome.deletedBytes > 0) {
    lines.spaceLimit =
        copy.text("실제로 생긴 공간은 지운 크기보다 작을 수 있어요(스냅숏, 나눠 쓰는 블록).",
                  "Space actually freed can be less than the size deleted (snapshots, shared blocks).");
  }
  if (outcome.leftAloneCount > 0) lines.leftAlone = leftAloneText(outcome.leftAloneCount, copy);
  if (const auto count = failures(std::nullopt)) {
    lines.failed = failedText(count, *outcome.failed, copy);
    lines.failedItems = leftItemLines({.failedCount = count, .firstLeft = outcome.firstFailed}, copy);
  }
  if (const auto count = failures(TrashRemovalInterruption::movedDuringRemoval))
    lines.movedDuringRemoval = movedDuringRemovalText(count, copy);
  if (failures(TrashRemovalInterruption::stopped) > 0)
    lines.stoppedPartial = copy.text("멈출 때 지우던 것은 일부만 지워졌을 수 있어요.",
                                     "The item being deleted when you stopped may be partly deleted.");
  if (outcome.auditWriteFailed)
    lines.auditNotWritten =
        copy.text("이번 지우기는 기록을 남기지 못했어요.", "Couldn't save a record of this deletion.");
  return lines;
}

std::vector<std::string> MacTrashResultLines::lines() const {
  std::vector<std::string> present;
  const auto add = [&](const std::optional<std::string>& line) {
    if (line) present.push_back(*line);
  };
  for (const auto* line : {&stopped, &deleted, &freeSpace, &spaceLimit, &leftAlone, &failed}) add(*line);
  present.insert(present.end(), failedItems.begin(), failedItems.end());
  for (const auto* line : {&movedDuringRemoval, &stoppedPartial, &auditNotWritten}) add(*line);
  return present;
}
