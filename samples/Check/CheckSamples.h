#pragma once

#include "samples/Page/Sample.h"

/// The pages of a check, in the order in which people come to them.
std::vector<Sample> checkSamples();
