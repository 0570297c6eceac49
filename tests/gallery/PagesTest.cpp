/*
 * Lays out the gallery's sample pages in a ViewDriver and judges them by the elements it reports,
 * not by their pixels. One test asks whether what can be used has a name, takes the focus and is
 * high enough. The other runs once per language and asks whether elements keep within the page's
 * width at the largest text sizes.
 */
#include <gtest/gtest.h>

#include "Pages.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

constexpr Size usualSize = {900, 600};

/// Calls `check` for each element that a reader finds, those in groups included.
template <class Check>
void forEachElement(const std::vector<views::Semantics>& elements, const Check& check) {
  for (const views::Semantics& element : elements) {
    check(element);
    forEachElement(element.children, check);
  }
}

class PagesIn : public testing::TestWithParam<AppLanguage> {};

}  // namespace

TEST(Pages, EverythingThatCanBeUsedHasANameTakesTheFocusAndIsEasyToHit) {
  for (const Sample& page : pages()) {
    ViewDriver driver(page.content(AppLanguage::english) | tidewellLook({}), page.size.value_or(usualSize));
    // A page without a size of its own is 900 wide, and its height follows its content.
    if (!page.size) driver.fitHeight();
    forEachElement(driver.elements(), [&](const views::Semantics& element) {
      if (!element.press && !element.type && !element.step) return;
      EXPECT_FALSE(element.label.empty()) << page.name << ": " << element.value;
      EXPECT_TRUE(element.takesFocus || !element.isEnabled) << page.name << ": " << element.label;
      // Wider than 400 counts as a row: 401 by 31 fails when enabled, while 400 by 31 passes.
      const bool isRow = element.bounds.width > 400;
      EXPECT_TRUE(!isRow || element.bounds.height >= 32 || !element.isEnabled)
          << page.name << ": " << element.label;
    });
  }
}

TEST_P(PagesIn, StayInsideTheWindowWithTheLargestTexts) {
  const TidewellLook largest = {.textScale = TidewellTextScale::extraLarge};
  for (const Sample& page : pages()) {
    ViewDriver driver(page.content(GetParam()) | tidewellLook(largest), page.size.value_or(usualSize));
    driver.set(Environment::dynamicTypeSize, DynamicTypeSize::accessibility5);
    // Has to follow the change of type size, since larger texts need more height.
    if (!page.size) driver.fitHeight();
    const double width = page.size.value_or(usualSize).width;
    forEachElement(driver.elements(), [&](const views::Semantics& element) {
      const Rect& place = element.bounds;
      EXPECT_TRUE(place.x >= 0 && place.right() <= width)
          << page.name << " in " << rawValue(GetParam()) << ": " << element.label;
    });
  }
}

INSTANTIATE_TEST_SUITE_P(, PagesIn, testing::ValuesIn(allCases<AppLanguage>()));
