/*
 * Shows a drawing in the size, weight and colour that the environment gives to texts. `update`
 * resolves font and colour into the node's `Shown` and says how much has changed; `arrange` and
 * `paint` read them from there, so `update` has to run first. The outlines keep their own box
 * coordinates and are stretched to the room only while painting.
 */
#include "views/Symbol.h"

#include <cmath>

#include "views/tree/Painting.h"
#include "views/tree/TextStyle.h"

namespace views {

namespace {

constexpr double boxHeight = 24;
/// Of the font's size, as in the interface's own face.
constexpr double lineHeight = 1.2;
constexpr double capitalHeight = 0.73;

double lineWidth(Weight weight) {
  switch (weight) {
    case Weight::regular:
      return 0.085;
    case Weight::medium:
      return 0.1;
    case Weight::semibold:
      return 0.12;
    case Weight::bold:
      return 0.14;
  }
  return 0;
}

class SymbolElement final : public Element {
 public:
  explicit SymbolElement(Symbol symbol) : symbol_(std::move(symbol)) {}

  Difference update(Node& node, const Element* previous) const override {
    Shown& shown = node.data<Shown>();
    // The exchange stores the new values and hands back the old ones to compare with. A changed
    // font or width needs a new layout, a changed colour or outline only new painting.
    const Shown before = std::exchange(shown, {node.value(fontKey), foregroundOf(*node.values())});
    if (!previous || shown.font != before.font) return Difference::layout;
    const Symbol& other = static_cast<const SymbolElement&>(*previous).symbol_;
    if (symbol_.width != other.width) return Difference::layout;
    const bool isSame =
        shown.color == before.color && symbol_.lines == other.lines && symbol_.filled == other.filled;
    return isSame ? Difference::none : Difference::look;
  }

  Arrangement arrange(Node& node, const ProposedSize&) const override {
    const double size = node.data<Shown>().font.size;
    const double height = std::round(size * lineHeight);
    // Puts capitals in the middle of the height. At size 15 the height is 18, a drawing 24 wide
    // becomes 18 wide, and the baseline is (18 + 10.95) / 2, rounded to 14.
    return {{{std::ceil(height * symbol_.width / boxHeight), height},
             std::round((height + capitalHeight * size) / 2)}};
  }

  bool paints() const override { return true; }
  void paint(Node& node, Painting& painting) const override {
    const Shown& shown = node.data<Shown>();
    QPainter& painter = painting.painter();
    const Rect room = onPixels(painter, node.bounds());
    const Rect box = {0, 0, symbol_.width, boxHeight};
    painter.setRenderHint(QPainter::Antialiasing);
    QPainterPath filled = toQt(symbol_.filled.stretched(box, room));
    filled.setFillRule(Qt::OddEvenFill);
    painter.fillPath(filled, toQt(shown.color));
    // The pen follows the font, not the stretching: size 20 in regular gives a width of 1.7.
    painter.strokePath(toQt(symbol_.lines.stretched(box, room)),
                       QPen(toQt(shown.color), shown.font.size * lineWidth(shown.font.weight), Qt::SolidLine,
                            Qt::RoundCap, Qt::RoundJoin));
    painter.setRenderHint(QPainter::Antialiasing, false);
  }

 private:
  struct Shown {
    Font font;
    Color color;
  };
  Symbol symbol_;
};

}  // namespace

}  // namespace views

View symbol(Symbol symbol) {
  return views::make<views::SymbolElement>(std::move(symbol));
}
