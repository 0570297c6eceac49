#pragma once

#include "samples/Page/Sample.h"

/// What people see before they move things to the Trash.
std::vector<Sample> reviewSamples();
