#include "TidewellUI/Design/TidewellSegmentedControl.h"

#include <algorithm>

#include "TidewellUI/Design/MacCheckBundlePressableStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Accessibility.h"
#include "views/Button.h"
#include "views/Focus.h"
#include "views/Layout.h"
#include "views/Shape.h"
#include "views/Stacks.h"
#include "views/Text.h"

namespace {

View segment(const TidewellSegment& segment, const TidewellDesign::Palette& palette) {
  const Shape shape = roundedRectangle(8);
  const bool isSelected = segment.isSelected;
  const View label =
      text(segment.label) | textAlignment(Alignment::center) | shrinkingTo(0.6)
      | tidewellFont({14, isSelected ? Weight::semibold : Weight::regular})
      | foreground(isSelected ? palette.ink : palette.secondaryText)
      | frame({.maxWidth = unlimited, .minHeight = 28}) | background(when(isSelected, [&] {
          return group(shape.filled(palette.background), shape.border(palette.controlBorder, 1));
        }));
  return button(label, segment.choose) | accessibility({.isOn = isSelected, .isOneOfSeveral = true});
}

}  // namespace

View tidewellSegments(const std::vector<TidewellSegment>& segments, const ViewContext& context) {
  const auto& palette = TidewellDesign::palette(context);
  const auto selected = std::ranges::find_if(segments, &TidewellSegment::isSelected);
  const auto inColumns = [&](size_t count) {
    return grid(ColumnGrid{.columns = count, .columnSpacing = 2},
                forEach(segments, [&](const TidewellSegment& one) { return segment(one, palette); }));
  };
  // A little too long, a label shrinks; but whoever needs the largest letters gets them.
  const bool needsLargeText = context[Environment::dynamicTypeSize] >= DynamicTypeSize::accessibility1;
  const View sideBySide = inColumns(segments.size());
  return (needsLargeText ? firstThatFits(Axis::horizontal, sideBySide, inColumns(1)) : sideBySide)
         | accessibility({.value = selected == segments.end() ? "" : selected->label})
         | buttonStyle(MacCheckBundlePressableStyle{.ringRadius = 12}) | withoutFocusRing() | oneTabStop()
         | padding(2) | background(roundedRectangle(10).filled(palette.groupedBackground));
}
