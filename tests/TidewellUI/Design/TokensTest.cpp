#include <gmock/gmock.h>

#include "TidewellUI/Design/MacNightSkyStarsView.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "foundation/Settings.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Mode = TidewellAppearanceMode;
using Theme = TidewellTheme;

/// Says in words what reaches it.
struct Told {
  View body(ViewContext& context) const {
    return text(std::string(rawValue(tidewellTheme(context))) + " "
                + std::to_string(static_cast<int>(scaledFontSize(13, context))));
  }
};

}  // namespace

TEST(TidewellTheme, FollowsTheDesktopOnlyWhenAskedTo) {
  const struct {
    Mode mode;
    Theme onLightDesktop;
    Theme onDarkDesktop;
  } cases[] = {
      {Mode::system, Theme::light, Theme::dark},
      {Mode::light, Theme::light, Theme::light},
      {Mode::dark, Theme::dark, Theme::dark},
      {Mode::nightSky, Theme::nightSky, Theme::nightSky},
  };
  for (const auto& [mode, onLight, onDark] : cases) {
    for (const auto& [scheme, wanted] :
         {std::pair(ColorScheme::light, onLight), {ColorScheme::dark, onDark}}) {
      EXPECT_EQ(tidewellTheme(mode, scheme), wanted) << rawValue(mode);
      // Through a window it comes out the same.
      ViewDriver driver(Told{} | tidewellNightSky(mode) | preferredColorScheme(preferredColorScheme(mode)),
                        {100, 40});
      driver.set(Environment::colorScheme, scheme);
      EXPECT_TRUE(driver.has(std::string(rawValue(wanted)) + " 15")) << driver.readOut();
    }
  }
}

TEST(TidewellLook, FollowsTheSettingsWhileItIsShown) {
  struct Window {
    View body(ViewContext& context) const { return Told{} | tidewellLook(storedLook(context)); }
  };
  Settings& settings = Settings::standard();
  ViewDriver driver(Window{}, {200, 40});
  EXPECT_TRUE(driver.has("light 15")) << driver.readOut();
  settings.set(appearanceModeStorageKey, "nightSky");
  settings.set(textScaleStorageKey, "standard");
  EXPECT_TRUE(driver.has("nightSky 13")) << driver.readOut();
  // What isn't a choice counts as none.
  settings.set(appearanceModeStorageKey, "NightSky");
  settings.remove(textScaleStorageKey);
  EXPECT_TRUE(driver.has("light 15")) << driver.readOut();
}

TEST(TidewellTextScale, GivesWholePointsThatFollowBothSettings) {
  using Scale = TidewellTextScale;
  const struct {
    double size;
    Scale scale;
    DynamicTypeSize system;
    double scaled;
  } cases[] = {
      {13, Scale::large, DynamicTypeSize::large, 15},
      {13, Scale::extraLarge, DynamicTypeSize::accessibility5, 33},
      {12.5, Scale::standard, DynamicTypeSize::large, 13},
      {20, Scale::standard, DynamicTypeSize::xSmall, 18},
      {20, Scale::extraLarge, DynamicTypeSize::large, 28},
      {0.4, Scale::standard, DynamicTypeSize::large, 1},
  };
  for (const auto& [size, scale, system, scaled] : cases)
    EXPECT_EQ(scaledFontSize(size, scale, system), scaled) << size;
}

TEST(TidewellFont, GrowsWithTheTextSizeOfTheDesktopWhileItIsShown) {
  ViewDriver driver(text("Pebblo") | tidewellFont({13}) | fill(Alignment::topLeading), {300, 100});
  const double usual = driver.find("Pebblo").bounds.height;
  driver.set(Environment::dynamicTypeSize, DynamicTypeSize::accessibility5);
  EXPECT_GT(driver.find("Pebblo").bounds.height, 1.6 * usual);
}

TEST(MacNightSkyStarsView, KeepsEveryStarInsideItsRoom) {
  EXPECT_THAT(MacNightSkyStarsView::starRects({47.5, 100}), IsEmpty());
  EXPECT_THAT(MacNightSkyStarsView::starRects({48, 4}),
              ElementsAre(Rect{2, 0, 2, 2}, Rect{10, 2, 2, 2}, Rect{16, 0, 4, 4}, Rect{24, 0, 2, 2},
                          Rect{32, 0, 2, 2}, Rect{38, 0, 4, 4}, Rect{44, 0, 2, 2}));
  EXPECT_EQ(MacNightSkyStarsView::starRects({400, 300})[5], (Rect{328, 186, 4, 4}));
  EXPECT_EQ(MacNightSkyStarsView::starRects({101, 7})[5].y, 2);
}

TEST(MacNightSkyStarsView, ShowsOnlyAtNightAndLetsClicksThrough) {
  bool isPressed = false;
  const View sky = button("Behind", [&] { isPressed = true; }) | fill();
  for (const Theme theme : allCases<Theme>()) {
    ViewDriver driver(sky | overlay(MacNightSkyStarsView{theme}), {400, 300});
    EXPECT_EQ(driver.picture().at(145, 31) == Color::hex(0xFFF6E6), theme == Theme::nightSky)
        << rawValue(theme);
    isPressed = false;
    driver.press("Behind");
    EXPECT_TRUE(isPressed);
  }
}
