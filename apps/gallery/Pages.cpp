#include "Pages.h"

std::vector<Sample> pages() {
  std::vector<Sample> all = {
      {"Colours", colorsPage},
      {"Texts", textsPage},
      {"Buttons", buttonsPage},
      {"Lists", listsPage},
      {"Controls", controlsPage},
      {"Panels", panelsPage},
      {"Pictures", picturesPage},
      {"Rows", rowsPage},
      {"Check", checkPage},
      {"Settings", settingsPage},
      {"Question", questionPage, Size{700, 400}},
      {"Warning", warningPage, Size{700, 400}},
  };
  for (Sample& sample : samplesOfAllRooms()) all.push_back(std::move(sample));
  return all;
}
