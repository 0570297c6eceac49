#pragma once

#include <string>

#include "views/Color.h"
#include "views/Font.h"
#include "views/Geometry.h"
#include "views/View.h"

/// Plain text, shown exactly as given: nothing in it is ever read as markup. It wraps into the width
/// it is offered and takes all the height it needs, so it is never cut unless a limit says so; its
/// ideal width is that of one line.
///
/// In a view with a field called `text`, write `::text(text)`.
View text(std::string text);

enum class Truncation { end, middle };

// These reach every text in the view they are applied to, unless one further in says otherwise.

Modifier font(Font font);
/// Gives all digits one width, so that changing numbers don't shift what stands beside them.
Modifier equalWidthDigits();
/// The colour of texts, and of strokes and symbols that don't name their own.
Modifier foreground(Color color);
/// Has what would be in one colour stand in another, such as grey texts on a ground that is darker.
Modifier recolored(Color from, Color to);
/// Cuts the text after so many lines.
Modifier lineLimit(int lines, Truncation truncation = Truncation::end);
/// Where the lines of a wrapped text start: leading, center or trailing.
Modifier textAlignment(Alignment alignment);
/// Lets a text of one line shrink to this part of its size before it is cut.
Modifier shrinkingTo(double factor);
/// The text can be selected with the mouse and copied.
Modifier selectable();
Modifier underlined();
