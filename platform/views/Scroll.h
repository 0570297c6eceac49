#pragma once

#include "views/View.h"

/// Takes the room it is offered and scrolls its content up and down in it, with a visible
/// indicator, and a shade at the edges beyond which there is more. Ideally it is as large as its content.
View scroll(View content);
