/*
 * Turns a snapshot into the words of the popover and the reminders, in the language of `copy`.
 * Figures are checked before they are formatted: what is missing becomes an absent value or a text
 * that says so, and what is out of range is held to its limit. Nothing is stored between calls, so
 * the same snapshot and copy give the same words.
 */
#include "TidewellUI/MenuBar/TidewellMenuBarStrings.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "TidewellUI/Wording/MacCheckTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "text/Lists.h"

namespace {

// A bare cast would turn a count above the greatest signed value negative.
std::int64_t heldAtMost(std::uint64_t bytes) {
  return static_cast<std::int64_t>(std::min<std::uint64_t>(bytes, std::numeric_limits<std::int64_t>::max()));
}

}  // namespace

TidewellMenuBarFreeSpaceCard TidewellMenuBarStrings::freeSpaceCard(
    const TidewellMenuBarStatusSnapshot& snapshot) const {
  const std::string label = copy.text("남은 공간", "Free space");
  // Here the value and the fraction stay absent, so the card can tell an unknown disk from a full
  // one.
  if (snapshot.diskTotalBytes < 1) {
    const std::string detail = copy.couldNotReadText();
    return {.label = label,
            .detail = detail,
            .accessibilityLabel = label + std::string(copy.listSeparator()) + detail};
  }
  // Free and used needn't add up to the total: of 100 with 30 free and 10 reserved, 60 are used.
  const std::string free = formattedByteCount(snapshot.diskFreeBytes, copy);
  const std::string usage = usageText(formattedByteCount(snapshot.diskUsedBytes(), copy),
                                      formattedByteCount(snapshot.diskTotalBytes, copy), copy);
  return {.label = label,
          .value = free,
          .detail = usage,
          .usedFraction = snapshot.diskUsedFraction(),
          .accessibilityLabel = joinedCheckLine(label, free, {usage}, copy)};
}

std::optional<std::string> TidewellMenuBarStrings::cpuText(
    const TidewellMenuBarStatusSnapshot& snapshot) const {
  const double load = snapshot.systemSnapshot.normalizedCPULoad;
  // Only a load that is no finite number drops the line. A load of 1.7 reads "CPU 100%", since
  // `percentText` stops at 1.
  if (!std::isfinite(load)) return std::nullopt;
  return "CPU " + percentText(load);  // So in every language.
}

std::optional<std::string> TidewellMenuBarStrings::memoryText(
    const TidewellMenuBarStatusSnapshot& snapshot) const {
  const std::uint64_t total = snapshot.systemSnapshot.physicalMemoryBytes;
  if (total == 0) return std::nullopt;
  // Held to the total, so that the line can't claim more memory in use than there is.
  const std::uint64_t used = std::min(snapshot.systemSnapshot.usedMemoryBytes, total);
  return copy.text("메모리", "Memory") + " " + formattedByteCount(heldAtMost(used), copy) + " / "
         + formattedByteCount(heldAtMost(total), copy);
}

std::string TidewellMenuBarStrings::openTitle() const {
  return copy.text("Pebblo 열기", "Open Pebblo");
}

std::string TidewellMenuBarStrings::quitTitle() const {
  return copy.text("Pebblo 종료", "Quit Pebblo");
}

std::string TidewellMenuBarStrings::reminderTitle() const {
  return copy.text("저장공간이 부족해요", "Disk space is low");
}

std::string TidewellMenuBarStrings::reminderBody(const std::vector<TidewellMenuBarReminder>& reminders,
                                                 const TidewellMenuBarStatusSnapshot& snapshot) const {
  // One line for each reminder, joined into a single sentence. The list must not be empty, which
  // `remindIfDue` sees to; a new kind needs a case here, or it goes unsaid.
  std::vector<std::string> lines;
  for (const TidewellMenuBarReminder& reminder : reminders) {
    switch (reminder.kind) {
      case TidewellMenuBarReminder::Kind::lowDiskSpace:
        lines.push_back(lowDiskSpaceLine(snapshot));
    }
  }
  return copy.text("{}. 옮긴 것은 없어요.", "{}. Nothing was moved.", joinedWithAnd(lines, copy.locale()));
}

// The percentage is rounded, so a free fraction of 0.004 reads "0%" while the size beside it still
// shows what is left.
std::string TidewellMenuBarStrings::lowDiskSpaceLine(const TidewellMenuBarStatusSnapshot& snapshot) const {
  return copy.text("{}({}) 남았어요", "{} ({}) left", formattedByteCount(snapshot.diskFreeBytes, copy),
                   percentText(snapshot.diskFreeFraction()));
}

std::string TidewellMenuBarStrings::keepsRunningTitle() const {
  return copy.text("Pebblo는 계속 실행돼요", "Pebblo Keeps Running");
}
std::string TidewellMenuBarStrings::keepsRunningBody(WorkWithoutWindow work) const {
  // The tests ask what is missing, so work of neither sort would get the text about the cleanup.
  // `isAny` tells that case apart beforehand.
  if (!work.hasReminders)
    return copy.text("다시 열면 창이 나타나요. 자동 비우기를 하려고 계속 실행돼요.",
                     "Open it again to see its window. It runs the automatic cleanup.");
  if (!work.hasAutomaticCleanup)
    return copy.text("다시 열면 창이 나타나요. 저장공간이 부족할 때 알려 드리려고 계속 실행돼요.",
                     "Open it again to see its window. It reminds you when disk space is low.");
  return copy.text(
      "다시 열면 창이 나타나요. 저장공간이 부족할 때 알려 드리고 자동 비우기를 하려고 계속 실행돼요.",
      "Open it again to see its window. It reminds you when disk space is low, and runs the "
      "automatic cleanup.");
}

std::string TidewellMenuBarStrings::percentText(double fraction) {
  // Comes before the clamp, which would let NaN through and turn infinity into 100%.
  if (!std::isfinite(fraction)) return "—";
  // `std::round` takes halves upward here: 0.125 becomes 12.5 and then "13%", where the format
  // alone would round to the even 12.
  return fmt::format("{:.0f}%", std::round(std::clamp(fraction, 0.0, 1.0) * 100));
}
