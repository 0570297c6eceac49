#include "TidewellUI/Page/ProgressViews.h"

#include <algorithm>
#include <cmath>

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellFlatBar.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MacCleanCard.h"
#include "TidewellUI/Page/PageScroll.h"
#include "TidewellUI/Page/ScanRunnerStat.h"
#include "TidewellUI/Wording/SkippedItemTexts.h"
#include "views/Views.h"

namespace {

View centred(const std::string& words) {
  return text(words) | tidewellFont({14}) | textAlignment(Alignment::center);
}

/// What goes on. It takes the focus as a button does that is off, so that a second press doesn't stop what
/// the first one began.
struct FocusedTitle {
  View title;

  struct Style {
    View body(ViewContext&, const ButtonLook& look) const { return look.label; }
    bool operator==(const Style&) const = default;
  };

  View body(ViewContext&) const {
    return button(title, [] {}) | buttonStyle(Style()) | disabled(true) | inheritsFocus();
  }
};

/// The three numbers of a scan, with their names.
std::vector<ScanRunnerStat> counters(const StorageScanProgress& progress, const TidewellCopy& copy) {
  return {{copy.scannedLabel(), std::to_string(progress.completedItems)},
          {copy.candidatesLabel(), std::to_string(progress.foundCandidates)},
          {copy.skippedLabel(), std::to_string(progress.skippedItems)}};
}

std::string secondHalfTitle(const TidewellCopy& copy) {
  return copy.text("큰 파일과 중복 파일을 찾는 중", "Looking for large and duplicate files");
}

View placeText(const std::string& words) {
  return text(words) | tidewellFont({11, Weight::regular, FontDesign::monospaced})
         | lineLimit(1, Truncation::middle);
}

/// Changes all the time, so nobody has it read out. Its room is there before it.
View placeLine(const std::optional<Path>& place) {
  return placeText(place ? tildeAbbreviatedPath(*place) : " ") | accessibilityHidden();
}

}  // namespace

View cancelOperationButton(const TidewellCopy& copy, std::function<void()> onCancel) {
  return button(copy.cancelOperationTitle(), std::move(onCancel))
         | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered}) | offAtFirst();
}

std::string percentText(const StorageScanProgress& progress) {
  const double fraction = progress.fractionCompleted;
  return fmt::format("{}%", std::isnan(fraction) ? 0 : std::lround(100 * std::clamp(fraction, 0.0, 1.0)));
}

View OperationProgressView::body(ViewContext& context) const {
  // These come, go and get longer, and the button has to stay where it is.
  const View details = vstack({}, when(note, centred), when(place, placeLine))
                       | frame({.minHeight = scaledFontSize(72, context), .alignment = Alignment::top});
  return centredOrScrolled(vstack({.spacing = 16},
                                  vstack({}, spinner() | tidewellFont({28}), FocusedTitle{centred(title)}),
                                  cancelOperationButton(copy, onCancel), details)
                           | foreground(TidewellDesign::palette(context).secondaryText) | padding(28))
         | tidewellSurface(TidewellSurfaceLevel::base);
}

View ScanProgressView::body(ViewContext& context) const {
  const Color ink = TidewellDesign::palette(context).ink;
  const StorageScanProgress numbers = progress.value_or(StorageScanProgress::idle());
  const std::string percent = percentText(numbers);
  const std::string title = progress ? copy.scanningDefaultLocationsText() : secondHalfTitle(copy);
  const auto heading = [](const std::string& words) {
    return text(words) | tidewellFont({14, Weight::medium}) | textAlignment(Alignment::center);
  };
  const auto ifKnown = [&](const View& view) { return progress ? view : view | invisible(); };

  const View fraction = text(percent) | tidewellFont({28, Weight::semibold, FontDesign::monospaced})
                        | foreground(ink) | lineLimit(1) | shrinkingTo(0.75);
  const View head =
      vstack({}, ifKnown(fraction) | overlay(when(!progress, [] { return spinner() | tidewellFont({28}); })),
             FocusedTitle{zstack(Alignment::top, heading(title),
                                 heading(copy.scanningDefaultLocationsText()) | invisible(),
                                 heading(secondHalfTitle(copy)) | invisible())});
  const View bar =
      TidewellFlatBar{numbers.fractionCompleted} | animation(Animation::easeInOut(0.24), percent)
      | accessibility({.children = Accessibility::Children::ignored, .label = title, .value = percent});
  const View visiting = vstack({.alignment = Alignment::leading, .spacing = 7},
                               text(copy.visitingLabel()) | tidewellFont({14, Weight::medium}),
                               placeText(place ? tildeAbbreviatedPath(*place) : copy.preparingScanText()))
                        | fillWidth(Alignment::leading);
  const View tiles = grid(
      AdaptiveGrid{
          .minimumColumnWidth = scaledFontSize(124, context), .spacing = 10, .cellAlignment = Alignment::top},
      forEach(counters(numbers, copy), [](const ScanRunnerStat& counter) { return counter; }));

  return centredOrScrolled(vstack({.spacing = 20}, head, ifKnown(bar), visiting, ifKnown(tiles),
                                  cancelOperationButton(copy, onCancel))
                           | foreground(TidewellDesign::palette(context).secondaryText)
                           | frame({.maxWidth = scaledFontSize(400, context)}) | padding({.horizontal = 24}))
         | tidewellSurface(TidewellSurfaceLevel::base);
}

View MacCheckScanningDetails::body(ViewContext&) const {
  // As high as the first half, so that the card stays as it is.
  if (!progress)
    return group(MacCleanCardNote{secondHalfTitle(copy)}, placeLine(place),
                 MacCleanCardNote{" "} | invisible());
  std::string numbers;
  for (const ScanRunnerStat& counter : counters(*progress, copy))
    numbers += (numbers.empty() ? "" : " · ") + counter.label + " " + counter.value;
  return group(
      MacCleanCardNote{copy.scanningDefaultLocationsText()}
          | accessibility({.children = Accessibility::Children::combined, .value = percentText(*progress)}),
      MacCleanCardNote{numbers} | equalWidthDigits(), placeLine(place));
}
