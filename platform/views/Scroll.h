#pragma once

#include "views/View.h"

/// Takes the room it is offered and scrolls its content up and down in it, with a visible
/// indicator. Ideally it is as large as its content.
View scroll(View content);
