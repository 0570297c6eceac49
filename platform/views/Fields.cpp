#include "views/Fields.h"

#include <QAccessible>
#include <QClipboard>
#include <QGuiApplication>
#include <QLineEdit>
#include <QProxyStyle>
#include <QStyleOption>
#include <QTextLayout>
#include <QTimeEdit>
#include <Qt>
#include <algorithm>
#include <cmath>
#include <utility>

#include "foundation/Clock.h"
#include "foundation/MainQueue.h"
#include "views/Accessibility.h"
#include "views/toolkit/Embedded.h"
#include "views/tree/FocusRing.h"
#include "views/tree/Painting.h"
#include "views/tree/TextLayout.h"
#include "views/tree/ViewTree.h"

namespace views {

namespace {

/// Of a minus or a plus, to be hit by every hand.
constexpr double leastSignWidth = 24;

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

/// Keeps the toolkit from telling readers of each piece that it selects or replaces meanwhile.
class Silence {
 public:
  ~Silence() { QAccessible::installUpdateHandler(former_); }

 private:
  QAccessible::UpdateHandler former_ = QAccessible::installUpdateHandler([](QAccessibleEvent*) {});
};

/// Return is done with once it has been of use here.
class LineEdit final : public QLineEdit {
 public:
  /// True when something was submitted.
  std::function<bool()> submit;

 private:
  void focusInEvent(QFocusEvent* event) override {
    const Silence silence;  // Readers say what is selected right after the field's name.
    QLineEdit::focusInEvent(event);
  }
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

/// The signs of something that can be stepped through: a minus in the left half of the room, a plus in the
/// right one.
void paintSigns(QPainter& painter, const Rect& room, const Color& ink, bool canGoDown, bool canGoUp) {
  const double reach = room.height * 0.17;
  for (const bool isPlus : {false, true}) {
    const Point middle = {room.x + room.width * (isPlus ? 0.75 : 0.25), room.center().y};
    Outline sign;
    sign.moveTo({middle.x - reach, middle.y}).lineTo({middle.x + reach, middle.y});
    if (isPlus) sign.moveTo({middle.x, middle.y - reach}).lineTo({middle.x, middle.y + reach});
    const bool canGo = isPlus ? canGoUp : canGoDown;
    painter.strokePath(toQt(sign), QPen(toQt(ink.withOpacity(canGo ? 1 : 0.35)), std::max(1.5, reach * 0.35),
                                        Qt::SolidLine, Qt::RoundCap));
  }
  Outline parting;
  parting.moveTo({room.center().x, room.y + room.height * 0.2})
      .lineTo({room.center().x, room.bottom() - room.height * 0.2});
  painter.strokePath(toQt(parting), QPen(toQt(ink.withOpacity(0.25)), 1));
}

void paintBorder(QPainter& painter, const Rect& room, const Color& ink, bool isFocused = false) {
  const double width = isFocused ? 2 : 1;
  painter.strokePath(toQt(Outline().addRoundedRect(room.insetBy(width / 2), 6)),
                     QPen(toQt(ink.withOpacity(isFocused ? 0.7 : 0.4)), width));
}

/// Draws the toolkit's field as our own controls are drawn, with their signs instead of arrows.
class FieldStyle final : public QProxyStyle {
 public:
  QSize sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& contents,
                         const QWidget* widget) const override {
    if (type != CT_SpinBox) return QProxyStyle::sizeFromContents(type, option, contents, widget);
    const QSize size = contents + QSize(2 * margin, margin);
    return size + QSize(signsWidth(size.height()), 0);
  }

  QRect subControlRect(ComplexControl control, const QStyleOptionComplex* option, SubControl part,
                       const QWidget* widget) const override {
    const QRect whole = option->rect;
    const int text = whole.width() - signsWidth(whole.height());
    const int sign = (whole.width() - text) / 2;
    if (control != CC_SpinBox) return QProxyStyle::subControlRect(control, option, part, widget);
    switch (part) {
      case SC_SpinBoxEditField:
        return {whole.x() + margin, whole.y(), text - margin, whole.height()};
      case SC_SpinBoxDown:
        return {whole.x() + text, whole.y(), sign, whole.height()};
      case SC_SpinBoxUp:
        return {whole.x() + text + sign, whole.y(), sign, whole.height()};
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
    const QRect signs = subControlRect(control, option, SC_SpinBoxDown, widget)
                            .united(subControlRect(control, option, SC_SpinBoxUp, widget));
    painter->setRenderHint(QPainter::Antialiasing);
    paintBorder(*painter, fromQt(option->rect), ink, option->state & State_HasFocus);
    paintSigns(*painter, fromQt(signs), ink, field->stepEnabled & QAbstractSpinBox::StepDownEnabled,
               field->stepEnabled & QAbstractSpinBox::StepUpEnabled);
  }

 private:
  static constexpr int margin = 6;
  static int signsWidth(int height) { return 2 * std::max(height, static_cast<int>(leastSignWidth)); }
  static Rect fromQt(const QRect& rect) {
    return {double(rect.x()), double(rect.y()), double(rect.width()), double(rect.height())};
  }
};

/// Tells readers the whole time after each change, and otherwise the part of it that the keys have moved to.
class TimeEdit final : public QTimeEdit {
 public:
  TimeEdit() { lineEdit()->installEventFilter(this); }

  /// Nothing when the text isn't a time.
  void enter(const QString& words) {
    QTime time = QTime::fromString(words.trimmed(), "H:mm");
    if (!time.isValid()) time = locale().toTime(words.trimmed(), displayFormat());
    if (time.isValid()) setTime(time);
  }

 private:
  bool eventFilter(QObject* part, QEvent* event) override {
    if (event->type() == QEvent::MouseButtonRelease) {
      typed_.clear();
      // The toolkit only puts the cursor there, and a digit has no room beside the others.
      if (!lineEdit()->hasSelectedText()) setSelectedSection(currentSection());
    }
    return QTimeEdit::eventFilter(part, event);
  }

  void focusInEvent(QFocusEvent* event) override {
    typed_.clear();
    QTimeEdit::focusInEvent(event);
  }

  void keyPressEvent(QKeyEvent* event) override {
    const QString formerText = text();
    const Section formerSection = currentSection();
    {
      const Silence silence;
      take(*event);
    }
    if (text() != formerText) {
      announce(text().toStdString());
    } else if (currentSection() != formerSection) {
      announce(sectionText(currentSection()).toStdString());
    }
  }

  void take(QKeyEvent& event) {
    if (event.matches(QKeySequence::Paste)) return enter(QGuiApplication::clipboard()->text());
    if (!event.text().isEmpty() && event.text().front().isPrint()) return type(event);
    if (event.key() < Qt::Key_Shift) typed_.clear();  // None of those that are held with others.
    if (event.key() != Qt::Key_Left && event.key() != Qt::Key_Right) return QTimeEdit::keyPressEvent(&event);
    // The toolkit would go from letter to letter, between which no digit fits in.
    const int next = currentSectionIndex() + (event.key() == Qt::Key_Right ? 1 : -1);
    setSelectedSection(sectionAt(std::clamp(next, 0, sectionCount() - 1)));
  }

  void type(QKeyEvent& event) {
    const QChar letter = event.text().front();
    // Whoever begins with a digit means the hour, also where the part of the day comes first.
    if (letter.isDigit() && typed_.isEmpty() && currentSection() == AmPmSection)
      setSelectedSection(HourSection);
    typed_ += letter;
    // The toolkit takes an hour only in its own place, and none beyond 12 where the day has parts.
    const bool isHour = letter == ':';
    const QTime typed = QTime::fromString(typed_, isHour ? "H:" : "HHmm");
    if (typed.isValid()) setTime(inPartOfDay(typed.hour(), isHour ? time().minute() : typed.minute()));
    if (isHour) return setSelectedSection(MinuteSection);
    if (typed.isValid()) return;
    if (currentSection() == AmPmSection) return choosePartOfDay(letter);
    QTimeEdit::keyPressEvent(&event);
  }

  /// The one that is shown, unless the hour tells another.
  QTime inPartOfDay(int hour, int minute) const {
    const bool isOpen = displayedSections() & AmPmSection && hour >= 1 && hour <= 12;
    return {isOpen ? hour % 12 + (time().hour() >= 12 ? 12 : 0) : hour, minute};
  }

  /// The toolkit would wait for the whole word, and forget a part of it.
  void choosePartOfDay(QChar letter) {
    const bool isMorning = locale().amText().startsWith(letter, Qt::CaseInsensitive);
    const bool isAfternoon = locale().pmText().startsWith(letter, Qt::CaseInsensitive);
    if (isMorning != isAfternoon && isAfternoon != (time().hour() >= 12)) stepBy(isAfternoon ? 1 : -1);
  }

  QString typed_;  ///< Since people last went somewhere in the field.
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
    // The toolkit forgets what was being typed with each of these.
    if (edit.locale() != locale) edit.setLocale(locale);
    // The toolkit knows parts of the day only as morning and afternoon.
    const QString format = locale.timeFormat(QLocale::ShortFormat).replace("B", "AP");
    if (edit.displayFormat() != format) edit.setDisplayFormat(format);
    edit.setFont(toolkitFont(node.value(fontKey), node.value(Environment::language)));
  }

  QWidget* create(Node& node) const override {
    auto* edit = new TimeEdit;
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
    auto& edit = static_cast<TimeEdit&>(widget);
    Semantics field = {.role = Role::textField, .label = label_, .value = edit.text().toStdString()};
    field.type = [&edit](const std::string& text) { edit.enter(QString::fromStdString(text)); };
    field.step = [&edit](int steps) { edit.stepBy(steps); };
    return field;
  }

  std::string label_;
  Binding<TimeOfDay> time_;
};

/// Drawn by us, like buttons: the toolkit has only a field with a number in it.
class StepperElement final : public Element {
 public:
  explicit StepperElement(Stepper stepper) : stepper_(std::move(stepper)) {}

  Difference update(Node& node, const Element* previous) const override {
    return differenceByFont(node, previous, Difference::look);
  }
  Arrangement arrange(Node& node, const ProposedSize&) const override {
    const double height = std::max(leastSignWidth, std::round(node.value(fontKey).size * 1.9));
    return {{{2 * height, height}}};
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
    const Holding* holding = node.existingData<Holding>();
    if (canMove && holding && holding->isHovered)
      painter.fillPath(toQt(Outline().addRoundedRect(room, 6)), toQt(ink.withOpacity(0.1)));
    paintBorder(painter, room, ink);
    paintSigns(painter, room, ink, canMove && value > stepper_.least, canMove && value < stepper_.most);
    painter.setRenderHint(QPainter::Antialiasing, false);
    if (node.tree().interaction().focused() == &node) FocusRing::paint(node, painting);
  }

  bool takesPointer(const Node&, Point) const override { return true; }
  void pointer(Node& node, const PointerEvent& event) const override {
    Holding& holding = node.data<Holding>();
    if (event.kind == PointerEvent::Kind::move) return;
    holding.steps = 0;
    ++holding.press;
    if (event.kind != PointerEvent::Kind::down) return;
    if (takesFocus(node)) node.tree().interaction().focus(&node);
    holding.steps = event.position.x < node.bounds().center().x ? -1 : 1;
    constexpr double beforeRepeating = 0.4;
    stepWhileHeld(node, holding.press, beforeRepeating);
  }
  bool wantsHover() const override { return true; }
  void hover(Node& node, bool isInside) const override {
    node.data<Holding>().isHovered = isInside;
    node.lookChanged();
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
    stepper.range = {stepper_.value.get(), stepper_.least, stepper_.most, stepper_.step};
    stepper.value = std::to_string(stepper.range->value);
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
  struct Holding {
    bool isHovered = false;
    int steps = 0;  ///< Of the sign that is held, 0 for none.
    std::uint64_t press = 0;
  };

  static void stepWhileHeld(Node& node, std::uint64_t press, double pause) {
    const Holding& holding = node.data<Holding>();
    if (holding.press != press || holding.steps == 0) return;
    static_cast<const StepperElement&>(node.element()).move(node, holding.steps);
    Clock::callAfter(pause, [life = node.life(), press] {
      MainQueue::post([life, press] {
        constexpr double betweenSteps = 0.07;
        if (const auto node = life.lock()) stepWhileHeld(**node, press, betweenSteps);
      });
    });
  }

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
