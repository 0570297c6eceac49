#include "TidewellUI/Wording/MacCheckTexts.h"

#include <cstdlib>
#include <fmt/format.h>
#include <limits>

#include "CleanerCore/Model/ByteSizeFormatter.h"
#include "TidewellUI/Language/Translation.h"
#include "text/DateTexts.h"

namespace {

std::string_view listSeparator(AppLanguage language) {
  switch (language) {
    case AppLanguage::japanese:
      return "、";
    case AppLanguage::simplifiedChinese:
    case AppLanguage::traditionalChinese:
      return "，";
    default:
      return ", ";
  }
}

}  // namespace

std::string title(MacCheckBundle bundle, AppLanguage language) {
  switch (bundle) {
    case MacCheckBundle::cachesAndLogs:
      return copyText("캐시와 로그", "Caches and logs", language);
    case MacCheckBundle::developerCaches:
      return copyText("개발 도구 캐시·빌드", "Developer caches and builds", language);
    case MacCheckBundle::otherDeveloperFiles:
      return copyText("그 밖의 개발 파일", "Other developer files", language);
    case MacCheckBundle::appCaches:
      return copyText("앱이 쓰는 캐시", "App caches", language);
  }
  return {};
}

std::string note(MacCheckBundle bundle, AppLanguage language) {
  switch (bundle) {
    case MacCheckBundle::cachesAndLogs:
      return copyText(
          "앱이 다시 만드는 캐시와 지난 로그예요. 지우면 앱이 처음 한 번 느리게 열릴 수 있고, 로그는 다시 "
          "생기지 않아요.",
          "Caches apps rebuild and old logs. Apps may open slowly once afterward, and old logs aren't "
          "recreated.",
          language);
    case MacCheckBundle::developerCaches:
      return copyText(
          "다시 받거나 다시 만들 수 있는 것이에요. 다음 빌드나 설치가 한 번 느려져요.",
          "These can be downloaded or rebuilt again. The next build or install will be slower once.",
          language);
    case MacCheckBundle::otherDeveloperFiles:
      return copyText("다시 받을 수 없는 것이 섞여 있을 수 있어요. 하나씩 보고 고르세요.",
                      "Some of these may not be downloadable again. Look at each before choosing.", language);
    case MacCheckBundle::appCaches:
      return copyText("다른 앱이 자기 공간에 둔 캐시예요. 그 앱이 켜져 있으면 바로 다시 만들 수 있어요.",
                      "Caches other apps keep in their own space. A running app may rebuild them right away.",
                      language);
  }
  return {};
}

std::string joinedCheckLine(const std::optional<std::string>& lead, std::string_view value,
                            const std::vector<std::string>& parts, AppLanguage language) {
  std::string line = lead ? *lead + ' ' : "";
  line += value;
  for (const std::string& part : parts) line.append(listSeparator(language)).append(part);
  return line;
}

std::string usageText(std::string_view used, std::string_view total, AppLanguage language) {
  return copyText(fmt::format("{} 중 {} 사용 중", total, used), fmt::format("{} of {} used", used, total),
                  language);
}

std::string usageChangeText(std::string_view used, std::string_view total, std::string_view previous,
                            AppLanguage language) {
  return copyText(fmt::format("{} 중 {} 사용 중 (전에는 {})", total, used, previous),
                  fmt::format("{} of {} used (was {})", used, total, previous), language);
}

std::optional<std::string> trendText(std::int64_t deltaBytes, AppLanguage language) {
  if (deltaBytes == 0) return std::nullopt;
  const std::int64_t most = std::numeric_limits<std::int64_t>::max();
  const std::int64_t magnitude = deltaBytes < -most ? most : std::abs(deltaBytes);
  const std::string size = ByteSizeFormatter::format(magnitude, rawValue(language));
  if (deltaBytes < 0)
    return copyText(fmt::format("지난 점검보다 {} 줄었어요", size), size + " less than last check", language);
  return copyText(fmt::format("지난 점검보다 {} 늘었어요", size), size + " more than last check", language);
}

std::string freeSpaceStillText(std::string_view size, AppLanguage language) {
  return copyText(
      fmt::format("남은 공간은 아직 {}예요. 휴지통을 비워야 공간이 생겨요.", size),
      fmt::format("Free space is still {}. Space comes back only after you empty the Trash.", size),
      language);
}

std::string freeSpaceGrewText(std::string_view size, AppLanguage language) {
  return copyText(fmt::format("남은 공간이 {} 늘었어요", size), fmt::format("Free space grew by {}", size),
                  language);
}

std::string lastCheckText(Date date, AppLanguage language) {
  const std::string day = checkDateText(date, rawValue(language));
  return copyText("마지막 점검: " + day, "Last check: " + day, language);
}

std::string checkDateText(Date date, std::string_view locale) {
  return DateTexts(locale).mediumWithTime(date);
}

std::string candidateNoteText(MacCheckCandidateNoteKind kind, AppLanguage language) {
  switch (kind) {
    case MacCheckCandidateNoteKind::running:
      return copyText("실행 중", "Running", language);
    case MacCheckCandidateNoteKind::changedToday:
      return copyText("오늘 바뀜", "Changed today", language);
    case MacCheckCandidateNoteKind::partlyUnread:
      return copyText("일부 읽지 못함", "Partly unread", language);
    case MacCheckCandidateNoteKind::lastChangeUnknown:
      return copyText("바뀐 시각 모름", "Last change unknown", language);
  }
  return {};
}

std::string moveToTrashTitle(std::string_view size, bool isLowerBound, AppLanguage language) {
  if (isLowerBound)
    return copyText(fmt::format("최소 {} 휴지통으로 옮기기", size),
                    fmt::format("Move at least {} to Trash", size), language);
  return copyText(fmt::format("{} 휴지통으로 옮기기", size), fmt::format("Move {} to Trash", size), language);
}

std::string canMoveText(std::string_view size, bool isLowerBound, AppLanguage language) {
  if (isLowerBound)
    return copyText(fmt::format("최소 {}를 휴지통으로 옮길 수 있어요", size),
                    fmt::format("You can move at least {} to the Trash", size), language);
  return copyText(fmt::format("{}를 휴지통으로 옮길 수 있어요", size),
                  fmt::format("You can move {} to the Trash", size), language);
}

std::string ofSizeText(std::string_view size, bool isLowerBound, AppLanguage language) {
  if (isLowerBound)
    return copyText(fmt::format("최소 {} 중", size), fmt::format("of at least {}", size), language);
  return copyText(fmt::format("{} 중", size), fmt::format("of {}", size), language);
}

std::string agentLineText(const std::optional<std::string>& size, bool isLowerBound, AppLanguage language) {
  if (!size) return copyText("에이전트가 쌓은 것 보기", "See what agents left", language);
  if (isLowerBound)
    return copyText("에이전트가 쌓은 것 최소 " + *size, "Left by agents: at least " + *size, language);
  return copyText("에이전트가 쌓은 것 " + *size, "Left by agents: " + *size, language);
}

std::optional<std::string> stageLine(MacCleanStage stage, AppLanguage language) {
  switch (stage) {
    case MacCleanStage::beforeCheck:
      return copyText("살펴보기만 할게요. 아무것도 안 지워요", "Just looking. I won't delete anything.",
                      language);
    case MacCleanStage::checking:
      return copyText("킁킁… 살펴보는 중이에요", "Sniff, sniff… taking a look.", language);
    case MacCleanStage::result:
      return copyText("찾았어요. 뭘 옮길지 골라 주세요", "Found some. Pick what to move.", language);
    case MacCleanStage::afterMove:
      return copyText("휴지통에 넣어 뒀어요. 아직 지운 건 아니에요",
                      "It's in the Trash. Nothing is deleted yet.", language);
    case MacCleanStage::afterDelete:
      return copyText("치웠어요. 이제 좀 잘게요", "Cleaned up. Time for a nap.", language);
    case MacCleanStage::afterEmptied:
    case MacCleanStage::quiet:
      return std::nullopt;
  }
  return std::nullopt;
}

std::string movedItemsText(std::int64_t count, AppLanguage language) {
  return copyText(
      fmt::format("{}개를 휴지통으로 옮겼어요", count),
      count == 1 ? "Moved 1 item to the Trash" : fmt::format("Moved {} items to the Trash", count), language);
}

std::string recentlyChangedHiddenText(std::int64_t count, AppLanguage language) {
  return copyText(fmt::format("최근 하루 안에 바뀐 {}개는 목록에 없어요.", count),
                  count == 1 ? "1 item changed in the last day isn't listed."
                             : fmt::format("{} items changed in the last day aren't listed.", count),
                  language);
}
