#include "TidewellUI/Insights/InsightTexts.h"

#include <algorithm>

#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "TidewellUI/Wording/TimeTexts.h"
#include "foundation/HostFolders.h"
#include "foundation/VisibleText.h"
#include "text/Lists.h"

namespace {

struct Finding {
  std::string_view english, korean;
};

/// What the scan calls the things that can install or run something.
constexpr Finding findings[] = {{"Installer package", "설치 패키지"},
                                {"Disk image", "디스크 이미지"},
                                {"Configuration profile", "구성 프로파일"},
                                {"Executable command script", "실행 가능한 명령 스크립트"},
                                {"Shell script", "셸 스크립트"},
                                {"Application bundle", "앱 번들"},
                                {"Automation workflow", "자동화 워크플로"},
                                {"Web shortcut", "웹 바로가기"},
                                {"Suspicious filename pattern", "검토가 필요한 파일명 패턴"}};

std::string findingText(std::string_view detail, const TidewellCopy& copy) {
  const auto* known = std::ranges::find(findings, detail, &Finding::english);
  return known == std::end(findings) ? std::string(detail) : copy.text(known->korean, detail);
}

std::string withAge(const std::string& label, std::optional<Date> modified, Date scannedAt,
                    const TidewellCopy& copy) {
  if (!modified) return label;
  return copy.text("{} · {} 수정", "{} · modified {}", label, relativeAgeText(*modified, scannedAt, copy));
}

MacInsightResultList listOf(MacInsightFileSection section) {
  switch (section) {
    case MacInsightFileSection::largeFiles:
      return MacInsightResultList::largeFiles;
    case MacInsightFileSection::downloads:
      return MacInsightResultList::downloadFiles;
    case MacInsightFileSection::security:
      return MacInsightResultList::securityFindings;
    case MacInsightFileSection::duplicates:
      return MacInsightResultList::duplicateGroups;
  }
  return {};
}

std::string duplicateText(std::string_view detail,
                          const std::optional<DuplicateKeeperRecommendation>& recommendation,
                          const TidewellCopy& copy) {
  constexpr std::string_view beginning = "Duplicate set · ";
  const std::string_view count = detail.substr(beginning.size());
  const std::string set = copy.text("중복 묶음 · {}개 사본", "Duplicate set · {} copies",
                                    std::string_view(count.substr(0, count.find(' '))));
  return recommendation ? copy.middleDotJoined(set, copy.duplicateKeeperReason(*recommendation)) : set;
}

InsightMoveConfirmation aboutFiles(const InsightChoice& choice, const TidewellCopy& copy) {
  const auto& file = choice.onlyFile;
  return {
      .title = copy.moveSelectionConfirmationTitle(),
      .message = file ? copy.moveConfirmation(visibleText(file->displayName),
                                              formattedByteCount(file->sizeBytes, copy))
                      : copy.moveSelectionConfirmation(choice.count, formattedByteCount(choice.bytes, copy))};
}

InsightMoveConfirmation aboutExtras(const InsightChoice& choice, const TidewellCopy& copy) {
  return {
      .title =
          copy.text("선택한 추가 사본을 휴지통으로 이동할까요?", "Move selected duplicate extras to Trash?"),
      .message = copy.text(
          "선택한 중복 추가 사본 {}개({})만 휴지통으로 이동합니다. 남겨 둘 항목은 선택되지 않은 상태로 남아 "
          "있으며, 경로를 다시 확인한 뒤 계속하세요.",
          {"This will move {} selected duplicate extra ({}) to Trash. Keeper files remain unselected; "
           "continue only after reviewing its path.",
           "This will move {} selected duplicate extras ({}) to Trash. Keeper files remain unselected; "
           "continue only after reviewing paths."},
          choice.count, formattedByteCount(choice.bytes, copy))};
}

}  // namespace

std::optional<std::string> insightSectionSummary(MacInsightFileSection section, const TidewellCopy& copy) {
  switch (section) {
    case MacInsightFileSection::largeFiles:
      return copy.text(
          "오래된 대용량 파일만 표시하고 최근 수정된 파일은 보류합니다. 경로와 파일명을 확인한 뒤 선택한 "
          "항목만 휴지통으로 이동하세요.",
          "Only older large files are listed; recently modified files are held back. Review paths and names "
          "before moving selected items to Trash.");
    case MacInsightFileSection::downloads:
      return copy.text(
          "오래된 다운로드 항목만 표시하고 최근 다운로드는 보류합니다. 크기와 수정 시점을 검토한 뒤 선택한 "
          "항목만 휴지통으로 이동하세요.",
          "Only older Downloads items are listed; recent downloads are held back. Review size and modified "
          "date before moving selected items to Trash.");
    case MacInsightFileSection::duplicates:
      return copy.text(
          "내용이 똑같은 파일입니다. 하나는 되도록 동기화나 백업에 쓰지 않는 문서나 미디어 폴더에 있는 "
          "것으로 남겨 두고, 나머지 사본만 선택할 수 있습니다.",
          "These files are identical. One of each stays, preferably in a folder for documents or media that "
          "is neither synced nor a backup. You can choose the other copies.");
    case MacInsightFileSection::security:
      return std::nullopt;
  }
  return std::nullopt;
}

std::optional<std::string> leftOutText(const MacStorageInsightReport& report, const TidewellCopy& copy) {
  constexpr size_t mostNamed = 5;
  const Path home = HostFolders().home();
  std::vector<std::string> names;
  bool isAnywhere = false;
  for (const SkippedItem& item : report.skippedItems) {
    if (item.cause != ItemCause::noTime && item.cause != ItemCause::notCompared) continue;
    names.push_back(Path(std::string(item.url.name())).display());
    isAnywhere |= item.url.holds(home);
  }
  if (names.empty()) return std::nullopt;
  if (isAnywhere || names.size() > mostNamed)
    return copy.text("모두 살펴보기에는 시간이 부족해서 빠진 파일이 있을 수 있습니다.",
                     "There wasn’t time to look at everything, so files may be missing here.");
  return copy.text("시간이 부족해 다 살펴보지 못한 것: {}", "There wasn’t time to look at all of {}.",
                   joinedWithAnd(names, copy.locale()));
}

std::optional<std::string> moreFilesText(MacInsightFileSection section, const MacStorageInsightReport& report,
                                         const TidewellCopy& copy) {
  if (!report.wasTrimmedAtResultLimit(listOf(section))) return std::nullopt;
  return copy.text("이 목록에 다 담지 못한 파일이 더 있습니다. 다시 점검하면 이어서 볼 수 있습니다.",
                   "There are more files than this list holds. Check again to see the next ones.");
}

std::string insightSectionEmptyText(MacInsightFileSection section, const TidewellCopy& copy) {
  switch (section) {
    case MacInsightFileSection::largeFiles:
      return copy.text("여기에는 오래된 대용량 파일이 없습니다.", "There are no older large files here.");
    case MacInsightFileSection::downloads:
      return copy.text("여기에는 오래된 다운로드 항목이 없습니다.", "There are no older downloads here.");
    case MacInsightFileSection::duplicates:
      return copy.text("똑같은 파일이 없습니다.", "There are no identical files here.");
    case MacInsightFileSection::security:
      return copy.text("스캔 범위에 해당 항목이 없거나 접근 권한이 없어 건너뛰었습니다.",
                       "No matching candidates were found or accessible in the scan scope.");
  }
  return {};
}

std::string insightRowDetailText(const FileInsight& file,
                                 const std::optional<DuplicateKeeperRecommendation>& recommendation,
                                 Date scannedAt, const TidewellCopy& copy) {
  switch (file.kind) {
    case FileInsightKind::largeFile:
      return withAge(copy.text("대용량 파일", "Large file"), file.lastModified, scannedAt, copy);
    case FileInsightKind::download:
      return withAge(copy.text("다운로드 항목", "Downloads item"), file.lastModified, scannedAt, copy);
    case FileInsightKind::duplicate:
      return duplicateText(file.detail, recommendation, copy);
    case FileInsightKind::securitySignal:
      return findingText(file.detail, copy);
  }
  return {};
}

std::string reviewOnlyText(const ReviewOnly& file, const TidewellCopy& copy) {
  switch (file.reason) {
    case ReviewOnly::Reason::keptCopy:
      return copy.text("중복 파일에서 남겨 두는 사본이라 고를 수 없습니다. 다른 사본은 {}에 있습니다.",
                       "Duplicates keeps this copy, so it can’t be chosen. Another one is in {}.",
                       HostFolders().abbreviated(file.otherCopy->url.parent()));
    case ReviewOnly::Reason::changedLately:
      return copy.text("최근에 바뀌어서 아직 고를 수 없습니다.",
                       "It changed lately, so it can’t be chosen yet.");
    case ReviewOnly::Reason::installer:
      return copy.text("무언가를 설치하거나 실행할 수 있는 파일이라 보여 주기만 합니다.",
                       "It can install or run something, so it can only be looked at.");
    case ReviewOnly::Reason::place:
      return copy.text("이 위치에 있는 것은 옮기지 않습니다.", "Nothing is moved away from this place.");
  }
  return {};
}

std::string insightMoveTitle(MacInsightFileSection section, const TidewellCopy& copy) {
  return section == MacInsightFileSection::duplicates
             ? copy.text("선택한 추가 사본 휴지통으로 이동", "Move selected extras to Trash")
             : copy.moveSelectedToTrashTitle();
}

std::string insightMoveSummary(MacInsightFileSection section, const InsightChoice& choice,
                               const TidewellCopy& copy) {
  const std::string items = section == MacInsightFileSection::duplicates
                                ? copy.text("선택한 추가 사본 {}개가 휴지통으로 이동됩니다",
                                            {"{} selected extra will be moved to Trash",
                                             "{} selected extras will be moved to Trash"},
                                            choice.count)
                                : copy.itemsWillMoveToTrash(choice.count);
  return copy.middleDotJoined(items, formattedByteCount(choice.bytes, copy));
}

InsightMoveConfirmation InsightMoveConfirmation::of(MacInsightFileSection section,
                                                    const InsightChoice& choice, const TidewellCopy& copy) {
  InsightMoveConfirmation question =
      section == MacInsightFileSection::duplicates ? aboutExtras(choice, copy) : aboutFiles(choice, copy);
  question.moveTitle = insightMoveTitle(section, copy);
  if (!choice.otherDisks.empty()) question.message += "\n\n" + otherDisksText(choice.otherDisks, copy);
  if (choice.holdsSynced) question.message += "\n\n" + syncedText(copy);
  if (choice.leavesOnlyPassing)
    question.message +=
        "\n\n"
        + copy.text(
            "이 중에는 동기화 폴더나 백업에만 남는 파일이 있을 수 있습니다. 나중에 그곳에서 사라질 수 "
            "있습니다.",
            "At least one of these files may remain only in a synced folder or a backup, "
            "and disappear from there later.");
  return question;
}
