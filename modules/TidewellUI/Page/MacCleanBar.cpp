/*
 * Turns the content of the clean card into a row of coloured capsules, in three stages. `PiecesOf`
 * reads the content as shares of the whole, `segments` turns the shares into widths for the room
 * there is, and the view finds the colours and draws. The first two need no view context. Content
 * that yields no shares becomes a single piece of track, so `segments` can count on at least one
 * piece.
 */
#include "TidewellUI/Page/MacCleanBar.h"

#include <algorithm>

#include "TidewellUI/Design/TidewellDesign.h"
#include "views/Views.h"

namespace {

constexpr double gap = 4, leastWidth = 22;

using Pieces = std::vector<MacCleanBarPiece>;

// Leaves out shares of zero or less, so that they cost neither a gap nor the least width.
void add(Pieces& pieces, MacCleanBarSegmentKind kind, double fraction) {
  if (fraction > 0) pieces.push_back({kind, fraction});
}

// Has one overload for each kind of content. `std::visit` doesn't compile without a fitting one,
// so a new kind needs its own here.
struct PiecesOf {
  Pieces operator()(const MacCleanRingUsage& usage) const {
    Pieces pieces;
    if (!usage.used) return pieces;
    const double used = std::clamp(*usage.used, 0.0, 1.0);
    const double rest = 1 - used;
    // What is freed can't go beyond what `used` leaves: with 0.7 used and 0.5 freed, it's cut to
    // 0.3 and no track remains.
    const double freed = std::clamp(usage.freed.value_or(0), 0.0, rest);
    add(pieces, MacCleanBarPart::used, used);
    add(pieces, MacCleanBarPart::freed, freed);
    add(pieces, MacCleanBarPart::track, rest - freed);
    return pieces;
  }

  Pieces operator()(const std::vector<MacCleanRingSlice>& slices) const {
    Pieces pieces;
    // A slice gives up to two pieces, first its checked part and then the rest as track. One from
    // 0.2 to 0.6 that is checked up to 0.5 gives 0.3 and 0.1.
    for (const MacCleanRingSlice& slice : slices) {
      add(pieces, slice.id, slice.checkedEnd - slice.start);
      add(pieces, MacCleanBarPart::track, slice.end - slice.checkedEnd);
    }
    return pieces;
  }

  Pieces operator()(const std::vector<MacSystemDataReducerSlice>& shares) const {
    double sum = 0;
    for (const auto& share : shares) sum += std::max(share.fraction, 0.0);
    Pieces pieces;
    // Shares that add up to more than 1 are scaled down to fill the bar: 0.9 and 0.6 become 0.6
    // and 0.4. Smaller sums stay as they are, so 0.5 and 0.2 leave 0.3 to the track.
    for (const auto& share : shares) add(pieces, share.reducer, share.fraction / std::max(sum, 1.0));
    if (!pieces.empty()) add(pieces, MacCleanBarPart::track, 1 - std::min(sum, 1.0));
    return pieces;
  }

  Pieces operator()(MacCleanRingPlaceholder) const { return {}; }
};

/// As wide as their shares say, but for those that would become too short: they get the least width, and the
/// others share the rest. That can make more of them too short, so it goes on until it doesn't.
std::vector<double> widths(const Pieces& pieces, double available) {
  // `available` has to exceed the least width of all pieces together, which `segments` checks.
  // Then at least one piece always stays unpinned, and `sum` stays above 0.
  std::vector<bool> isPinned(pieces.size());
  // Shares of 0.85, 0.113 and 0.037 in 200 points first get 170, 22.6 and 7.4, so the last is
  // pinned. In the 178 left, the second falls to about 20.9 and is pinned too, and the first ends
  // with 156. Each further round follows a new pin, so the loop ends.
  for (;;) {
    double sum = 0, room = available;
    for (size_t index = 0; index < pieces.size(); ++index) {
      if (isPinned[index])
        room -= leastWidth;
      else
        sum += pieces[index].fraction;
    }
    std::vector<double> widths;
    bool isTooShort = false;
    for (size_t index = 0; index < pieces.size(); ++index) {
      widths.push_back(isPinned[index] ? leastWidth : pieces[index].fraction / sum * room);
      if (widths.back() >= leastWidth) continue;
      isPinned[index] = true;
      isTooShort = true;
    }
    if (!isTooShort) return widths;
  }
}

struct ColorOf {
  const TidewellDesign::Palette& palette;
  ColorScheme scheme;

  Color operator()(MacCheckBundle bundle) const { return TidewellDesign::bundleTint(bundle, scheme); }
  Color operator()(MacSystemDataReducer reducer) const {
    return TidewellDesign::reducerTint(reducer, scheme);
  }
  Color operator()(MacCleanBarPart part) const {
    const bool isDark = scheme == ColorScheme::dark;
    switch (part) {
      case MacCleanBarPart::used:
        return palette.usageFill;
      case MacCleanBarPart::freed:
        return Color::hex(isDark ? 0x7DE0C4 : 0x3A9E82);
      case MacCleanBarPart::track:
        return palette.barTrack.value_or(palette.ink.withOpacity(isDark ? 0.16 : 0.14));
    }
    return {};
  }
};

}  // namespace

std::vector<MacCleanBarPiece> MacCleanBarPiece::pieces(const MacCleanRingContent& content) {
  Pieces pieces = std::visit(PiecesOf(), content);
  if (pieces.empty()) pieces.push_back({MacCleanBarPart::track, 1});
  return pieces;
}

std::vector<MacCleanBarSegment> MacCleanBarSegment::segments(const MacCleanRingContent& content,
                                                             double width) {
  const Pieces pieces = MacCleanBarPiece::pieces(content);
  const auto count = static_cast<double>(pieces.size());
  // There is one gap fewer than pieces: three pieces in 208 points share 200.
  const double available = width - gap * (count - 1);
  if (available <= 0) return {};

  // When the least width for all would use up the room, every piece gets the same: five pieces in
  // 100 points get 20 each.
  const std::vector<double> lengths = leastWidth * count >= available
                                          ? std::vector<double>(pieces.size(), available / count)
                                          : widths(pieces, available);
  std::vector<MacCleanBarSegment> segments;
  for (size_t index = 0; index < pieces.size(); ++index)
    segments.push_back({pieces[index].kind, lengths[index]});
  return segments;
}

View MacCleanBarView::body(ViewContext& context) const {
  const ColorOf colorOf = {TidewellDesign::palette(context), context[Environment::colorScheme]};
  // The widths depend on the room the bar gets, so they're worked out in here. The spacing has to
  // be the `gap` that `segments` took off, or the capsules wouldn't fill the width.
  return withSize([content = content, height = height, colorOf](Size size) {
           return hstack({.spacing = gap},
                         forEach(MacCleanBarSegment::segments(content, size.width),
                                 [&](const MacCleanBarSegment& segment) {
                                   return capsule().filled(std::visit(colorOf, segment.kind))
                                          | frame({.width = segment.width, .height = height});
                                 }));
         })
         | frame({.height = height}) | accessibilityHidden();
}
