#include "views/Fields.h"

#include <QLineEdit>
#include <QProxyStyle>
#include <QStyleOption>
#include <QTextLayout>
#include <QTimeEdit>
#include <Qt>
#include <algorithm>
#include <cmath>
#include <utility>

#include "views/toolkit/Embedded.h"
#include "views/tree/FocusRing.h"
#include "views/tree/Painting.h"
#include "views/tree/TextLayout.h"
#include "views/tree/ViewTree.h"

namespace views {

namespace {

/// Gives a widget the font and colours of the texts around it, on a clear ground.
void matchSurroundings(QWidget& widget, const Node& node) {
  const QFont font = toolkitFont(node.value(fontKey), node.value(Environment::language));
  if (widget.font() != font) widget.setFont(font);
  const QColor ink = toQt(foregroundOf(*node.values()));
  const bool isClear = widget.palette().color(QPalette::Base) == QColor(Qt::transparent);
  if (isClear && widget.palette().color(QPalette::Text) == ink) return;
  QPalette palette = widget.palette();
  palette.setColor(QPalette::Text, ink);
  palette.setColor(QPalette::WindowText, ink);
  palette.setColor(QPalette::ButtonText, ink);
  palette.setColor(QPalette::Base, Qt::transparent);
  widget.setPalette(palette);
}

/// The toolkit moves a text up by half of what letters of another script stand higher than the font's own.
void keepOnBaseline(QLineEdit& edit, int sideMargin) {
  QTextLayout layout(edit.text(), edit.font());
  layout.beginLayout();
  const QTextLine line = layout.createLine();
  layout.endLayout();
  const double higher = line.isValid() ? line.ascent() - QFontMetricsF(edit.font()).ascent() : 0;
  const QMargins margins(sideMargin, static_cast<int>(std::lround(std::max(0.0, higher))), sideMargin, 0);
  if (edit.textMargins() != margins) edit.setTextMargins(margins);
}

/// A field is as large as the letters in it, so another font moves what is around it, too.
Difference differenceByFont(Node& node, const Element* previous, Difference otherwise) {
  struct Letters {
    Font font;
    std::string language;
    bool operator==(const Letters&) const = default;
  };
  const Letters now = {node.value(fontKey), node.value(Environment::language)};
  const Letters before = std::exchange(node.data<Letters>(), now);
  return previous && before == now ? otherwise : Difference::layout;
}

double lineHeight(const Node& node) {
  return std::ceil(
      QFontMetricsF(toolkitFont(node.value(fontKey), node.value(Environment::language))).height());
}

Qt::Alignment toolkitAlignment(Alignment alignment) {
  const auto side = alignment == Alignment::trailing ? Qt::AlignRight
                    : alignment == Alignment::center ? Qt::AlignHCenter
                                                     : Qt::AlignLeft;
  return side | Qt::AlignVCenter;
}

/// Return is done with once it has been of use here.
class LineEdit final : public QLineEdit {
 public:
  /// True when something was submitted.
  std::function<bool()> submit;

 private:
  void keyPressEvent(QKeyEvent* event) override {
    const bool isReturn = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (!isReturn) return QLineEdit::keyPressEvent(event);
    event->setAccepted(event->isAutoRepeat() || submit());
  }
};

class TextFieldElement final : public Embedded {
 public:
  explicit TextFieldElement(TextField field) : field_(std::move(field)) {}

  Difference update(Node& node, const Element* previous) const override {
    return differenceByFont(node, previous, Difference::none);
  }
  Arrangement arrange(Node& node, const ProposedSize& proposal) const override {
    constexpr double idealWidth = 160;
    const double width = proposal.width.value_or(idealWidth);
    const double height = lineHeight(node);
    return {{{width, height}, QFontMetricsF(toolkitFont(node.value(fontKey), {})).ascent()}};
  }
  bool takesText() const override { return true; }

 private:
  static const TextFieldElement& present(const Node& node) {
    return static_cast<const TextFieldElement&>(node.element());
  }

  QWidget* create(Node& node) const override {
    auto* edit = new LineEdit;
    edit->setFrame(false);
    QObject::connect(edit, &QLineEdit::textEdited, [&node](const QString& text) {
      const Binding<std::string> binding = present(node).field_.text;
      binding.set(text.toStdString());
      node.tree().changed();
    });
    edit->submit = [&node] {
      const std::function<void()> submit = present(node).field_.onSubmit;
      if (!submit) return false;
      node.tree().changed();
      submit();
      return true;
    };
    return edit;
  }

  void show(Node& node, QWidget& widget) const override {
    auto& edit = static_cast<QLineEdit&>(widget);
    matchSurroundings(edit, node);
    edit.setAlignment(toolkitAlignment(node.value(textAlignmentKey)));
    edit.setAccessibleName(QString::fromStdString(field_.label));
    const QString text = QString::fromStdString(field_.text.get());
    if (edit.text() != text) {
      const int cursor = edit.cursorPosition();
      edit.setText(text);
      edit.setCursorPosition(cursor);
    }
    constexpr int toolkitInset = 2;
    keepOnBaseline(edit, -toolkitInset);
  }

  Semantics semantics(Node&, QWidget& widget) const override {
    auto& edit = static_cast<QLineEdit&>(widget);
    Semantics field = {.role = Role::textField, .label = field_.label, .value = edit.text().toStdString()};
    field.type = [&edit](const std::string& text) {
      edit.selectAll();
      edit.insert(QString::fromStdString(text));
    };
    return field;
  }

  TextField field_;
};

/// The two arrows of something that can be stepped through, up and down.
void paintArrows(QPainter& painter, const Rect& room, const Color& ink, bool canGoUp, bool canGoDown) {
  const double reach = std::min(room.width * 0.2, room.height * 0.14);
  for (const double direction : {1.0, -1.0}) {
    const Point middle = {room.center().x, room.center().y - direction * room.height * 0.22};
    Outline arrow;
    arrow.moveTo({middle.x - reach, middle.y + direction * reach / 2})
        .lineTo({middle.x, middle.y - direction * reach / 2})
        .lineTo({middle.x + reach, middle.y + direction * reach / 2});
    const bool canGo = direction > 0 ? canGoUp : canGoDown;
    painter.strokePath(toQt(arrow), QPen(toQt(ink.withOpacity(canGo ? 1 : 0.35)), std::max(1.5, reach * 0.4),
                                         Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
  }
}

void paintBorder(QPainter& painter, const Rect& room, const Color& ink, bool isFocused = false) {
  const double width = isFocused ? 2 : 1;
  painter.strokePath(toQt(Outline().addRoundedRect(room.insetBy(width / 2), 6)),
                     QPen(toQt(ink.withOpacity(isFocused ? 0.7 : 0.4)), width));
}

/// Draws the toolkit's field with arrows as our own controls are drawn.
class FieldStyle final : public QProxyStyle {
 public:
  QSize sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& contents,
                         const QWidget* widget) const override {
    if (type != CT_SpinBox) return QProxyStyle::sizeFromContents(type, option, contents, widget);
    const QSize size = contents + QSize(2 * margin, margin);
    return size + QSize(arrowsWidth(size.height()), 0);
  }

  QRect subControlRect(ComplexControl control, const QStyleOptionComplex* option, SubControl part,
                       const QWidget* widget) const override {
    const QRect whole = option->rect;
    const int text = whole.width() - arrowsWidth(whole.height());
    if (control != CC_SpinBox) return QProxyStyle::subControlRect(control, option, part, widget);
    switch (part) {
      case SC_SpinBoxEditField:
        return {whole.x() + margin, whole.y(), text - margin, whole.height()};
      case SC_SpinBoxUp:
        return {whole.x() + text, whole.y(), whole.width() - text, whole.height() / 2};
      case SC_SpinBoxDown:
        return {whole.x() + text, whole.center().y(), whole.width() - text, whole.height() / 2};
      default:
        return whole;
    }
  }

  void drawComplexControl(ComplexControl control, const QStyleOptionComplex* option, QPainter* painter,
                          const QWidget* widget) const override {
    const auto* field = qstyleoption_cast<const QStyleOptionSpinBox*>(option);
    if (control != CC_SpinBox || !field)
      return QProxyStyle::drawComplexControl(control, option, painter, widget);
    const QColor text = option->palette.color(QPalette::Text);
    const Color ink = {text.redF(), text.greenF(), text.blueF()};
    const QRect arrows = subControlRect(control, option, SC_SpinBoxUp, widget)
                             .united(subControlRect(control, option, SC_SpinBoxDown, widget));
    painter->setRenderHint(QPainter::Antialiasing);
    paintBorder(*painter, fromQt(option->rect), ink, option->state & State_HasFocus);
    paintArrows(*painter, fromQt(arrows), ink, field->stepEnabled & QAbstractSpinBox::StepUpEnabled,
                field->stepEnabled & QAbstractSpinBox::StepDownEnabled);
  }

 private:
  static constexpr int margin = 6;
  static int arrowsWidth(int height) { return height * 2 / 3; }
  static Rect fromQt(const QRect& rect) {
    return {double(rect.x()), double(rect.y()), double(rect.width()), double(rect.height())};
  }
};

class TimeFieldElement final : public Embedded {
 public:
  TimeFieldElement(std::string label, Binding<TimeOfDay> time)
      : label_(std::move(label)), time_(std::move(time)) {}

  Difference update(Node& node, const Element* previous) const override {
    return differenceByFont(node, previous, Difference::none);
  }
  Arrangement arrange(Node& node, const ProposedSize&) const override {
    QTimeEdit sample;
    prepare(sample, node);
    const QSize size = sample.sizeHint();
    return {{{double(size.width()), double(size.height())}}};
  }

 private:
  static const TimeFieldElement& present(const Node& node) {
    return static_cast<const TimeFieldElement&>(node.element());
  }

  static void prepare(QTimeEdit& edit, const Node& node) {
    static FieldStyle style;
    if (edit.style() != &style) edit.setStyle(&style);
    const QLocale locale(QString::fromStdString(node.value(Environment::language)));
    edit.setLocale(locale);
    // The toolkit knows parts of the day only as morning and afternoon.
    edit.setDisplayFormat(locale.timeFormat(QLocale::ShortFormat).replace("B", "AP"));
    edit.setFont(toolkitFont(node.value(fontKey), node.value(Environment::language)));
  }

  QWidget* create(Node& node) const override {
    auto* edit = new QTimeEdit;
    edit->setWrapping(true);
    QObject::connect(edit, &QTimeEdit::userTimeChanged, [&node](QTime time) {
      const Binding<TimeOfDay> binding = present(node).time_;
      binding.set({time.hour(), time.minute()});
      node.tree().changed();
    });
    return edit;
  }

  void show(Node& node, QWidget& widget) const override {
    auto& edit = static_cast<QTimeEdit&>(widget);
    prepare(edit, node);
    matchSurroundings(edit, node);
    edit.setAccessibleName(QString::fromStdString(label_));
    const TimeOfDay time = time_.get();
    if (edit.time() != QTime(time.hour, time.minute)) {
      const QSignalBlocker quietly(edit);
      edit.setTime(QTime(time.hour, time.minute));
    }
    if (auto* text = edit.findChild<QLineEdit*>()) keepOnBaseline(*text, 0);
  }

  Semantics semantics(Node&, QWidget& widget) const override {
    auto& edit = static_cast<QTimeEdit&>(widget);
    Semantics field = {.role = Role::textField, .label = label_, .value = edit.text().toStdString()};
    field.type = [&edit](const std::string& text) {
      const QTime time = QTime::fromString(QString::fromStdString(text), "H:mm");
      if (time.isValid()) edit.setTime(time);
    };
    field.step = [&edit](int steps) { edit.stepBy(steps); };
    return field;
  }

  std::string label_;
  Binding<TimeOfDay> time_;
};

/// Drawn by us, like buttons: the toolkit has only a field with arrows.
class StepperElement final : public Element {
 public:
  explicit StepperElement(Stepper stepper) : stepper_(std::move(stepper)) {}

  Difference update(Node& node, const Element* previous) const override {
    return differenceByFont(node, previous, Difference::look);
  }
  Arrangement arrange(Node& node, const ProposedSize&) const override {
    const double size = node.value(fontKey).size;
    return {{{std::round(size * 1.3), std::round(size * 1.9)}}};
  }

  bool paints() const override { return true; }
  Rect paintedArea(const Node&, const Rect& bounds, const Rect&) const override {
    return FocusRing::area(bounds);
  }
  void paint(Node& node, Painting& painting) const override {
    QPainter& painter = painting.painter();
    const Rect room = onPixels(painter, node.bounds());
    const Color ink = foregroundOf(*node.values());
    const int value = stepper_.value.get();
    const bool canMove = isEnabled(node);
    painter.setRenderHint(QPainter::Antialiasing);
    paintBorder(painter, room, ink);
    paintArrows(painter, room, ink, canMove && value < stepper_.most, canMove && value > stepper_.least);
    painter.setRenderHint(QPainter::Antialiasing, false);
    if (node.tree().interaction().focused() == &node) FocusRing::paint(node, painting);
  }

  bool takesPointer(const Node&, Point) const override { return true; }
  void pointer(Node& node, const PointerEvent& event) const override {
    if (event.kind == PointerEvent::Kind::down)
      move(node, event.position.y < node.bounds().center().y ? 1 : -1);
  }
  bool takesFocus(const Node& node) const override { return node.value(isFocusableKey); }
  void focus(Node& node, bool) const override { node.lookChanged(); }
  bool key(Node& node, const KeyEvent& event) const override {
    if (event.key != Qt::Key_Up && event.key != Qt::Key_Down) return false;
    move(node, event.key == Qt::Key_Up ? 1 : -1);
    return true;
  }

  void describe(Node& node, std::vector<Semantics>& elements) const override {
    Semantics stepper = {.node = &node, .role = Role::stepper, .label = stepper_.label};
    stepper.value = std::to_string(stepper_.value.get());
    stepper.bounds = node.bounds();
    stepper.isEnabled = isEnabled(node);
    stepper.isFocused = node.tree().interaction().focused() == &node;
    stepper.takesFocus = stepper.isEnabled && takesFocus(node);
    stepper.step = [&node](int steps) {
      static_cast<const StepperElement&>(node.element()).move(node, steps);
    };
    elements.push_back(std::move(stepper));
  }

 private:
  void move(Node& node, int steps) const {
    if (!isEnabled(node)) return;
    const Binding<int> binding = stepper_.value;
    const int value = binding.get();
    const int moved = std::clamp(value + steps * stepper_.step, stepper_.least, stepper_.most);
    if (moved != value) binding.set(moved);
    node.lookChanged();
  }

  Stepper stepper_;
};

}  // namespace

}  // namespace views

View textField(TextField field) {
  return views::make<views::TextFieldElement>(std::move(field));
}
View stepper(Stepper stepper) {
  return views::make<views::StepperElement>(std::move(stepper));
}
View timeField(std::string label, Binding<TimeOfDay> time) {
  return views::make<views::TimeFieldElement>(std::move(label), std::move(time));
}
