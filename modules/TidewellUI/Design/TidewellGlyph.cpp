/*
 * Keeps each glyph as a set of curves in a box of 24 by 24 and draws it at the size a view asks
 * for. `outlineOf` picks the curves, and the view stretches them to its square and strokes them.
 * The line width is worked out apart from the curves, so small glyphs keep a line that can be
 * seen. Nothing is filled: whatever should look hidden behind something else has to be left out of
 * the curves.
 */
#include "TidewellUI/Design/TidewellGlyph.h"

#include <algorithm>

#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Accessibility.h"
#include "views/Layout.h"
#include "views/Shape.h"

namespace {

/// The box that all glyphs are drawn in.
constexpr Rect box = {0, 0, 24, 24};

// Three lines with a ring on each, at different places. The points only serve as pairs: the first
// number is the height of the line, the second the middle of its ring. For the first pair, 6.4 and
// 8, the ring reaches from 5.9 to 10.1 across and from 4.3 to 8.5 down.
Outline sliders() {
  Outline outline;
  for (const auto& [y, knob] : {Point(6.4, 8), Point(12, 15.6), Point(17.6, 10.4)}) {
    // The line starts 0.2 below `y` and ends 0.2 above it, with a slight wave between, to look
    // drawn by hand.
    outline.moveTo({3.6, y + 0.2}).curveTo({20.4, y - 0.2}, {9, y - 0.4}, {15, y + 0.4});
    outline.addEllipse({knob - 2.1, y - 2.1, 4.2, 4.2});
  }
  return outline;
}

}  // namespace

// In `curveTo` the end point comes first, then the two control points. Each curve goes on from
// where the last one ended, and `moveTo` starts a new line that isn't joined to it. Heights count
// downwards from the top of the box.
Outline outlineOf(TidewellGlyph glyph) {
  switch (glyph) {
    // A tick with a second short stroke at its lower right; `checkmark` below is the plain tick.
    case TidewellGlyph::check:
      return Outline()
          .moveTo({3.6, 12.6})
          .curveTo({9.4, 18.4}, {5.4, 14.2}, {7.4, 16.6})
          .curveTo({20.4, 5.8}, {12.6, 13.6}, {16.8, 8.6})
          .moveTo({14.6, 20.4})
          .curveTo({21.2, 13.4}, {18.2, 19.6}, {20.6, 17});
    // The rim, the handle above it, the can as one line that is open at the top, and two ribs.
    case TidewellGlyph::trash:
      return Outline()
          .moveTo({3.6, 6.2})
          .curveTo({20.4, 6}, {8, 5.6}, {15.6, 6.4})
          .moveTo({9, 5.8})
          .curveTo({15.2, 5.6}, {9.6, 3.2}, {14.4, 3})
          .moveTo({5.8, 6.6})
          .curveTo({7.2, 19.6}, {5.4, 11}, {6.6, 16.2})
          .curveTo({16.8, 19.8}, {9.4, 21.2}, {14.6, 21.4})
          .curveTo({18.2, 6.6}, {17.6, 16.4}, {18.6, 11})
          .moveTo({10, 10.4})
          .curveTo({10.2, 16.6}, {9.8, 12.4}, {10.3, 14.6})
          .moveTo({14, 10.4})
          .curveTo({13.9, 16.6}, {14.2, 12.4}, {13.8, 14.6});
    case TidewellGlyph::chevronRight:
      return Outline()
          .moveTo({8.4, 4.6})
          .curveTo({16.4, 12.2}, {10.8, 6.8}, {16.4, 9.8})
          .curveTo({8.2, 19.6}, {16.6, 14.6}, {10.8, 17.2});
    // The upper curve is that of the right chevron with each x taken from 24, so 8.4 becomes 15.6.
    // The lower one differs from a mirror image by up to 0.4, so the two can't simply be made from
    // each other without a small change in looks.
    case TidewellGlyph::chevronLeft:
      return Outline()
          .moveTo({15.6, 4.6})
          .curveTo({7.6, 12.2}, {13.2, 6.8}, {7.6, 9.8})
          .curveTo({15.4, 19.6}, {7.8, 14.6}, {13.2, 17.2});
    // One line around the whole, with the tab at the upper left. The last curve must end at the
    // first point, or a gap shows.
    case TidewellGlyph::folder:
      return Outline()
          .moveTo({3.2, 7.2})
          .curveTo({5.4, 5}, {3, 5.8}, {4, 5})
          .curveTo({9.4, 5.2}, {7, 4.8}, {8.4, 5})
          .curveTo({11.4, 7}, {10.4, 5.4}, {10.6, 6.8})
          .curveTo({18.8, 7.2}, {14.4, 6.8}, {16.8, 7.4})
          .curveTo({20.8, 9.4}, {20, 7}, {20.8, 8})
          .curveTo({20.6, 17.4}, {21, 12.6}, {20.4, 15.2})
          .curveTo({18.4, 19.4}, {20.8, 18.6}, {19.8, 19.4})
          .curveTo({5.6, 19.2}, {14.4, 19.6}, {9.6, 19})
          .curveTo({3.4, 17}, {4.2, 19.4}, {3.4, 18.4})
          .curveTo({3.2, 7.2}, {3.2, 13.4}, {3.4, 10});
    // The sheet is a closed line; the fold at its upper right corner is a stroke of its own.
    case TidewellGlyph::file:
      return Outline()
          .moveTo({6.2, 3.4})
          .curveTo({13.6, 3.6}, {8.6, 3}, {11.4, 3.8})
          .curveTo({19, 9.2}, {16, 5.4}, {18.4, 7.6})
          .curveTo({18.8, 19.6}, {19.2, 12.8}, {18.6, 16.4})
          .curveTo({17, 21}, {18.8, 20.4}, {18, 21.2})
          .curveTo({6.8, 20.8}, {13.4, 20.6}, {10.2, 21})
          .curveTo({5.2, 19.2}, {5.8, 20.8}, {5.2, 20.2})
          .curveTo({5, 5.2}, {5.4, 14.6}, {4.8, 9.6})
          .curveTo({6.2, 3.4}, {5, 4.2}, {5.4, 3.6})
          .moveTo({13.6, 3.8})
          .curveTo({18.8, 9.2}, {13.4, 6.2}, {14.6, 9});
    // The front sheet is closed. The one behind is open and stops short of it, since its covered
    // edges would show through.
    case TidewellGlyph::duplicate:
      return Outline()
          .moveTo({9, 8.6})
          .curveTo({19.8, 8.4}, {12.6, 8.2}, {16.8, 8.8})
          .curveTo({19.6, 19.8}, {20, 12.4}, {19.4, 16.4})
          .curveTo({9.2, 20}, {16.4, 20.2}, {12.4, 19.6})
          .curveTo({9, 8.6}, {8.8, 15.4}, {9.2, 11.6})
          .moveTo({14.8, 5.8})
          .curveTo({4.4, 5.6}, {11.6, 5.4}, {7.6, 5.9})
          .curveTo({4.2, 15.6}, {4, 8.8}, {4.4, 12.4})
          .curveTo({6.6, 15.4}, {5, 15.6}, {5.8, 15.5});
    // The shaft, the head of the arrow and the tray below, each as a line of its own.
    case TidewellGlyph::download:
      return Outline()
          .moveTo({12, 3.4})
          .curveTo({12.2, 15.2}, {11.8, 7}, {12.3, 11.4})
          .moveTo({7, 10.6})
          .curveTo({12.2, 15.8}, {8.8, 12.4}, {10.6, 14.6})
          .curveTo({17.2, 10.4}, {13.8, 14.4}, {15.8, 12.4})
          .moveTo({3.8, 16.6})
          .curveTo({4.2, 19.8}, {3.6, 18}, {4, 19.2})
          .curveTo({19.8, 20}, {9.4, 20.4}, {15, 19.6})
          .curveTo({20.2, 16.4}, {20.2, 19.2}, {20.4, 17.8});
    // A box seen from a corner: the back edges of the top, the sides and bottom, the front edges
    // of the top, and the upright edge between the two faces.
    case TidewellGlyph::installer:
      return Outline()
          .moveTo({3.4, 8.4})
          .curveTo({12, 3.6}, {5.8, 6.8}, {9, 4.8})
          .curveTo({20.6, 8.2}, {15, 4.8}, {18.2, 6.6})
          .moveTo({3.6, 8.6})
          .curveTo({3.8, 16.4}, {3.4, 11.2}, {3.9, 13.8})
          .curveTo({12.2, 20.8}, {6, 18}, {9, 19.8})
          .curveTo({20.4, 16.2}, {15.4, 19.8}, {18.4, 18.2})
          .curveTo({20.6, 8.4}, {20.6, 13.8}, {20.8, 11})
          .moveTo({3.8, 8.8})
          .curveTo({12.2, 13.4}, {6.4, 10.6}, {9.4, 12.4})
          .curveTo({20.4, 8.8}, {15.2, 12.4}, {18, 10.6})
          .moveTo({12.2, 13.6})
          .curveTo({12.1, 20.6}, {12.4, 16.2}, {11.9, 18.6});
    // Four curves close the ring, and the handle starts just outside it.
    case TidewellGlyph::magnifier:
      return Outline()
          .moveTo({10.4, 3.8})
          .curveTo({17, 10.2}, {14.2, 3.6}, {17.2, 6.6})
          .curveTo({10, 16.8}, {16.8, 13.6}, {13.6, 16.6})
          .curveTo({3.8, 10}, {6.4, 17}, {3.6, 13.6})
          .curveTo({10.4, 3.8}, {4, 6.4}, {6.8, 3.9})
          .moveTo({15, 15.2})
          .curveTo({20.4, 20.6}, {16.8, 17}, {18.8, 19});
    // The head of the arrow comes first; the shaft then starts near its tip and bends round below.
    case TidewellGlyph::undo:
      return Outline()
          .moveTo({8, 4.6})
          .curveTo({3.8, 9}, {6.2, 5.8}, {4.8, 7.4})
          .curveTo({8.4, 13.2}, {5.2, 10.4}, {6.6, 12})
          .moveTo({4, 9.2})
          .curveTo({14.6, 8.8}, {7.6, 8.6}, {11.4, 8.4})
          .curveTo({14.8, 19.4}, {19, 9.6}, {19.4, 17.4})
          .curveTo({10.2, 19.6}, {13.4, 20.4}, {11.8, 19.8});
    // The triangle, the stroke inside it and its dot, which is a line only about 0.2 long and
    // shows by its width.
    case TidewellGlyph::warning:
      return Outline()
          .moveTo({12, 3.6})
          .curveTo({21, 19}, {14.6, 8}, {18.4, 14.6})
          .curveTo({19.4, 20.6}, {21.6, 20}, {20.6, 20.8})
          .curveTo({4.6, 20.4}, {14.2, 20.2}, {9.6, 20.8})
          .curveTo({3, 19}, {3.4, 20.6}, {2.6, 19.8})
          .curveTo({12, 3.6}, {5.6, 14.6}, {9.4, 8})
          .moveTo({12, 9.6})
          .curveTo({12.1, 14.4}, {11.8, 11.2}, {12.2, 12.8})
          .moveTo({12, 17.4})
          .curveTo({12.1, 17.6}, {12, 17.5}, {12.1, 17.6});
    case TidewellGlyph::close:
      return Outline()
          .moveTo({5.4, 5.6})
          .curveTo({18.6, 18.4}, {9.2, 9.2}, {15, 14.8})
          .moveTo({18.4, 5.4})
          .curveTo({5.6, 18.6}, {14.6, 9.4}, {9, 14.6});
    case TidewellGlyph::checkmark:
      return Outline()
          .moveTo({3.8, 12.8})
          .curveTo({9.4, 19}, {5.2, 14.6}, {7.6, 17.4})
          .curveTo({20.2, 5.2}, {12.4, 14.4}, {16.6, 9});
    case TidewellGlyph::settings:
      return sliders();
  }
  // For a value outside the enumeration there is nothing to draw.
  return {};
}

View TidewellGlyphView::body(ViewContext& context) const {
  const double side = scaledFontSize(size, context);
  // A side of 24 gives a line of 2.1. Up to a side of 16 the width stays at 1.4.
  const double lineWidth = std::max(side * 0.0625 * 1.4, 1.4);
  // The outline is kept in the shape by value, since it is needed again whenever the shape is
  // drawn into a room, after this call has returned.
  const Shape shape([outline = outlineOf(glyph)](const Rect& room) { return outline.stretched(box, room); });
  const View drawing = shape.stroked(lineWidth) | frame({.width = side, .height = side});
  // Without a label the drawing goes back with no accessibility settings added here.
  if (!accessibilityLabel) return drawing;
  return drawing | accessibility({.label = accessibilityLabel});
}
