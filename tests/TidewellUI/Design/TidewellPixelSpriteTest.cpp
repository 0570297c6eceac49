#include <gmock/gmock.h>

#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Design/TidewellPixelSprite.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

using testing::ElementsAre;

namespace {

using Sprite = TidewellPixelSprite;
constexpr TidewellSceneDesign::SceneColor fur = {0xC37E2E, 0x94CCFF};

}  // namespace

TEST(TidewellPixelSprite, CountsCharactersAsPeopleDo) {
  // An emoji of several code points and a letter with a mark of its own are one pixel each.
  const Sprite sprite({"xy", "👩‍🚀e\u0301x", "x"}, {{"x", fur}});
  EXPECT_THAT(sprite.cells(),
              ElementsAre(Sprite::Cell{0, 0, fur}, Sprite::Cell{2, 1, fur}, Sprite::Cell{0, 2, fur}));
  EXPECT_EQ(sprite.width(), 3);
  EXPECT_EQ(sprite.height(), 3);
  EXPECT_EQ(Sprite().width(), 0);
}

TEST(TidewellPixelSpriteView, ShowsItsDarkColoursInTheDarkThemeOnly) {
  for (const auto& [mode, wanted] : {std::pair(TidewellAppearanceMode::light, fur.lightHex),
                                     {TidewellAppearanceMode::dark, fur.darkHex},
                                     {TidewellAppearanceMode::nightSky, fur.lightHex}}) {
    ViewDriver driver(TidewellPixelSpriteView{Sprite({"xxx", ".xx"}, {{"x", fur}}), 2.5}
                          | fill(Alignment::topLeading) | background(Color::black()) | tidewellLook({mode}),
                      {20, 20});
    const Image picture = driver.picture();
    // Pixels meet without a seam, be they whole points or not.
    for (int x = 0; x < 7; ++x) EXPECT_EQ(picture.at(x, 1), Color::hex(wanted)) << x;
    EXPECT_EQ(picture.at(1, 4), Color::black());
    EXPECT_EQ(picture.at(9, 1), Color::black());
  }
}
