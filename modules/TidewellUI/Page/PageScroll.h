#pragma once

#include "views/View.h"

/// Scrolls a part of a page, with the bar in the margin of the page: it neither lies over the content nor
/// cuts the shadows beside it.
View pageScroll(View content);

/// The same for the last part of a page. It goes on to the window's lower edge, or things would be cut off at
/// a line that nobody sees.
View pageScrollToEdge(View content);

/// What has the page to itself: it stands in the middle, and scrolls where there is too little room for it.
View centredOrScrolled(View content);
