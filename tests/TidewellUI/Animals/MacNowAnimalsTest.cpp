#include <gtest/gtest.h>
#include <set>

#include "TidewellUI/Animals/MacAgentAnimalStorage.h"
#include "TidewellUI/Animals/MacMainAnimalIcon.h"
#include "TidewellUI/Animals/MacMenuBarCatView.h"
#include "TidewellUI/Animals/MacNowSprites.h"
#include "foundation/Settings.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

TEST(MacNowSprites, HaveTheHeightsThatScreensAreLaidOutFor) {
  const int heights[][3] = {{16, 15, 9}, {11, 14, 8}, {16, 16, 8}, {12, 13, 8}, {15, 14, 7}, {9, 13, 6},
                            {14, 13, 9}, {10, 13, 8}, {12, 15, 8}, {11, 14, 8}, {10, 12, 7}, {12, 13, 9}};
  for (const MacNowAnimal animal : allCases<MacNowAnimal>()) {
    for (const auto mood : allCases<MacNowSprites::Mood>()) {
      const TidewellPixelSprite& sprite = MacNowSprites::sprite(animal, mood);
      EXPECT_EQ(sprite.height(), heights[size_t(animal)][size_t(mood)]) << rawValue(animal);
      for (const std::string& row : sprite.rows()) {
        EXPECT_EQ(row.size(), 16) << rawValue(animal) << row;
        for (const char letter : row)
          EXPECT_TRUE(letter == '.' || sprite.palette().contains(std::string(1, letter))) << row;
      }
    }
  }
}

TEST(MacMainAnimalIcon, StandsOnItsCushionWithSharpEdges) {
  const auto layout = MacMainAnimalIconScene::layout({100, 100, 824, 824});
  EXPECT_EQ(layout, (MacMainAnimalIconScene::Layout{29, 193, 236}));

  const auto cells = MacMainAnimalIconScene::cells(MacNowAnimal::turtle);
  int lowest = 0;
  for (const auto& cell : cells)
    if (cell.hex == 0x7FAE74) lowest = std::max(lowest, cell.row);
  EXPECT_LT(lowest, 14);
  EXPECT_EQ(cells.back().row, 14);

  const Image icon = mainAnimalAppIconImage(MacNowAnimal::cat);
  EXPECT_EQ(icon.width(), 1024);
  EXPECT_EQ(icon.at(101, 101).opacity, 0);
  EXPECT_EQ(icon.at(512, 110), Color::hex(0xFBF4E8));
  // The tip of the cat's ear lies above the grid.
  const int ear = 193 + 29 * (3 + 10);
  EXPECT_EQ(icon.at(ear, 207), Color::hex(0x3A2A20));
  EXPECT_EQ(icon.at(ear + 28, 235), Color::hex(0x3A2A20));
  EXPECT_EQ(icon.at(ear - 1, 207), Color::hex(0xFBF4E8));
}

TEST(MacMenuBarCatView, StandsOutOnLightAndOnDarkBars) {
  const auto brightness = [](const Color& color) {
    return 0.3 * color.red + 0.6 * color.green + 0.1 * color.blue;
  };
  for (const MacNowAnimal animal : allCases<MacNowAnimal>()) {
    const Image image = MacMenuBarCatView::statusItemImage(animal);
    EXPECT_EQ(image.width(), image.height());
    int dark = 0, light = 0;
    for (int y = 0; y < image.height(); ++y) {
      for (int x = 0; x < image.width(); ++x) {
        const Color color = image.at(x, y);
        if (color.opacity == 0) continue;
        dark += brightness(color) < 0.3;
        light += brightness(color) > 0.4;
      }
    }
    const int area = image.width() * image.height();
    EXPECT_GT(dark, area / 10) << rawValue(animal);
    EXPECT_GT(light, area / 10) << rawValue(animal);
  }
}

TEST(MacAgentAnimalStorage, FollowsTheSettingsAndReadsWhatIsNoAnimalAsTheUsualOne) {
  struct Animals {
    View body(ViewContext& context) const {
      std::string line;
      for (const auto& [agent, animal] : MacAgentAnimalStorage(context).animalsByAgent())
        line += std::string(rawValue(animal)) + ' ';
      return text(line);
    }
  };
  Settings& settings = Settings::standard();
  ViewDriver driver(Animals(), {300, 50});
  EXPECT_TRUE(driver.has("cat dog rabbit penguin "));
  settings.set("tidewell.agentAnimal.grok", "Fox");
  settings.set("tidewell.agentAnimal.codex", "fox");
  EXPECT_TRUE(driver.has("cat fox rabbit penguin "));
  EXPECT_EQ(settings.text("tidewell.agentAnimal.grok"), "Fox");
}
