#include "TidewellUI/Page/MacFullDiskAccessIntroView.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellHeroButtonStyle.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/BesideOrBelow.h"
#include "TidewellUI/Page/MacCleanCard.h"
#include "TidewellUI/Page/MacCleanColumnPart.h"
#include "TidewellUI/Page/MacCleanStageView.h"
#include "TidewellUI/Page/PageColumn.h"
#include "TidewellUI/Page/RowArrow.h"
#include "views/Views.h"

View MacFullDiskAccessIntroView::body(ViewContext& context) const {
  constexpr StackOptions withoutGaps = {.spacing = 0};
  const View stage = MacCleanStageView{MacCleanStage::quiet, copy};
  const View whole = vstack(withoutGaps, stage, card(context) | idealHeight(), skipButton());
  const View page = context[macCleanColumnPart] == MacCleanColumnPart::alwaysVisible
                        ? whole
                        : firstThatFits(Axis::vertical, vstack(withoutGaps, whole, spacer()),
                                        vstack(withoutGaps, scroll(vstack(withoutGaps, stage, card(context))),
                                               skipButton()));
  return page | frame({.maxWidth = pageColumnWidth, .maxHeight = unlimited});
}

View MacFullDiskAccessIntroView::card(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const bool isWhole = context[macCleanColumnPart] != MacCleanColumnPart::alwaysVisible;
  const View headings = vstack({.alignment = Alignment::leading, .spacing = 4},
                               text(copy.text("시작하기 전에", "Before you start"))
                                   | tidewellFont({14, Weight::semibold}) | foreground(palette.secondaryText),
                               text(copy.text("전체 디스크 접근을 켜 주세요", "Turn on Full Disk Access"))
                                   | tidewellFont({28, Weight::bold}) | foreground(palette.ink)
                                   | accessibility({.isHeader = true}));
  const View open = button(text(copy.text("시스템 설정 열기", "Open System Settings"))
                               | tidewellFont({16, Weight::bold}) | lineLimit(1) | shrinkingTo(0.75),
                           onOpenSettings)
                    | buttonStyle(TidewellHeroButtonStyle()) | shortcut(Shortcut::defaultAction());
  const auto notes = [&] {
    return vstack(
        {.alignment = Alignment::leading},
        MacCleanCardNote{copy.text(
            "켜 두면 점검할 때 뜨는 macOS 허락 창이 줄어들 수 있고, 더 많은 곳을 잴 수 있어요.",
            "With it on, fewer macOS permission prompts may appear during a check, and more places can be "
            "measured.")},
        MacCleanCardNote{copy.text("시스템 설정에서 켠 뒤 앱을 종료했다 다시 열어 주세요.",
                                   "After turning it on in System Settings, quit and reopen the app.")},
        MacCleanCardNote{copy.text(
            "이 앱은 권한을 대신 켤 수 없고, 켜졌는지도 확실히 알 수 없어요.",
            "This app can't turn the permission on for you, and can't know for sure whether it's on.")});
  };
  return vstack({.alignment = Alignment::leading, .spacing = 16},
                besideOrBelow({.below = 12}, headings, open), when(isWhole, notes))
         | padding({.horizontal = 28, .top = 28, .bottom = isWhole ? 28.0 : 0.0})
         | fillWidth(Alignment::leading) | tidewellSurface(TidewellSurfaceLevel::grouped, 30);
}

View MacFullDiskAccessIntroView::skipButton() const {
  return button(
             hstack({.spacing = 6},
                    text(copy.text("지금은 건너뛰기", "Skip for now")) | tidewellFont({14, Weight::medium}),
                    RowArrow()),
             onSkip)
         | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet}) | padding({.top = 8});
}
