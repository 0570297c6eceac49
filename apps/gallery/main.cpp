#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

#include "Gallery.h"
#include "Pages.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

struct TextSize {
  std::string name;
  TidewellTextScale scale;
  DynamicTypeSize system;
};
const TextSize textSizes[] = {
    {"smallest", TidewellTextScale::standard, DynamicTypeSize::xSmall},
    {"usual", TidewellTextScale::large, DynamicTypeSize::large},
    {"extraLarge", TidewellTextScale::extraLarge, DynamicTypeSize::large},
    {"largest", TidewellTextScale::extraLarge, DynamicTypeSize::accessibility5},
};

/// Saves each page in each look whose name holds all of `words`: "Buttons-dark-de-usual.png".
int savePictures(const std::filesystem::path& folder, const std::vector<std::string>& words) {
  std::filesystem::create_directories(folder);
  int count = 0;
  for (const GalleryPage& page : pages()) {
    for (const auto mode :
         {TidewellAppearanceMode::light, TidewellAppearanceMode::dark, TidewellAppearanceMode::nightSky}) {
      for (const AppLanguage language : allCases<AppLanguage>()) {
        for (const TextSize& size : textSizes) {
          const std::string name = page.name + "-" + std::string(rawValue(mode)) + "-" +
                                   std::string(rawValue(language)) + "-" + size.name;
          const auto isIn = [&](const std::string& word) {
            return ("-" + name + "-").find("-" + word + "-") != name.npos;
          };
          if (!std::ranges::all_of(words, isIn)) continue;
          ViewDriver driver(page.content(language) | padding(24) | fill(Alignment::topLeading) |
                                tidewellSurface(TidewellSurfaceLevel::base) |
                                tidewellLook({mode, size.scale, language}),
                            {900, 600});
          driver.set(Environment::dynamicTypeSize, size.system);
          driver.fitHeight();
          driver.savePicture(folder / (name + ".png"), 1);
          ++count;
        }
      }
    }
  }
  std::printf("%d pictures in %s\n", count, folder.c_str());
  return count > 0 ? 0 : 1;
}

}  // namespace

int main(int count, char** values) {
  const std::vector<std::string> arguments(values + 1, values + count);
  if (arguments.size() >= 2 && arguments[0] == "--pictures")
    return savePictures(arguments[1], {arguments.begin() + 2, arguments.end()});
  std::fputs("Usage: gallery [--pictures FOLDER [WORD …]]\n", stderr);
  return 2;
}
