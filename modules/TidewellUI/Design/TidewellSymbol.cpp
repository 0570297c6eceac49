#include "TidewellUI/Design/TidewellSymbol.h"

#include <cmath>
#include <numbers>

#include "TidewellUI/Design/TidewellGlyph.h"

namespace {

constexpr Point middle = {12, 12};

Outline& circle(Outline& outline, Point center, double radius) {
  return outline.addEllipse({center.x - radius, center.y - radius, 2 * radius, 2 * radius});
}

Outline ring() {
  Outline outline;
  return circle(outline, middle, 9);
}

/// A glyph in a box of its own width, for those that are narrower than high.
Symbol narrow(TidewellGlyph glyph) {
  constexpr double width = 14;
  const Rect part = {middle.x - width / 2, 0, width, 24};
  return {.lines = outlineOf(glyph).stretched(part, {0, 0, width, 24}), .width = width};
}

Outline arrowClockwise() {
  return Outline()
      .arc(middle, 8, 10, 312)
      .lineTo({19, 8})
      .moveTo({19, 3.4})
      .lineTo({19, 8})
      .lineTo({14.4, 8});
}

Outline clockArrow() {
  return Outline()
      .arc(middle, 8.4, 170, -132)
      .lineTo({4.4, 7.8})
      .moveTo({4.4, 3.2})
      .lineTo({4.4, 7.8})
      .lineTo({9, 7.8})
      .moveTo({12, 7.6})
      .lineTo({12, 12.4})
      .lineTo({15.4, 14.2});
}

Outline clockFace() {
  return ring().moveTo({12, 6.8}).lineTo({12, 12.4}).lineTo({15.6, 14.4});
}

Outline bell() {
  return Outline()
      .moveTo({4, 17.2})
      .curveTo({6.4, 10.4}, {6.2, 15}, {6.4, 13})
      .curveTo({12, 4}, {6.4, 6.4}, {8.8, 4})
      .curveTo({17.6, 10.4}, {15.2, 4}, {17.6, 6.4})
      .curveTo({20, 17.2}, {17.6, 13}, {17.8, 15})
      .close()
      .moveTo({9.8, 20})
      .curveTo({14.2, 20}, {10.8, 21.6}, {13.2, 21.6});
}

Outline gear() {
  constexpr int teeth = 8;
  Outline outline;
  for (int tooth = 0; tooth < teeth; ++tooth) {
    // Up the flank of a tooth, over its top, and down again.
    for (const auto& [part, radius] : {Point(0.02, 7), Point(0.2, 9.4), Point(0.48, 9.4), Point(0.66, 7)}) {
      const double angle = (tooth + part - 0.34) * 2 * std::numbers::pi / teeth;
      const Point point = {12 + radius * std::cos(angle), 12 + radius * std::sin(angle)};
      if (tooth == 0 && part < 0.1) {
        outline.moveTo(point);
      } else {
        outline.lineTo(point);
      }
    }
  }
  outline.close();
  return circle(outline, middle, 3);
}

Outline information() {
  Outline outline = ring().moveTo({10.6, 11}).lineTo({12.2, 11}).lineTo({12.2, 16.6});
  outline.moveTo({10.4, 16.6}).lineTo({14, 16.6}).moveTo({12, 7.4}).lineTo({12, 7.5});
  return outline;
}

/// A filled disc with an "i" left out.
Outline filledInformation() {
  Outline outline;
  circle(outline, middle, 10);
  circle(outline, {12, 7.4}, 1.4);
  return outline.addRoundedRect({10.9, 10.4, 2.2, 7.2}, 1.1);
}

Outline filledWarning() {
  Outline outline = Outline()
                        .moveTo({10.2, 3.8})
                        .curveTo({13.8, 3.8}, {11, 2.4}, {13, 2.4})
                        .lineTo({22, 18.2})
                        .curveTo({20.2, 21.2}, {22.8, 19.6}, {21.8, 21.2})
                        .lineTo({3.8, 21.2})
                        .curveTo({2, 18.2}, {2.2, 21.2}, {1.2, 19.6})
                        .close();
  circle(outline, {12, 17.6}, 1.4);
  return outline.addRoundedRect({10.9, 8.4, 2.2, 6.8}, 1.1);
}

Outline question() {
  return ring()
      .moveTo({9.4, 9.6})
      .curveTo({12, 7.2}, {9.4, 8.2}, {10.6, 7.2})
      .curveTo({14.6, 9.6}, {13.4, 7.2}, {14.6, 8.2})
      .curveTo({12, 13.2}, {14.6, 11.4}, {12, 11.4})
      .moveTo({12, 16.6})
      .lineTo({12, 16.7});
}

/// Two open rings with a bar between them.
Outline link() {
  return Outline()
      .moveTo({10, 16.8})
      .lineTo({7.4, 16.8})
      .arc({7.4, 12}, 4.8, 90, 270)
      .lineTo({10, 7.2})
      .moveTo({14, 7.2})
      .lineTo({16.6, 7.2})
      .arc({16.6, 12}, 4.8, -90, 90)
      .lineTo({14, 16.8})
      .moveTo({8.4, 12})
      .lineTo({15.6, 12});
}

Outline openLock() {
  return Outline()
      .addRoundedRect({4.6, 10.8, 14.8, 10}, 2.6)
      .moveTo({8, 10.8})
      .lineTo({8, 7.4})
      .arc({12, 7.4}, 4, 180, 345);
}

Outline paw() {
  Outline outline = Outline()
                        .moveTo({12, 11.4})
                        .curveTo({18, 17.8}, {15, 11.4}, {18, 14.8})
                        .curveTo({15.2, 20.6}, {18, 19.8}, {16.8, 20.8})
                        .curveTo({8.8, 20.6}, {13.4, 20.2}, {10.6, 20.2})
                        .curveTo({6, 17.8}, {7.2, 20.8}, {6, 19.8})
                        .curveTo({12, 11.4}, {6, 14.8}, {9, 11.4})
                        .close();
  outline.addEllipse({2.2, 8.6, 3.8, 5}).addEllipse({7, 3.2, 4, 5.6});
  return outline.addEllipse({13, 3.2, 4, 5.6}).addEllipse({18, 8.6, 3.8, 5});
}

void addStar(Outline& outline, Point center, double radius) {
  const double waist = radius * 0.16;
  const auto at = [&](double x, double y) -> Point { return {center.x + x, center.y + y}; };
  outline.moveTo(at(0, -radius))
      .curveTo(at(radius, 0), at(waist, -waist), at(waist, -waist))
      .curveTo(at(0, radius), at(waist, waist), at(waist, waist))
      .curveTo(at(-radius, 0), at(-waist, waist), at(-waist, waist))
      .curveTo(at(0, -radius), at(-waist, -waist), at(-waist, -waist))
      .close();
}

Outline sparkles() {
  Outline outline;
  addStar(outline, {9.6, 13.2}, 8.2);
  addStar(outline, {18.4, 5.6}, 4);
  addStar(outline, {19, 19}, 3);
  return outline;
}

Outline terminal() {
  return Outline()
      .addRoundedRect({2.8, 4.4, 18.4, 15.2}, 3)
      .moveTo({6.8, 9})
      .lineTo({10, 12})
      .lineTo({6.8, 15})
      .moveTo({12, 15})
      .lineTo({16.4, 15});
}

/// A small and a large letter.
Outline letters() {
  return Outline()
      .moveTo({1.8, 18.4})
      .lineTo({5.2, 10})
      .lineTo({8.6, 18.4})
      .moveTo({3, 15.6})
      .lineTo({7.4, 15.6})
      .moveTo({10.6, 18.4})
      .lineTo({16.4, 4.6})
      .lineTo({22.2, 18.4})
      .moveTo({12.6, 13.8})
      .lineTo({20.2, 13.8});
}

Outline cross() {
  return Outline()
      .moveTo({8.4, 3})
      .lineTo({15.6, 3})
      .lineTo({15.6, 8.4})
      .lineTo({21, 8.4})
      .lineTo({21, 15.6})
      .lineTo({15.6, 15.6})
      .lineTo({15.6, 21})
      .lineTo({8.4, 21})
      .lineTo({8.4, 15.6})
      .lineTo({3, 15.6})
      .lineTo({3, 8.4})
      .lineTo({8.4, 8.4})
      .close();
}

Outline phone() {
  return Outline().addRoundedRect({1.8, 2.4, 11.4, 19.2}, 2.6).moveTo({6.2, 18.4}).lineTo({8.8, 18.4});
}

}  // namespace

Symbol drawingOf(TidewellSymbol symbol) {
  switch (symbol) {
    case TidewellSymbol::arrowClockwise:
      return {arrowClockwise()};
    case TidewellSymbol::arrowDownCircle:
      return {ring()
                  .moveTo({12, 7.4})
                  .lineTo({12, 16.4})
                  .moveTo({8.4, 12.8})
                  .lineTo({12, 16.4})
                  .lineTo({15.6, 12.8})};
    case TidewellSymbol::bell:
      return {bell()};
    case TidewellSymbol::checkmark:
      return {outlineOf(TidewellGlyph::checkmark)};
    case TidewellSymbol::chevronLeft:
      return narrow(TidewellGlyph::chevronLeft);
    case TidewellSymbol::chevronRight:
      return narrow(TidewellGlyph::chevronRight);
    case TidewellSymbol::clock:
      return {clockFace()};
    case TidewellSymbol::clockArrowCirclepath:
      return {clockArrow()};
    case TidewellSymbol::crossFill:
      return {.filled = cross()};
    case TidewellSymbol::doc:
      return {outlineOf(TidewellGlyph::file)};
    case TidewellSymbol::docOnDoc:
      return {outlineOf(TidewellGlyph::duplicate)};
    case TidewellSymbol::exclamationmarkTriangle:
      return {outlineOf(TidewellGlyph::warning)};
    case TidewellSymbol::exclamationmarkTriangleFill:
      return {.filled = filledWarning()};
    case TidewellSymbol::folder:
      return {outlineOf(TidewellGlyph::folder)};
    case TidewellSymbol::gearshape:
      return {gear()};
    case TidewellSymbol::infoCircle:
      return {information()};
    case TidewellSymbol::infoCircleFill:
      return {.filled = filledInformation()};
    case TidewellSymbol::iphone:
      return {.lines = phone(), .width = 15};
    case TidewellSymbol::link:
      return {link()};
    case TidewellSymbol::lockOpen:
      return {openLock()};
    case TidewellSymbol::pawprint:
      return {.filled = paw()};
    case TidewellSymbol::questionmarkCircle:
      return {question()};
    case TidewellSymbol::shippingbox:
      return {outlineOf(TidewellGlyph::installer)};
    case TidewellSymbol::sparkles:
      return {.filled = sparkles()};
    case TidewellSymbol::squareAndArrowDown:
      return {outlineOf(TidewellGlyph::download)};
    case TidewellSymbol::terminal:
      return {terminal()};
    case TidewellSymbol::textformatSize:
      return {letters()};
    case TidewellSymbol::trash:
      return {outlineOf(TidewellGlyph::trash)};
  }
  return {};
}
