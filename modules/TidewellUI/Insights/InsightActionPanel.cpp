#include "TidewellUI/Insights/InsightActionPanel.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/Cards.h"
#include "TidewellUI/Page/FolderAccessPanels.h"
#include "TidewellUI/Page/MacCheckWhyHereFold.h"
#include "TidewellUI/Page/SkippedItems.h"
#include "TidewellUI/Session/SkippedItemSummary.h"
#include "TidewellUI/Session/StoragePermissionAdvisor.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "views/Views.h"

namespace {

struct Note {
  std::string title, message;

  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    return vstack({.alignment = Alignment::leading, .spacing = 4},
                  text(title) | tidewellFont({14, Weight::semibold}) | foreground(palette.ink),
                  text(message) | tidewellFont({12}) | foreground(palette.secondaryText) | idealHeight());
  }
};

/// What large files are, and how to decide about them.
struct LargeFileReviewCard {
  std::int64_t fileCount, selectedCount, selectedBytes;
  TidewellCopy copy;

  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    const auto small = [&](const std::string& words) {
      return text(words) | tidewellFont({12}) | foreground(palette.secondaryText);
    };
    const auto step = [&](const std::string& words) {
      return hstack({.alignment = Alignment::top, .spacing = 8}, small("•") | accessibilityHidden(),
                    small(words) | idealHeight());
    };
    const View title = text(copy.text("대용량 파일 검토", "Large File Review"))
                       | tidewellFont({14, Weight::semibold}) | foreground(palette.ink);
    const View how = small(copy.text("수동 검토 전용", "Manual review only"));
    const View count = small(copy.foundAcrossItemsText(fileCount));
    return vstack(
               {.alignment = Alignment::leading, .spacing = 8},
               firstThatFits(Axis::horizontal,
                             hstack({.alignment = Alignment::firstTextBaseline, .spacing = 8}, title, how,
                                    spacer(6), count),
                             vstack({.alignment = Alignment::leading, .spacing = 2}, title, how, count)),
               text(copy.text("직접 고르고 확인하기 전에는 아무것도 선택하거나 옮기지 않습니다.",
                              "Nothing is selected or moved until you choose files and confirm."))
                   | tidewellFont({14}) | foreground(palette.ink) | idealHeight(),
               small(copy.selectionSummary(selectedCount, formattedByteCount(selectedBytes, copy))),
               vstack({.alignment = Alignment::leading, .spacing = 6},
                      step(copy.text("경로와 파일명 검토", "Review path and file name")),
                      step(copy.text("최근 작업이 아닌지 확인", "Confirm it is not recent work")),
                      step(copy.text("선택한 항목만 휴지통으로 이동", "Move selected items to Trash only"))))
           | noteBox({.horizontal = 14, .vertical = 14});
  }
};

std::vector<Note> scanNotes(MacInsightFileSection section, const TidewellCopy& copy) {
  std::vector<Note> notes;
  if (section == MacInsightFileSection::duplicates)
    notes.push_back(
        {copy.text("중복 정리 주의", "Duplicate Cleanup Caution"),
         copy.text(
             "각 묶음은 전체 파일 SHA-256으로 확인된 뒤 남겨 둘 항목과 추가 사본을 보여줍니다. 부분 지문은 "
             "후보를 좁히는 데만 쓰이며, 남겨 둘 항목은 선택할 수 없고 추가 사본도 경로를 확인한 뒤 "
             "휴지통으로 이동하세요.",
             "Each group is full-file SHA-256 confirmed and shows the keeper plus extra copies. Partial "
             "fingerprints only narrow candidates; the keeper cannot be selected, and extras require "
             "path review before choosing what to move to Trash.")});
  if (section == MacInsightFileSection::security)
    notes.push_back(
        {copy.text("검토 항목 안내", "Interpreting Review Items"),
         copy.text("내려받은 설치 파일(.dmg, .pkg)입니다. 이미 설치한 앱의 원본일 수 있어 여기서는 옮기지 "
                   "않고 파일 관리자에서 보여 주기만 합니다. 악성 코드 여부는 판단하지 않습니다.",
                   "Downloaded installers (.dmg, .pkg). They may be the originals of apps you already "
                   "installed, so this list only shows them in the file manager and does not move them. It "
                   "does not check for malware.")});
  return notes;
}

Note heldBackNote(MacInsightFileSection section, std::int64_t count, const TidewellCopy& copy) {
  const std::string title = copy.text("보류되거나 건너뛴 항목", "Held Back or Skipped Items");
  if (section == MacInsightFileSection::duplicates || section == MacInsightFileSection::security)
    return {title, copy.skippedItemsNotice(count)};
  return {
      title,
      copy.text("{}개 항목은 건드리지 않았습니다. 이유는 아래에 있습니다. 최근에 바뀐 것은 시간이 지난 뒤 "
                "다시 점검하면 목록에 나올 수 있습니다.",
                {"{} item was left alone, for the reason below. What changed lately may be listed once it's "
                 "older and you check again.",
                 "{} items were left alone, for the reasons below. What changed lately may be listed once "
                 "it's older and you check again."},
                count)};
}

/// What the scan left out. It's worked out once for each report.
struct ScanStatus {
  MacInsightFileSection section;
  std::shared_ptr<const InsightReview> review;
  TidewellCopy copy;

  View body(ViewContext&) const {
    const std::vector<SkippedItem> skipped = review->leftOut(section);
    if (skipped.empty()) return {};
    const auto blocked = StoragePermissionAdvisor::permissionBlockedItems(skipped);
    const View guidance = when(!blocked.empty(), [&] {
      return FolderAccessGuidancePanel{
          .skippedCount = std::ssize(blocked),
          .steps = StoragePermissionAdvisor::wizardSteps(StoragePermissionAdvisor::diagnoses(skipped)),
          .copy = copy};
    });
    return vstack({.alignment = Alignment::leading, .spacing = 14},
                  vstack({.alignment = Alignment::leading, .spacing = 10},
                         heldBackNote(section, std::ssize(skipped), copy),
                         SkippedItemsSafetySummaryView{summarizeSkippedItems(skipped), copy},
                         SkippedItemsDetailList{skipped, copy}),
                  guidance);
  }
  bool showsSameAs(const ScanStatus& other) const {
    return section == other.section && review == other.review && copy.language == other.copy.language;
  }
};

}  // namespace

View InsightActionPanel::body(ViewContext&) const {
  const View card = when(section == MacInsightFileSection::largeFiles, [&] {
    return LargeFileReviewCard{std::ssize(review->files(section)), selectedCount, selectedBytes, copy};
  });
  const std::vector<Note> notes = scanNotes(section, copy);
  const View fold = when(!notes.empty(), [&] {
    return MacCheckWhyHereFold{copy.text("스캔 세부 정보와 안전 안내", "Scan Details and Safety Notes"),
                               vstack({.alignment = Alignment::leading, .spacing = 12},
                                      View(std::vector<View>(notes.begin(), notes.end())))};
  });
  return vstack({.alignment = Alignment::leading, .spacing = 14}, card, fold,
                ScanStatus{section, review, copy});
}
