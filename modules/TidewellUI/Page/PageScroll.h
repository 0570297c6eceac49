#pragma once

#include "views/View.h"

/// Scrolls a part of a page, with the bar in the margin of the page: it neither lies over the content nor
/// cuts the shadows beside it.
View pageScroll(View content);
