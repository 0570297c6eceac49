#include "Pages.h"

#include "samples/Check/CheckSamples.h"
#include "samples/Page/PageSamples.h"
#include "samples/Review/ReviewSamples.h"
#include "samples/Settings/SettingsSamples.h"

std::vector<Sample> pages() {
  std::vector<Sample> all = {
      {"Colours", colorsPage},    {"Texts", textsPage},       {"Buttons", buttonsPage},
      {"Lists", listsPage},       {"Controls", controlsPage}, {"Panels", panelsPage},
      {"Pictures", picturesPage}, {"Rows", rowsPage},         {"Check", checkPage},
      {"Settings", settingsPage},
  };
  for (const auto& samplesOfRoom : {checkSamples, pageSamples, reviewSamples, settingsSamples})
    for (Sample& sample : samplesOfRoom()) all.push_back(std::move(sample));
  return all;
}
