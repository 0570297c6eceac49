#pragma once

#include <vector>

#include "samples/Page/Sample.h"

std::vector<Sample> agentsSamples();
