#include "TidewellUI/SystemData/MacSystemDataView.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/FoldButton.h"
#include "TidewellUI/Page/GroupTitle.h"
#include "TidewellUI/Page/MacCheckBackButton.h"
#include "TidewellUI/Page/MacCleanCard.h"
#include "TidewellUI/Page/MacCleanColumnPart.h"
#include "TidewellUI/Page/PageColumn.h"
#include "TidewellUI/Page/PageHead.h"
#include "TidewellUI/Page/PageScroll.h"
#include "TidewellUI/SystemData/MacSystemDataLegend.h"
#include "TidewellUI/SystemData/MacSystemDataRowView.h"
#include "TidewellUI/Wording/MacCheckDetailPage.h"
#include "views/Views.h"

namespace {

using Phase = MacSystemDataModel::Phase;

constexpr StackOptions column(double spacing) {
  return {.alignment = Alignment::leading, .spacing = spacing};
}

View note(const std::string& line) {
  return MacCleanCardNote{line};
}

struct ReadingGuide {
  std::vector<std::string> lines;
  TidewellCopy copy;

  View body(ViewContext& context) const {
    const auto isOpen = context.state(false);
    return vstack(column(8),
                  FoldButton{copy.text("이 숫자를 읽는 법", "How to read these numbers"), isOpen.binding()},
                  when(*isOpen, [&] { return forEach(lines, note); }))
           | padding({.horizontal = 18});
  }
};

/// Other apps' data at one moment: whether it's being measured, and what of it still has to be.
struct OtherAppData {
  bool isMeasuring = false;
  std::set<SystemDataPieceKind> waiting = {};

  bool operator==(const OtherAppData&) const = default;
};

OtherAppData otherAppData(const MacSystemDataFacts& facts) {
  OtherAppData data = {facts.isMeasuringOtherAppData};
  for (const SystemDataPiece& piece : facts.pieces)
    if (piece.deferredOtherAppDataRootCount > 0) data.waiting.insert(piece.kind);
  return data;
}

MacSystemDataConsentControl consentControl(const MacSystemDataFacts& facts) {
  if (facts.phase == Phase::measuring) return MacSystemDataConsentControl::none;
  return facts.isMeasuringOtherAppData ? MacSystemDataConsentControl::measuring
                                       : MacSystemDataConsentControl::measure;
}

}  // namespace

View MacSystemDataView::body(ViewContext& context) const {
  const auto words = MacSystemDataScreenText::of(facts, copy);
  const View top = vstack(column(16), head(), card(words));
  const View guide =
      when(!words.readingGuideLines.empty(), [&] { return ReadingGuide{words.readingGuideLines, copy}; });
  const bool isShort = context[macCleanColumnPart] == MacCleanColumnPart::alwaysVisible;
  const View content = isShort ? inPageColumn(top)
                               : pageScrollToEdge(inPageColumn(vstack(column(28), top, rows(words), guide)));
  const View page = vstack(column(2), inPageColumn(MacCheckBackButton{copy, actions.onBack}), content);

  const auto announceEnd = [copy = copy](Phase before, Phase now) {
    if (const auto news = MacSystemDataScreenText::phaseAnnouncement(before, now, copy)) announce(*news);
  };
  const auto announceSizes = [words, phase = facts.phase](const OtherAppData& before,
                                                          const OtherAppData& now) {
    // A measurement of everything may have taken its place.
    if (before.isMeasuring && !now.isMeasuring && phase != Phase::measuring)
      announce(words.announcement(before.waiting));
  };
  return page | fill(Alignment::topLeading) | tidewellSurface(TidewellSurfaceLevel::base)
         | onChange(facts.phase, announceEnd) | onChange(otherAppData(facts), announceSizes);
}

View MacSystemDataView::head() const {
  const View measureAgain = button(copy.text("다시 재기", "Measure again"), actions.onMeasureAgain)
                            | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered});
  return PageHead{.title = copy.checkTitle(MacCheckDetailPage::systemData), .control = measureAgain};
}

View MacSystemDataView::card(const MacSystemDataScreenText& words) const {
  const View unreadable = when(words.unreadableLine, [&](const std::string& line) -> View {
    if (!facts.rows.showsFullDiskAccessGuidance) return note(line);
    return MacCleanCardLinkedNote{line, copy.text("개인정보 보호 설정 열기", "Open Privacy Settings"),
                                  actions.onOpenPrivacySettings};
  });
  const std::string intro = copy.text(
      "캐시, 프로그램의 데이터, 시스템의 파일이에요. 문서, 사진, 음악은 세지 않아요.",
      "Caches, programs' data and the system's own files. Your documents, photos and music aren't counted.");
  return MacCleanCard{.ring = words.summary.ring,
                      .centre = words.summary.centre,
                      .primaryTitle = copy.text("저장공간 점검하기", "Check Storage"),
                      .primaryObstacle = actions.checkObstacle,
                      .onPrimary = actions.onCheck,
                      .notes = group(when(words.status, note),
                                     when(!words.summary.legend.empty(),
                                          [&] { return MacSystemDataLegend{words.summary.legend}; }),
                                     note(intro), unreadable, note(notLookedIntoText(copy)))};
}

View MacSystemDataView::rows(const MacSystemDataScreenText& words) const {
  const auto row = [&](const MacSystemDataRow& each) {
    return MacSystemDataRowView{.row = each,
                                .consentControl = consentControl(facts),
                                .onMeasureOtherAppData = actions.onMeasureOtherAppData,
                                .onCheck = actions.onCheck,
                                .checkObstacle = actions.checkObstacle,
                                .copy = copy};
  };
  const auto group = [&](const MacSystemDataRowGroup& each) {
    return vstack(column(8), GroupTitle{reducerTitle(each.reducer, copy)},
                  forEach(each.rows, &MacSystemDataRow::kind, row));
  };
  return when(!words.groups.empty(), [&] {
    return vstack(column(20), forEach(words.groups, &MacSystemDataRowGroup::reducer, group));
  });
}
