#include "TidewellUI/Insights/InsightReadyCard.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Page/EmptyStateCard.h"
#include "TidewellUI/Page/OffBecause.h"
#include "views/Views.h"

namespace {

TidewellGlyph glyphOf(MacInsightFileSection section) {
  switch (section) {
    case MacInsightFileSection::largeFiles:
      return TidewellGlyph::file;
    case MacInsightFileSection::downloads:
      return TidewellGlyph::download;
    case MacInsightFileSection::duplicates:
      return TidewellGlyph::duplicate;
    case MacInsightFileSection::security:
      return TidewellGlyph::installer;
  }
  return TidewellGlyph::magnifier;
}

}  // namespace

View InsightReadyCard::body(ViewContext&) const {
  return EmptyStateCard{
      .glyph = glyphOf(section),
      .title = copy.text("저장 공간 분석", "Storage Insight Scan"),
      .message = copy.text("다운로드, 문서, 바탕화면, 미디어, 개발자 폴더를 읽기 전용으로 확인해 대용량 "
                           "파일·중복 파일·설치 파일·스크립트 검토 항목을 찾습니다.",
                           "Read-only scan of Downloads, Documents, Desktop, media, and developer folders "
                           "for large files, duplicates, and installer/script review items."),
      .actions = button(copy.text("저장 공간 분석 시작", "Start Insight Scan"), onScan)
                 | buttonStyle(TidewellButtonStyle{TidewellButtonKind::primary}) | offBecause(obstacle)};
}
