#pragma once

#include "samples/Page/Sample.h"

/// The parts of the settings page.
std::vector<Sample> settingsSamples();
