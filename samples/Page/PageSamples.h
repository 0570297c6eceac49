#pragma once

#include <vector>

#include "samples/Page/Sample.h"

/// What stands in the place of a page's content: while it's on its way, and when there is none.
std::vector<Sample> pageSamples();
