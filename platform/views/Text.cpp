#include "views/Text.h"

#include "views/tree/Painting.h"
#include "views/tree/Semantics.h"
#include "views/tree/TextLayout.h"

namespace views {

namespace {

class Text final : public Element {
 public:
  explicit Text(std::string text) : text_(std::move(text)) {}

  Difference update(Node& node, const Element*) const override {
    Shown& shown = node.data<Shown>();
    const Values& values = *node.values();
    TextLook look = {text_,
                     values.get(fontKey),
                     values.get(Environment::language),
                     values.get(lineLimitKey),
                     values.get(textAlignmentKey),
                     values.get(smallestScaleKey),
                     values.get(isUnderlinedKey)};
    const Color color = foregroundOf(values);
    const bool isSameLook = look == shown.look && shown.isSet;
    const bool isSameColor = color == shown.color;
    shown = {std::move(look), color, true};
    if (!isSameLook) return Difference::layout;
    return isSameColor ? Difference::none : Difference::look;
  }

  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    const auto layout = TextLayout::of(node.data<Shown>().look, proposal.width.value_or(unlimited));
    return {{layout->size, layout->firstBaseline}};
  }

  bool paints() const override { return true; }
  void paint(Node& node, Painting& painting) const override {
    const Shown& shown = node.data<Shown>();
    const Rect place = onPixels(painting.painter(), node.bounds());
    painting.painter().setPen(toQt(shown.color));
    TextLayout::of(shown.look, node.frame().width)->lines.draw(&painting.painter(), toQt(place.origin()));
  }

  void describe(Node& node, std::vector<Semantics>& elements) const override {
    elements.push_back({.node = &node, .label = text_, .bounds = node.bounds()});
  }

 private:
  struct Shown {
    TextLook look;
    Color color;
    bool isSet = false;
  };
  std::string text_;
};

}  // namespace

Color foregroundOf(const Values& values) {
  const auto& color = values.get(foregroundKey);
  if (color) return *color;
  return values.get(Environment::colorScheme) == ColorScheme::dark ? Color::white() : Color::black();
}

}  // namespace views

View text(std::string text) {
  return views::make<views::Text>(std::move(text));
}

Modifier font(Font font) {
  return environment(views::fontKey, font);
}
Modifier foreground(Color color) {
  return environment(views::foregroundKey, color);
}
Modifier lineLimit(int lines, Truncation truncation) {
  return environment(views::lineLimitKey, {lines, truncation});
}
Modifier textAlignment(Alignment alignment) {
  return environment(views::textAlignmentKey, alignment);
}
Modifier shrinkingTo(double factor) {
  return environment(views::smallestScaleKey, factor);
}
Modifier selectable() {
  return environment(views::isSelectableKey, true);
}
Modifier underlined() {
  return environment(views::isUnderlinedKey, true);
}
