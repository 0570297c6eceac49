#include <gtest/gtest.h>

#include "TidewellUI/Animals/MacNowAnimalChooser.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

TEST(MacMainAnimalChooser, ShowsAllAnimalsAndTakesTheOneThatIsPressed) {
  MacNowAnimal animal = MacNowAnimal::cat;
  const auto chooser = [&] {
    return MacMainAnimalChooser{"Main animal",
                                {[&] { return animal; }, [&](MacNowAnimal chosen) { animal = chosen; }},
                                {AppLanguage::english}}
           | fill(Alignment::top) | tidewellLook({});
  };
  ViewDriver driver(chooser(), {500, 400});
  EXPECT_EQ(driver.find("Main animal").value, "Cat");

  driver.key("Tab");
  driver.key("Space");
  EXPECT_EQ(driver.find("Cat").isOn, true);
  EXPECT_EQ(driver.find("Elephant").isOn, false);
  EXPECT_EQ(driver.find("Cat").bounds.y, driver.find("Bird").bounds.y);
  EXPECT_LT(driver.find("Bird").bounds.y, driver.find("Penguin").bounds.y);

  driver.press("Elephant");
  driver.show(chooser());
  EXPECT_EQ(driver.find("Main animal").value, "Elephant");
  EXPECT_FALSE(driver.has("Cat")) << "the panel is still open";
  EXPECT_EQ(driver.focused(), "Main animal");
}
