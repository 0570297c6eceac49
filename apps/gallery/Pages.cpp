#include "Pages.h"

std::vector<GalleryPage> pages() {
  return {{"Colours", colorsPage},    {"Texts", textsPage},       {"Buttons", buttonsPage},
          {"Lists", listsPage},       {"Controls", controlsPage}, {"Panels", panelsPage},
          {"Pictures", picturesPage}, {"Check", checkPage},       {"Settings", settingsPage}};
}
