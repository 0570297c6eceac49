#include "TidewellUI/Wording/MacCheckTexts.h"

#include <cstdlib>
#include <fmt/format.h>
#include <limits>

#include "TidewellUI/Wording/SizeTexts.h"
#include "text/DateTexts.h"
#include "text/Lists.h"

std::string bundleTitle(MacCheckBundle bundle, const TidewellCopy& copy) {
  switch (bundle) {
    case MacCheckBundle::cachesAndLogs:
      return copy.text("캐시와 로그", "Caches and logs");
    case MacCheckBundle::developerCaches:
      return copy.text("개발 도구 캐시·빌드", "Developer caches and builds");
    case MacCheckBundle::otherDeveloperFiles:
      return copy.text("그 밖의 캐시·개발 파일", "Other caches and developer files");
    case MacCheckBundle::appCaches:
      return copy.text("앱이 쓰는 캐시", "App caches");
  }
  return {};
}

std::string bundleNote(MacCheckBundle bundle, const TidewellCopy& copy) {
  switch (bundle) {
    case MacCheckBundle::cachesAndLogs:
      return copy.text(
          "앱이 다시 만드는 캐시와 지난 로그예요. 지우면 앱이 처음 한 번 느리게 열릴 수 있고, 로그는 다시 "
          "생기지 않아요.",
          "Caches apps rebuild and old logs. Apps may open slowly once afterward, and old logs aren't "
          "recreated.");
    case MacCheckBundle::developerCaches:
      return copy.text(
          "다시 받거나 다시 만들 수 있는 것이에요. 다음 빌드나 설치는 인터넷 연결이 필요할 수 있고, 한 번 "
          "느려져요.",
          "These can be downloaded or rebuilt again. The next build or install may need the internet, and "
          "will be slower once.");
    case MacCheckBundle::otherDeveloperFiles:
      return copy.text("다시 받을 수 없는 것이 섞여 있을 수 있어요. 하나씩 보고 고르세요.",
                       "Some of these may not be downloadable again. Look at each before choosing.");
    case MacCheckBundle::appCaches:
      return copy.text(
          "다른 앱이 자기 공간에 둔 캐시예요. 그 앱이 켜져 있으면 바로 다시 만들 수 있어요.",
          "Caches other apps keep in their own space. A running app may rebuild them right away.");
  }
  return {};
}

std::optional<std::string> bundleCaution(MacCheckBundle bundle, const TidewellCopy& copy) {
  switch (bundle) {
    case MacCheckBundle::otherDeveloperFiles:
      return copy.text("다시 받을 수 없는 것이 들어 있을 수 있어요.",
                       "May include items that can't be downloaded again.");
    case MacCheckBundle::appCaches:
      return candidateNoteText(MacCheckCandidateNoteKind::quitFirst, copy);
    case MacCheckBundle::cachesAndLogs:
    case MacCheckBundle::developerCaches:
      return std::nullopt;
  }
  return std::nullopt;
}

std::string movesToTrashText(const TidewellCopy& copy) {
  return copy.text("휴지통으로 옮겨요. 휴지통을 비워야 공간이 생겨요.",
                   "Moves to Trash. Space comes back only after you empty the Trash.");
}

std::string syncedText(const TidewellCopy& copy) {
  return copy.text("다른 기기와 동기화되는 항목은 그 기기에서도 사라질 수 있습니다.",
                   "What is synced with other devices may disappear from them, too.");
}

std::string otherDisksText(const std::set<std::string>& names, const TidewellCopy& copy) {
  return copy.text("다른 디스크({})에 있는 것을 지우면 홈 폴더의 디스크가 아니라 그 디스크에 공간이 생겨요.",
                   "Deleting what lies on another disk ({}) makes room there, not on the disk of your home "
                   "folder.",
                   joinedWithAnd({names.begin(), names.end()}, copy.locale()));
}

std::string joinedCheckLine(const std::optional<std::string>& lead, std::string_view value,
                            const std::vector<std::string>& parts, const TidewellCopy& copy) {
  std::string line = lead ? *lead + ' ' : "";
  line += value;
  for (const std::string& part : parts) line.append(copy.listSeparator()).append(part);
  return line;
}

std::string selectAllText(std::string_view groupName, MacCheckRowSelection selection,
                          const TidewellCopy& copy) {
  return selection == MacCheckRowSelection::all
             ? copy.text("{} 전체 선택 해제", "Deselect all in {}", groupName)
             : copy.text("{} 전체 선택", "Select all in {}", groupName);
}

std::string selectionText(MacCheckRowSelection selection, const TidewellCopy& copy) {
  switch (selection) {
    case MacCheckRowSelection::none:
      return copy.text("선택 안 됨", "Not selected");
    case MacCheckRowSelection::some:
      return copy.text("일부 선택됨", "Partially selected");
    case MacCheckRowSelection::all:
      return copy.text("전체 선택됨", "All selected");
  }
  return {};
}

std::string usageText(std::string_view used, std::string_view total, const TidewellCopy& copy) {
  return copy.text("{1} 중 {0} 사용 중", "{} of {} used", used, total);
}

std::string usageChangeText(std::string_view used, std::string_view total, std::string_view previous,
                            const TidewellCopy& copy) {
  if (used == previous) return usageText(used, total, copy);
  return copy.text("{1} 중 {0} 사용 중 (전에는 {2})", "{} of {} used (was {})", used, total, previous);
}

std::optional<std::string> trendText(std::int64_t deltaBytes, const TidewellCopy& copy) {
  if (deltaBytes == 0) return std::nullopt;
  const std::int64_t most = std::numeric_limits<std::int64_t>::max();
  const std::int64_t magnitude = deltaBytes < -most ? most : std::abs(deltaBytes);
  const std::string size = formattedByteCount(magnitude, copy);
  if (deltaBytes < 0)
    return copy.text("남은 공간이 지난 점검보다 {} 늘었어요", "{} more free than last check", size);
  return copy.text("남은 공간이 지난 점검보다 {} 줄었어요", "{} less free than last check", size);
}

std::string spaceFreesUpText(const TidewellCopy& copy) {
  return copy.text("휴지통을 비워야 공간이 생겨요.", "Space frees up when you empty the Trash.");
}

std::string freeSpaceStillText(std::string_view size, const TidewellCopy& copy) {
  return copy.text("남은 공간은 아직 {}예요. 휴지통을 비워야 공간이 생겨요.",
                   "Free space is still {}. Space comes back only after you empty the Trash.", size);
}

std::string freeSpaceGrewText(std::string_view size, const TidewellCopy& copy) {
  return copy.text("남은 공간이 {} 늘었어요", "Free space grew by {}", size);
}

std::string lastCheckText(Date date, const TidewellCopy& copy) {
  const std::string day = checkDateText(date, copy.locale());
  return copy.text("마지막 점검: {}", "Last check: {}", day);
}

std::string checkDateText(Date date, std::string_view locale) {
  return DateTexts(locale).mediumWithTime(date);
}

std::string candidateNoteText(MacCheckCandidateNoteKind kind, const TidewellCopy& copy) {
  switch (kind) {
    case MacCheckCandidateNoteKind::running:
      return copy.text("실행 중", "Running");
    case MacCheckCandidateNoteKind::changedToday:
      return copy.text("오늘 바뀜", "Changed today");
    case MacCheckCandidateNoteKind::partlyUnread:
      return copy.text("일부 읽지 못함", "Partly unread");
    case MacCheckCandidateNoteKind::lastChangeUnknown:
      return copy.text("바뀐 시각 모름", "Last change unknown");
    case MacCheckCandidateNoteKind::quitFirst:
      return copy.text("그 앱이 켜져 있으면 끈 뒤에 옮기세요.", "Quit the app first if it's running.");
  }
  return {};
}

std::string moveToTrashTitle(std::string_view size, bool isLowerBound, const TidewellCopy& copy) {
  if (isLowerBound) return copy.text("최소 {} 휴지통으로 옮기기", "Move at least {} to Trash", size);
  return copy.text("{} 휴지통으로 옮기기", "Move {} to Trash", size);
}

std::string canMoveText(std::string_view size, bool isLowerBound, const TidewellCopy& copy) {
  if (isLowerBound)
    return copy.text("최소 {}를 휴지통으로 옮길 수 있어요", "You can move at least {} to the Trash", size);
  return copy.text("{}를 휴지통으로 옮길 수 있어요", "You can move {} to the Trash", size);
}

std::string ofSizeText(std::string_view size, bool isLowerBound, const TidewellCopy& copy) {
  if (isLowerBound) return copy.text("최소 {} 중", "of at least {}", size);
  return copy.text("{} 중", "of {}", size);
}

std::string agentLineText(const std::optional<std::string>& size, bool isLowerBound,
                          const TidewellCopy& copy) {
  if (!size) return copy.text("에이전트가 쌓은 것 보기", "See what agents left");
  if (isLowerBound) return copy.text("에이전트가 쌓은 것 최소 {}", "Left by agents: at least {}", *size);
  return copy.text("에이전트가 쌓은 것 {}", "Left by agents: {}", *size);
}

std::optional<std::string> stageLine(MacCleanStage stage, const TidewellCopy& copy) {
  switch (stage) {
    case MacCleanStage::beforeCheck:
      return copy.text("살펴보기만 할게요. 아무것도 안 지워요", "Just looking. I won't delete anything.");
    case MacCleanStage::checking:
      return copy.text("킁킁… 살펴보는 중이에요", "Sniff, sniff… taking a look.");
    case MacCleanStage::result:
      return copy.text("찾았어요. 뭘 옮길지 골라 주세요", "Found some. Pick what to move.");
    case MacCleanStage::afterMove:
      return copy.text("휴지통에 넣어 뒀어요. 아직 지운 건 아니에요",
                       "It's in the Trash. Nothing is deleted yet.");
    case MacCleanStage::afterDelete:
      return copy.text("치웠어요. 이제 좀 잘게요", "Cleaned up. Time for a nap.");
    case MacCleanStage::moreInTrash:
      return copy.text("지웠어요. 휴지통에 아직 더 있어요", "Deleted. There's more in the Trash.");
    case MacCleanStage::afterEmptied:
    case MacCleanStage::quiet:
      return std::nullopt;
  }
  return std::nullopt;
}

std::string movedItemsText(std::int64_t count, const TidewellCopy& copy) {
  return copy.text("{}개를 휴지통으로 옮겼어요",
                   {"Moved {} item to the Trash", "Moved {} items to the Trash"}, count);
}

std::string recentlyChangedHiddenText(std::int64_t count, const TidewellCopy& copy) {
  return copy.text(
      "최근 하루 안에 바뀐 {}개는 목록에 없어요.",
      {"{} item changed in the last day isn't listed.", "{} items changed in the last day aren't listed."},
      count);
}
