#include "TidewellUI/AutoClean/AutoCleanTexts.h"

#include <algorithm>

#include "TidewellUI/Wording/SizeTexts.h"
#include "TidewellUI/Wording/TimeTexts.h"
#include "text/DateTexts.h"

namespace {

template <class Value>
Value valueOf(const std::map<AutoCleanTargetKind, Value>& values, AutoCleanTargetKind kind) {
  const auto found = values.find(kind);
  return found == values.end() ? Value() : found->second;
}

std::string countAndSizeText(std::int64_t count, std::int64_t bytes, const TidewellCopy& copy) {
  return copy.text("{}개, {}", {"{} item, {}", "{} items, {}"}, count, formattedByteCount(bytes, copy));
}

/// Nothing unless there are some.
std::optional<std::string> readLatelyText(std::int64_t count, const TidewellCopy& copy) {
  if (count < 1) return std::nullopt;
  return copy.text(
      "최근에 무언가가 읽은 폴더 {}개는 그대로 두었어요. 백업이나 바이러스 검사도 폴더를 읽어요.",
      {"{} folder was left alone, because something has read it lately. A backup or a virus scan does that, "
       "too.",
       "{} folders were left alone, because something has read them lately. A backup or a virus scan does "
       "that, too."},
      count);
}

}  // namespace

std::string limitText(MacAutoCleanLimit limit, const TidewellCopy& copy) {
  using enum MacAutoCleanLimit;
  switch (limit) {
    case runsOnlyWhileAppIsOpen:
      return copy.text("Pebblo가 열려 있을 때만 확인하고 치워요.",
                       "It checks and cleans only while Pebblo is open.");
    case staleMeansNotRebuilt:
      return copy.text(
          "읽은 날짜를 남기지 않는 디스크에서는 ‘쓰지 않은’이 바뀌지 않았다는 뜻이에요. 이제 필요 없다는 "
          "뜻은 아니에요.",
          "Some disks keep no date of reading: there, “unused” means unchanged. It doesn't mean you no "
          "longer need it.");
    case choosesByNameAndGitIgnore:
      return copy.text("CMakeFiles처럼 빌드 도구가 쓰는 폴더에 직접 넣은 파일은 그 폴더와 함께 비워져요.",
                       "What you put into a build tool's own folder, such as CMakeFiles, goes with it.");
    case trashNeedsEmptyingForSpace:
      return copy.text("옮긴 것은 휴지통에 있는 동안 공간을 차지해요.",
                       "Items moved to Trash still take up space until the Trash is emptied.");
    case deletedSizeMayExceedSpaceGained:
      return copy.sharedStorageNote();
    case restoreFromTrashWithinRetention:
      return copy.text(
          "적어도 7일 동안은 휴지통에서 직접 꺼낼 수 있어요. 그다음에는 앱이 비워요(앱이 옮긴 것만).",
          "For at least 7 days you can take items back out of the Trash yourself. After that the app empties "
          "them (only the items it moved).");
    case emptyingNeedsTrashAccess:
      return copy.text("휴지통을 못 열면 비우지 못해요. 휴지통 폴더를 읽을 권한이 있어야 해요.",
                       "If the app can't open the Trash, it can't empty those items. You need permission to "
                       "read the Trash folder.");
    case immediateDeleteCannotBeUndone:
      return copy.text("바로 지운 것은 휴지통을 거치지 않아 되돌릴 수 없어요.",
                       "Items deleted right away skip the Trash and can't be put back.");
  }
  return "";
}

std::string autoCleanKindTitle(AutoCleanTargetKind kind, const TidewellCopy& copy) {
  return kind == AutoCleanTargetKind::workspaceBuildOutput
             ? copy.text("코딩 에이전트가 일한 폴더 안의 빌드 폴더",
                         "Build folders where coding agents worked")
             : copy.text("Xcode의 DerivedData", "Xcode DerivedData");
}

std::string checkTimeText(const AutoCleanConfig& config, const TidewellCopy& copy) {
  return DateTexts(copy.locale())
      .fields(
          calendar::Day() + std::chrono::hours(config.checkHour) + std::chrono::minutes(config.checkMinute),
          "jm");
}

std::string autoCleanStaleRuleText(std::int64_t days, const TidewellCopy& copy) {
  return copy.text("{}일 넘게 쓰지 않은 것만", "Only items unused for {} days or more", days);
}

// The current status

std::vector<MacAutoCleanPanelItem> statusItems(const std::optional<AutoCleanRunSummary>& summary,
                                               std::optional<Date> nextCheck, const TidewellCopy& copy) {
  std::vector<MacAutoCleanPanelItem> items;
  const auto add = [&](std::string title, std::string value) {
    items.emplace_back(MacAutoCleanValueLine{std::move(title), std::move(value)});
  };
  const auto addDone = [&](std::string title, std::int64_t count, std::int64_t bytes) {
    if (count > 0) add(std::move(title), countAndSizeText(count, bytes, copy));
  };
  const auto addLimit = [&](std::string text) { items.emplace_back(MacAutoCleanLimitLine{std::move(text)}); };

  if (summary) {
    add(copy.text("확인한 때", "Checked at"), formattedNoticeDate(summary->finishedAt, copy));
    addDone(copy.text("휴지통으로 옮긴 것", "Moved to Trash"), summary->trashedCount, summary->trashedBytes);
    addDone(copy.text("지운 것", "Deleted"), summary->deletedCount, summary->deletedBytes);
    addDone(copy.text("휴지통에서 비운 것", "Emptied from Trash"), summary->purgedCount,
            summary->purgedBytes);
    if (summary->skippedCount > 0 || summary->failedCount > 0) {
      add(copy.text("건너뛴 것", "Skipped"), copy.itemCountText(summary->skippedCount));
      add(copy.text("실패한 것", "Failed"), copy.itemCountText(summary->failedCount));
    }
  } else {
    items.emplace_back(copy.text("아직 확인한 적이 없어요", "Hasn't checked yet"));
  }
  if (nextCheck) add(copy.text("다음 확인", "Next check"), formattedNoticeDate(*nextCheck, copy));

  if (const auto readLately = readLatelyText(summary ? summary->readLatelyCount : 0, copy))
    addLimit(*readLately);
  if (summary && summary->postponedCount > 0)
    addLimit(
        copy.text("폴더 {}개는 나중에 치워요. 앱이 먼저 옮긴 것을 휴지통에서 비운 다음이에요.",
                  {"{} folder will follow once the app has emptied from the Trash what it moved before.",
                   "{} folders will follow once the app has emptied from the Trash what it moved before."},
                  summary->postponedCount));
  if (summary && summary->couldNotOpenTrash)
    addLimit(
        copy.text("휴지통을 열 수 없어서 7일이 지난 것을 비우지 못했어요. 그 폴더를 읽을 수 있게 권한을 "
                  "바꾸면 다음 확인 때 비워요.",
                  "The Trash couldn't be opened, so items past their 7 days weren't emptied. Give yourself "
                  "permission to read its folder, and they will be emptied at the next check."));
  if (summary && summary->couldNotPurgeTrash)
    addLimit(copy.text("비우지 못한 것이 휴지통에 남아 있어요. 공간은 휴지통을 비워야 생겨요.",
                       "Some items couldn't be emptied and are still in the Trash. Space appears only after "
                       "the Trash is emptied."));
  addLimit(limitText(MacAutoCleanLimit::deletedSizeMayExceedSpaceGained, copy));
  return items;
}

std::vector<MacAutoCleanPanelItem> trashTallyItems(const MacAutoCleanTrashTally& tally,
                                                   const TidewellCopy& copy) {
  std::vector<MacAutoCleanPanelItem> items;
  if (tally.willEmptyCount > 0)
    items.emplace_back(MacAutoCleanValueLine{
        copy.text("앱이 비울 것", "This app will empty"),
        countAndSizeText(tally.willEmptyCount, tally.willEmptyBytes, copy),
        copy.text("옮긴 지 7일이 지나야 비워요.", "7 days after they were moved, at the earliest.")});
  if (tally.leftCount > 0)
    items.emplace_back(MacAutoCleanValueLine{
        copy.text("직접 비울 것", "Left for you to empty"),
        countAndSizeText(tally.leftCount, tally.leftBytes, copy),
        copy.text("앱은 이것을 비우지 않아요. 직접 넣은 파일이 있을 수 있거나, 옮긴 뒤에 자동 비우기를 "
                  "끄거나 그 폴더를 건드리지 않게 했기 때문이에요.",
                  "The app won't empty these: they may hold files of yours, or you have since turned "
                  "automatic cleanup off, for all or for their folder.")});
  if (items.empty())
    items.emplace_back(copy.text("자동 비우기가 옮긴 것 중 휴지통에 남은 것이 없어요.",
                                 "Nothing that automatic cleanup moved is in the Trash."));
  return items;
}

std::optional<std::string> nothingSelectedText(const AutoCleanConfig& config, std::int64_t willEmptyCount,
                                               const TidewellCopy& copy) {
  // A kind that there can't be here is on at first, and nobody can turn it off.
  const auto isEnabled = [&](AutoCleanTargetKind kind) { return config.enabledKinds.contains(kind); };
  if (std::ranges::any_of(MacAutoCleanSettingsModel::offeredKinds(), isEnabled)) return std::nullopt;
  if (config.isEnabled && willEmptyCount > 0)
    return copy.text(
        "치울 것을 고르지 않아서 새로 치우지 않아요. 휴지통의 ‘앱이 비울 것’은 예정대로 비워요.",
        "Nothing is selected to clean, so nothing new will be cleaned. Items under “This app will empty” in "
        "the Trash are still emptied on schedule.");
  return copy.text("치울 것을 고르지 않아서 아무것도 치우지 않아요.",
                   "Nothing is selected to clean, so nothing will be cleaned.");
}

// What the user agrees to

std::string ruleSummary(const AutoCleanConfig& config, const TidewellCopy& copy) {
  if (const auto nothing = nothingSelectedText(config, 0, copy)) return *nothing;
  const std::string time = checkTimeText(config, copy);
  if (config.disposal == AutoCleanDisposal::deleteImmediately)
    return copy.text(
        "매일 {}에 {}일 동안 쓰지 않은 빌드 결과물을 휴지통을 거치지 않고 바로 지워요. 다른 파일이 발견된 "
        "폴더는 건드리지 않아요.",
        "Once a day at {}, build output unused for {} days is deleted right away, without going to the "
        "Trash. Folders in which other files were found are left alone.",
        time, config.staleAfterDays);
  return copy.text(
      "매일 {}에 {}일 동안 쓰지 않은 빌드 결과물을 휴지통으로 옮기고, 빨라야 7일 뒤에 거기서 비워요. 다른 "
      "파일이 발견된 폴더는 건드리지 않아요.",
      "Once a day at {}, build output unused for {} days is moved to Trash, and emptied from there 7 days "
      "later at the earliest. Folders in which other files were found are left alone.",
      time, config.staleAfterDays);
}

std::vector<std::string> previewLines(const MacAutoCleanEnableContent& content, const TidewellCopy& copy) {
  std::vector<std::string> lines;
  for (const AutoCleanTargetKind kind : MacAutoCleanSettingsModel::offeredKinds()) {
    if (!content.config.enabledKinds.contains(kind)) continue;
    const std::string title = autoCleanKindTitle(kind, copy);
    const std::int64_t count = valueOf(content.preview.countByKind, kind);
    const std::string size = formattedByteCount(valueOf(content.preview.bytesByKind, kind), copy);
    lines.push_back(count > 0 ? copy.text("{}: {}, 많아야 {}", "{}: {}, {} at most", title,
                                          copy.itemCountText(count), size)
                              : copy.text("{}: 지금은 없음", "{}: nothing now", title));
  }
  if (lines.empty())
    lines.push_back(copy.text("지금은 비울 것이 없어요.", "Nothing would be cleaned right now."));
  return lines;
}

std::vector<std::string> detailLines(const AutoCleanPreview& preview, const TidewellCopy& copy) {
  std::vector<std::string> lines;
  if (const std::int64_t leftAlone = countExceptInUse(preview.skipped); leftAlone > 0)
    lines.push_back(
        copy.text("건드리지 않을 것: {}개. 다 보지 못했거나 조건에 맞지 않았어요.",
                  {"Left alone: {} item that couldn't be fully checked or didn't match the rules",
                   "Left alone: {} items that couldn't be fully checked or didn't match the rules"},
                  leftAlone));
  if (const auto readLately =
          readLatelyText(countOf(preview.skipped, {AutoCleanSkipReason::readLately}), copy))
    lines.push_back(*readLately);
  lines.push_back(copy.text("지금 아는 작업 폴더: {}개", "Working folders known now: {}",
                            preview.knownWorkingFolderCount));
  return lines;
}
