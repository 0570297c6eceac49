#pragma once

#include "samples/Page/Sample.h"

/// The popover of the status icon.
std::vector<Sample> menuBarSamples();
