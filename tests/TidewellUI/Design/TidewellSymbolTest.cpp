#include <algorithm>
#include <gtest/gtest.h>

#include "TidewellUI/Design/TidewellSymbol.h"

TEST(TidewellSymbol, EachHasADrawingThatStaysInItsBox) {
  for (const TidewellSymbol one : allCases<TidewellSymbol>()) {
    const Symbol drawing = drawingOf(one);
    std::vector<Outline::Step> steps = drawing.lines.steps();
    std::ranges::copy(drawing.filled.steps(), std::back_inserter(steps));
    EXPECT_FALSE(steps.empty()) << rawValue(one);
    const Rect box = Rect(0, 0, drawing.width, 24).insetBy(1);
    std::erase_if(steps, [](const auto& step) { return step.kind == Outline::Step::Kind::close; });
    for (const auto& step : steps) EXPECT_TRUE(box.contains(step.end)) << rawValue(one);
  }
}
