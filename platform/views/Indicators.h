#pragma once

#include <string>

#include "views/Animation.h"
#include "views/Color.h"
#include "views/View.h"

/// The colour of progress bars and fold arrows in the view.
Modifier tint(Color color);

/// How much of something is done or used, from 0 to 1.
View progressBar(double fraction);

/// Turns for as long as something goes on whose end isn't known. Grows with the font.
View spinner();

/// A label that shows and hides `content` below it. Closed when it first appears; its place on the
/// page keeps the state.
View disclosure(View label, View content);

/// A text with a number in it that counts up or down to its new value when that changes.
View countingText(std::string text, Animation animation);
