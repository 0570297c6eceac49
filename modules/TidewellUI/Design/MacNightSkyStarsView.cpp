#include "TidewellUI/Design/MacNightSkyStarsView.h"

#include <algorithm>
#include <cmath>

#include "views/Canvas.h"
#include "views/Events.h"

namespace {

constexpr Color starColor = Color::hex(0xFFF6E6);

/// Where a star stands in its room, in parts of it, and how large it is.
struct Star {
  double x;
  double y;
  double size;
};
constexpr Star stars[] = {
    {0.06, 0.22, 1}, {0.22, 0.58, 1}, {0.36, 0.10, 2}, {0.52, 0.42, 1},
    {0.68, 0.14, 1}, {0.82, 0.62, 2}, {0.94, 0.28, 1},
};

/// The place on the grid at that part of `length`, but no further than a star of `side` allows.
double place(double fraction, double length, double side) {
  const double wanted = 2 * std::floor(fraction * length / 2);
  const double last = 2 * std::floor((length - side) / 2);
  return std::max(0.0, std::min(wanted, last));
}

}  // namespace

View MacNightSkyStarsView::body(ViewContext&) const {
  return canvas([isNight = theme == TidewellTheme::nightSky](Canvas& sky, Size size) {
           if (!isNight) return;
           for (const Rect& star : starRects(size)) sky.fill(star, starColor);
         })
         | ignoresClicks();
}

std::vector<Rect> MacNightSkyStarsView::starRects(Size size) {
  if (size.width < 48 || size.height < 4) return {};
  std::vector<Rect> rects;
  for (const Star& star : stars) {
    const double side = 2 * star.size;
    rects.push_back({place(star.x, size.width, side), place(star.y, size.height, side), side, side});
  }
  return rects;
}
