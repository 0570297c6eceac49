#pragma once

#include <functional>
#include <string>
#include <vector>

#include "TidewellUI/Language/AppLanguage.h"
#include "views/View.h"

/// A page of the gallery. To add one, write a function that makes its content and name it in `pages`.
struct GalleryPage {
  std::string name;
  std::function<View(AppLanguage)> content;
};
std::vector<GalleryPage> pages();

View colorsPage(AppLanguage language);
View textsPage(AppLanguage language);
View buttonsPage(AppLanguage language);
View listsPage(AppLanguage language);
View controlsPage(AppLanguage language);
View panelsPage(AppLanguage language);
View picturesPage(AppLanguage language);
View checkPage(AppLanguage language);
View settingsPage(AppLanguage language);
