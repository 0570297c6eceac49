#pragma once

#include <vector>

#include "samples/Page/Sample.h"

/// All that the gallery shows: first what screens are made of, then the screens themselves. To add one, name
/// it here, or in the samples of its room.
std::vector<Sample> pages();

/// Those in samples/ROOM, whose `roomSamples` functions the build finds by their names.
std::vector<Sample> samplesOfAllRooms();

View colorsPage(AppLanguage language);
View textsPage(AppLanguage language);
View buttonsPage(AppLanguage language);
View listsPage(AppLanguage language);
View controlsPage(AppLanguage language);
View panelsPage(AppLanguage language);
View questionPage(AppLanguage language);
View warningPage(AppLanguage language);
View picturesPage(AppLanguage language);
View checkPage(AppLanguage language);
View rowsPage(AppLanguage language);
View settingsPage(AppLanguage language);
