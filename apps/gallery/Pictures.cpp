#include "Pictures.h"

#include <algorithm>
#include <fmt/format.h>

#include "Pages.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "foundation/Files.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

/// What people set for their eyes.
struct Sight {
  std::string name;
  TidewellTextScale scale;
  DynamicTypeSize dynamicTypeSize;
  bool increasesContrast = false;
};

const std::vector<Sight> sights = {
    {"smallest", TidewellTextScale::standard, DynamicTypeSize::xSmall},
    {"usual", TidewellTextScale::large, DynamicTypeSize::large},
    {"extraLarge", TidewellTextScale::extraLarge, DynamicTypeSize::large},
    {"largest", TidewellTextScale::extraLarge, DynamicTypeSize::accessibility5},
    {"contrast", TidewellTextScale::large, DynamicTypeSize::large, true},
};

struct WindowSize {
  std::string name;
  /// By how much it's larger than the smallest window.
  Size growth = {};
};

const std::vector<WindowSize> windows = {{"1024"}, {"1440", {416, 200}}, {"1920", {896, 380}}};

struct Setting {
  std::string name;
  TidewellLook look;
  Sight sight;
  WindowSize window;
};

std::vector<Setting> settings() {
  std::vector<Setting> all;
  for (const TidewellAppearanceMode mode : allCases<TidewellAppearanceMode>()) {
    if (mode == TidewellAppearanceMode::system) continue;
    for (const AppLanguage language : allCases<AppLanguage>()) {
      for (const Sight& sight : sights) {
        for (const WindowSize& window : windows) {
          all.push_back(
              {fmt::format("{}-{}-{}-{}", rawValue(mode), rawValue(language), sight.name, window.name),
               {mode, sight.scale, language},
               sight,
               window});
        }
      }
    }
  }
  return all;
}

bool hasWord(const std::string& name, const std::string& word) {
  return ("-" + name + "-").contains("-" + word + "-");
}

/// How large a page is in that window. Parts of pages and small panels are the same in all, so there is
/// nothing for them but in the smallest.
std::optional<Size> pictureSize(const Sample& page, const WindowSize& window) {
  const Size size = page.size.value_or(Size{900, 600});
  if (window.growth == Size()) return size;
  if (!page.size || size.width < Sample::smallPane.width) return std::nullopt;
  return Size{size.width + window.growth.width, size.height + window.growth.height};
}

}  // namespace

std::expected<int, FileError> savePictures(const Path& folder, const std::vector<std::string>& words) {
  if (const auto made = files::makeFolders(folder); !made) return std::unexpected(made.error());
  int count = 0;
  for (const Sample& page : pages()) {
    for (const Setting& setting : settings()) {
      const std::string name = page.name + "-" + setting.name;
      if (!std::ranges::all_of(words, [&](const std::string& word) { return hasWord(name, word); })) continue;
      const auto size = pictureSize(page, setting.window);
      if (!size) continue;
      const View content = page.content(setting.look.language);
      ViewDriver driver((page.size ? content : content | padding(24)) | fill(Alignment::topLeading)
                            | tidewellSurface(TidewellSurfaceLevel::base) | tidewellLook(setting.look),
                        *size);
      driver.set(Environment::dynamicTypeSize, setting.sight.dynamicTypeSize);
      driver.set(Environment::increasesContrast, setting.sight.increasesContrast);
      if (!page.size) driver.fitHeight();
      const auto written = files::write(folder / (name + ".png"), driver.picture().png());
      if (!written) return std::unexpected(written.error());
      ++count;
    }
  }
  return count;
}

std::string pictureWords() {
  std::string words = "Pages:";
  for (const Sample& page : pages()) words += "\n  \"" + page.name + "\"";
  words += "\nThemes:";
  for (const TidewellAppearanceMode mode : allCases<TidewellAppearanceMode>())
    if (mode != TidewellAppearanceMode::system) words.append(" ").append(rawValue(mode));
  words += "\nLanguages:";
  for (const AppLanguage language : allCases<AppLanguage>()) words.append(" ").append(rawValue(language));
  words += "\nText sizes, and high contrast:";
  for (const Sight& sight : sights) words += " " + sight.name;
  words += "\nWidths of the window:";
  for (const WindowSize& window : windows) words += " " + window.name;
  return words + "\n";
}
