/*
 * Shows plain text, lets it be selected and copied, and works out the foreground colour for texts
 * and other elements. The modifiers at the end only put values into the environment; `update`
 * gathers them into the node's `Shown`, from which measuring, painting and hit testing ask for
 * their layout. The selection lives in the node as well, written by pointer, focus and key events
 * and read by `paint`. The element itself holds nothing but the string.
 */
#include "views/Text.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QTextBoundaryFinder>
#include <Qt>
#include <algorithm>
#include <cstdlib>

#include "views/ViewContext.h"
#include "views/tree/Painting.h"
#include "views/tree/Semantics.h"
#include "views/tree/TextLayout.h"
#include "views/tree/ViewTree.h"

namespace views {

namespace {

/// `valueOf` looks up a key.
template <class Source>
Color foregroundFrom(const Source& valueOf) {
  const bool isDark = valueOf(Environment::colorScheme) == ColorScheme::dark;
  const Color color = valueOf(foregroundKey).value_or(isDark ? Color::white() : Color::black());
  // The comparison is with the resolved colour, so recoloring from black also reaches texts
  // without a foreground of their own in the light scheme. It is applied once: the new colour
  // isn't looked up again.
  const auto& recoloring = valueOf(recoloringKey);
  return recoloring && recoloring->from == color ? recoloring->to : color;
}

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
                     values.get(hasEqualWidthDigitsKey),
                     values.get(isUnderlinedKey)};
    const Color color = foregroundOf(values);
    // `isSet` is false until the first update, so a look that happens to equal the default one
    // still gets its layout. Both comparisons must come before `shown` is overwritten.
    const bool isSameLook = look == shown.look && shown.isSet;
    const bool isSameColor = color == shown.color;
    shown = {std::move(look), color, true};
    if (!isSameLook) return Difference::layout;
    return isSameColor ? Difference::none : Difference::look;
  }

  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    // Without a proposed width nothing forces a wrap, which gives the ideal width.
    const auto layout = TextLayout::of(node.data<Shown>().look, proposal.width.value_or(unlimited));
    return {{layout->size, layout->firstBaseline}};
  }

  bool takesPointer(const Node& node, Point) const override { return node.value(isSelectableKey); }
  // A press sets both ends, a drag moves only `end`, so `start` stays as the anchor and `end` may
  // come to lie before it. After a double click the anchor is the start of the word.
  void pointer(Node& node, const PointerEvent& event) const override {
    Selection& selection = node.data<Selection>();
    const int at = characterAt(node, event.position);
    if (event.kind == PointerEvent::Kind::down) {
      node.tree().interaction().focus(&node);
      selection = {at, at};
      if (event.clicks > 1) selectWord(node, at);
    } else if (event.kind == PointerEvent::Kind::move) {
      selection.end = at;
    }
    node.lookChanged();
  }
  void focus(Node& node, bool isInside) const override {
    if (isInside) return;
    node.data<Selection>() = {};
    node.lookChanged();
  }
  bool key(Node& node, const KeyEvent& event) const override {
    // The modifiers must be Control alone; with Shift held as well, neither shortcut applies.
    if (!node.value(isSelectableKey) || event.modifiers != Qt::ControlModifier) return false;
    Selection& selection = node.data<Selection>();
    const QString& whole = layoutOf(node)->lines.text();
    if (event.key == Qt::Key_A) {
      selection = {0, static_cast<int>(whole.size())};
      node.lookChanged();
      return true;
    }
    // With nothing selected the key isn't taken, and the clipboard keeps what it has.
    if (event.key != Qt::Key_C || selection.isEmpty()) return false;
    QString chosen = whole.mid(selection.first(), selection.length());
    // A text layout breaks lines at the Unicode line separator, so the copy gets ordinary newlines
    // back.
    QGuiApplication::clipboard()->setText(chosen.replace(QChar::LineSeparator, '\n'));
    return true;
  }

  bool paints() const override { return true; }
  void paint(Node& node, Painting& painting) const override {
    const Rect place = onPixels(painting.painter(), node.bounds());
    painting.painter().setPen(toQt(node.data<Shown>().color));
    QList<QTextLayout::FormatRange> marked;
    // Null for a text that was never selected; painting then makes no selection data for it.
    const Selection* selection = node.existingData<Selection>();
    if (selection && !selection->isEmpty()) {
      QTextCharFormat format;
      format.setBackground(toQt(node.data<Shown>().color.withOpacity(0.25)));
      marked.append({selection->first(), selection->length(), format});
    }
    layoutOf(node)->lines.draw(&painting.painter(), toQt(place.origin()), marked);
  }

  void describe(Node& node, std::vector<Semantics>& elements) const override {
    // An empty one only keeps its room.
    if (!text_.empty()) elements.push_back({.node = &node, .label = text_, .bounds = node.bounds()});
  }

 private:
  struct Shown {
    TextLook look;
    Color color;
    bool isSet = false;
  };
  // Positions between characters, in the order in which they were chosen. Dragging back from 7 to
  // 3 gives `first` 3 and `length` 4.
  struct Selection {
    int start = 0;
    int end = 0;
    bool isEmpty() const { return start == end; }
    int first() const { return std::min(start, end); }
    int length() const { return std::abs(end - start); }
  };

  /// The layout as it was placed.
  static std::shared_ptr<const TextLayout> layoutOf(Node& node) {
    // Needs the same look and the same fallback width as `arrange`. With another width the lines
    // would break elsewhere, and clicks and marks would miss their characters.
    return TextLayout::of(node.data<Shown>().look, node.placedFor().width.value_or(unlimited));
  }

  static int characterAt(Node& node, Point position) {
    const auto layout = layoutOf(node);
    const Point inside = position - node.bounds().origin();
    // Takes the first line whose lower edge is below the point. With two lines of height 20, a y
    // of 25 hits the second; a point above the text falls to the first line and one below it to
    // the last.
    for (int index = 0; index < layout->lines.lineCount(); ++index) {
      const QTextLine line = layout->lines.lineAt(index);
      const bool isLast = index + 1 == layout->lines.lineCount();
      if (inside.y < line.y() + line.height() || isLast) return line.xToCursor(inside.x);
    }
    return 0;
  }

  static void selectWord(Node& node, int at) {
    QTextBoundaryFinder words(QTextBoundaryFinder::Word, layoutOf(node)->lines.text());
    words.setPosition(at);
    // The order matters: stepping back moves the finder, and the step forward starts from there.
    // In "one two", position 5 goes back to 4 and on to 7. Position 4 is a boundary already and
    // stays the start. At the very end there is no next boundary, so the result is negative and
    // the selection stays empty.
    const int start = words.isAtBoundary() ? at : static_cast<int>(words.toPreviousBoundary());
    const int end = static_cast<int>(words.toNextBoundary());
    node.data<Selection>() = {start, end < 0 ? start : end};
  }

  std::string text_;
};

}  // namespace

// One rule serves both sources: here the values of a node, below the context of a body.
Color foregroundOf(const Values& values) {
  return foregroundFrom([&](const auto& key) -> const auto& { return values.get(key); });
}
Color foregroundIn(const ViewContext& context) {
  return foregroundFrom([&](const auto& key) -> const auto& { return context[key]; });
}

}  // namespace views

View text(std::string text) {
  return views::make<views::Text>(std::move(text));
}

Modifier font(Font font) {
  return environment(views::fontKey, font);
}
Modifier equalWidthDigits() {
  return environment(views::hasEqualWidthDigitsKey, true);
}
Modifier foreground(Color color) {
  return environment(views::foregroundKey, color);
}
Modifier recolored(Color from, Color to) {
  return environment(views::recoloringKey, views::Recoloring{from, to});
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
// Not part of the look that `update` compares: it is read when a pointer or key event arrives, so
// switching it needs no new layout.
Modifier selectable() {
  return environment(views::isSelectableKey, true);
}
Modifier underlined() {
  return environment(views::isUnderlinedKey, true);
}
