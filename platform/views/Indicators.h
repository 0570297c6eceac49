#pragma once

#include <string>

#include "views/Animation.h"
#include "views/Color.h"
#include "views/View.h"

/// The colour of fold arrows and whatever turns in the view.
Modifier tint(Color color);

/// Turns for as long as something goes on whose end isn't known. Grows with the font.
View spinner();

/// A label that shows and hides `content` below it. Closed when it first appears; its place on the
/// page keeps the state.
View disclosure(View label, View content);

/// A text with a number in it that counts up or down to its new value when that changes.
View countingText(std::string text, Animation animation);
