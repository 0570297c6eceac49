#include "views/ViewDriver.h"

#include <QAccessible>
#include <QApplication>
#include <QKeySequence>
#include <QMenu>
#include <QMouseEvent>
#include <QPointingDevice>
#include <QScreen>
#include <QTouchEvent>
#include <QWheelEvent>
#include <stdexcept>

#include "foundation/Clock.h"
#include "foundation/MainQueue.h"
#include "views/toolkit/ViewWidget.h"
#include "views/tree/Painting.h"
#include "views/tree/Pixels.h"

namespace {

void startToolkit() {
  if (QCoreApplication::instance()) return;
  if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
  static int count = 1;
  static char name[] = "test";
  static char* arguments[] = {name, nullptr};
  // Never destroyed: static objects of the toolkit that it needs may be gone before it.
  new QApplication(count, arguments);
}

QWidget& widgetAt(QWidget& window, const QPointF& at) {
  QWidget* child = window.childAt(at.toPoint());
  return child ? *child : window;
}

/// The left button, over whatever lies there.
void sendMouse(QWidget& window, QEvent::Type type, Point position, std::uint64_t time = 0) {
  const QPointF at(position.x, position.y);
  QWidget& target = widgetAt(window, at);
  const bool isPress = type == QEvent::MouseButtonPress;
  // The toolkit moves the focus only for events from outside.
  if (isPress && target.focusPolicy() & Qt::ClickFocus) target.setFocus(Qt::MouseFocusReason);
  QMouseEvent event(type, target.mapFrom(&window, at), window.mapToGlobal(at),
                    type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton,
                    isPress ? Qt::LeftButton : Qt::NoButton, Qt::NoModifier);
  event.setTimestamp(time);
  QCoreApplication::sendEvent(&target, &event);
}

/// One finger. The toolkit offers what it comes down on to the widget there first.
void sendTouch(QWidget& window, QEvent::Type type, const QPointF& at, std::uint64_t time) {
  static const QPointingDevice& screen =
      *new QPointingDevice("test", 1, QInputDevice::DeviceType::TouchScreen,
                           QPointingDevice::PointerType::Finger, QInputDevice::Capability::Position, 1, 0);
  const auto state = type == QEvent::TouchBegin ? QEventPoint::Pressed
                     : type == QEvent::TouchEnd ? QEventPoint::Released
                                                : QEventPoint::Updated;
  QTouchEvent event(type, &screen, Qt::NoModifier, {QEventPoint(1, state, at, window.mapToGlobal(at))});
  event.setTimestamp(time);
  QCoreApplication::sendEvent(type == QEvent::TouchBegin ? &widgetAt(window, at) : &window, &event);
}

const char* nameOf(views::Role role) {
  using views::Role;
  switch (role) {
    case Role::text:
      return "text";
    case Role::button:
      return "button";
    case Role::menuButton:
      return "menu button";
    case Role::checkBox:
      return "check box";
    case Role::radioButton:
      return "radio button";
    case Role::textField:
      return "text field";
    case Role::stepper:
      return "stepper";
    case Role::image:
      return "image";
    case Role::group:
      return "group";
    case Role::list:
      return "list";
    case Role::listItem:
      return "list item";
    case Role::scrollArea:
      return "scroll area";
    case Role::dialog:
      return "dialog";
  }
  return "";
}

void write(const std::vector<views::Semantics>& elements, const std::string& indent, std::string& lines) {
  for (const views::Semantics& element : elements) {
    lines += indent + nameOf(element.role) + " \"" + element.label + "\"";
    if (!element.value.empty()) lines += " = \"" + element.value + "\"";
    if (element.isHeader) lines += " header";
    if (element.isOn) lines += element.isMixed ? " mixed" : *element.isOn ? " on" : " off";
    if (element.isExpanded) lines += *element.isExpanded ? " expanded" : " collapsed";
    if (element.isSelected) lines += " selected";
    if (!element.isEnabled) lines += " disabled";
    if (element.isFocused) lines += " focused";
    lines += "\n";
    write(element.children, indent + "  ", lines);
  }
}

const views::Semantics* findIn(const std::vector<views::Semantics>& elements,
                               const std::function<bool(const views::Semantics&)>& isWanted) {
  for (const views::Semantics& element : elements) {
    if (isWanted(element)) return &element;
    if (const auto* found = findIn(element.children, isWanted)) return found;
  }
  return nullptr;
}

std::string titleOf(const QAction& action) {
  return action.text().replace("&&", "&").toStdString();
}

}  // namespace

ViewDriver::ViewDriver(View view, Size size) {
  startToolkit();
  widget_ = std::make_unique<ViewWidget>(std::move(view));
  widget_->resize(static_cast<int>(size.width), static_cast<int>(size.height));
  widget_->show();
  widget_->activateWindow();  // Real keys reach it even on a display without a window manager.
  settle();
}

ViewDriver::~ViewDriver() = default;

void ViewDriver::settle() {
  MainQueue::run();
  QCoreApplication::sendPostedEvents();
  QCoreApplication::processEvents();
  MainQueue::run();
}

void ViewDriver::setValue(const void* key, const views::AnyValue& value) {
  widget_->setValue(key, value);
  settle();
}

void ViewDriver::show(View view) {
  widget_->show(std::move(view));
  settle();
}

void ViewDriver::resize(Size size) {
  widget_->resize(static_cast<int>(size.width), static_cast<int>(size.height));
  settle();
}

void ViewDriver::fitHeight() {
  const double width = widget_->width();
  resize({width, widget_->sizeFor({width, std::nullopt}).height});
}

void ViewDriver::setShown(bool isShown) {
  widget_->setVisible(isShown);
  settle();
}

std::vector<views::Semantics> ViewDriver::elements() {
  settle();
  return semanticsOf(widget_->tree().modal() ? *widget_->tree().modal() : widget_->tree().root());
}

void ViewDriver::fail(const std::string& what, const Line& line) {
  throw std::runtime_error(std::string(line.file_name()) + ":" + std::to_string(line.line()) + ": " + what
                           + ". There is:\n" + readOut());
}

views::Semantics ViewDriver::find(std::string_view label, Line line) {
  const auto all = elements();
  const auto* found = findIn(all, [&](const views::Semantics& element) { return element.label == label; });
  if (!found) fail("Nothing is called \"" + std::string(label) + "\"", line);
  return *found;
}

bool ViewDriver::has(std::string_view label) {
  return findIn(elements(), [&](const views::Semantics& element) { return element.label == label; });
}

std::string ViewDriver::readOut() {
  std::string lines;
  write(elements(), "", lines);
  return lines;
}

std::string ViewDriver::focused() {
  const auto all = elements();
  const auto* found = findIn(all, [](const views::Semantics& element) { return element.isFocused; });
  return found ? found->label : "";
}

std::vector<std::string> ViewDriver::announced() {
  settle();
  return widget_->reader().said();
}

std::string ViewDriver::readOutByToolkit() {
  settle();
  std::string lines;
  const std::function<void(QAccessibleInterface*, const std::string&)> write =
      [&](QAccessibleInterface* element, const std::string& indent) {
        for (int index = 0; index < element->childCount(); ++index) {
          QAccessibleInterface* child = element->child(index);
          if (child->parent() != element) throw std::logic_error("An element doesn't know its parent");
          lines += indent + "\"" + child->text(QAccessible::Name).toStdString() + "\"";
          const QAccessible::State state = child->state();
          if (state.checkable) lines += state.checkStateMixed ? " mixed" : state.checked ? " on" : " off";
          if (state.expandable) lines += state.expanded ? " expanded" : " collapsed";
          if (state.selected) lines += " selected";
          if (state.disabled) lines += " disabled";
          lines += "\n";
          write(child, indent + "  ");
        }
      };
  write(QAccessible::queryAccessibleInterface(widget_.get()), "");
  return lines;
}

std::string ViewDriver::tooltip(std::string_view label, Line line) {
  const views::Node* node =
      widget_->tree().interaction().withTooltip(findInSight(label, line).bounds.center());
  return node ? *node->element().tooltip() : "";
}

// Pointer

views::Semantics ViewDriver::findInSight(std::string_view label, const Line& line) {
  const views::Semantics element = find(label, line);
  if (element.node->clip().contains(element.bounds.center())) return element;
  widget_->tree().reveal(*element.node);
  return find(label, line);
}

void ViewDriver::press(std::string_view label, Line line) {
  const views::Semantics element = findInSight(label, line);
  if (!element.isEnabled) fail("\"" + std::string(label) + "\" is disabled", line);
  if (element.node->value(views::takesPressesKey).value_or(true)) return press(element.bounds.center());
  element.press();  // As a screen reader, which needn't wait.
  settle();
}

void ViewDriver::press(Point position) {
  lookFirst();
  click(position);
  settle();
}

void ViewDriver::pressTwice(Point position, const std::function<void()>& pause) {
  lookFirst();
  click(position, ++time_);
  const std::uint64_t start = Clock::uptime();
  pause();
  constexpr std::uint64_t millisecond = 1'000'000;
  click(position, time_ += (Clock::uptime() - start) / millisecond);  // However long the program took.
  settle();
}

void ViewDriver::lookFirst() {
  widget_->tree().interaction().haste().isOver();
}

void ViewDriver::click(Point position, std::uint64_t time) {
  for (const auto type : {QEvent::MouseMove, QEvent::MouseButtonPress, QEvent::MouseButtonRelease})
    sendMouse(*widget_, type, position, time);
}

void ViewDriver::hold(Point position) {
  lookFirst();
  sendMouse(*widget_, QEvent::MouseButtonPress, position);
  settle();
}

void ViewDriver::letGo() {
  sendMouse(*widget_, QEvent::MouseButtonRelease, {});
  settle();
}

void ViewDriver::tap(std::string_view label, Line line) {
  touch(findInSight(label, line).bounds.center(), 0);
}

void ViewDriver::swipe(std::string_view label, double distance, Line line) {
  touch(findInSight(label, line).bounds.center(), distance);
}

void ViewDriver::touch(Point from, double distance) {
  lookFirst();
  const QPointF start(from.x, from.y), end = start - QPointF(0, distance);
  // Who holds still before lifting the finger lets nothing glide on.
  sendTouch(*widget_, QEvent::TouchBegin, start, time_ += 100);
  for (const QPointF& at : {start, (start + end) / 2, end, end})
    sendTouch(*widget_, QEvent::TouchUpdate, at, time_ += 100);
  sendTouch(*widget_, QEvent::TouchEnd, end, time_ += 100);
  settle();
}

void ViewDriver::leave() {
  widget_->tree().interaction().pointerLeft();
  settle();
}

void ViewDriver::hover(std::string_view label, Line line) {
  const QPointF at = views::toQt(find(label, line).bounds).center();
  QMouseEvent event(QEvent::MouseMove, at, widget_->mapToGlobal(at), Qt::NoButton, Qt::NoButton,
                    Qt::NoModifier);
  QCoreApplication::sendEvent(widget_.get(), &event);
  settle();
}

void ViewDriver::scroll(std::string_view label, double distance, Line line) {
  const QPointF at = views::toQt(find(label, line).bounds).center();
  bool isDone = false;
  // The toolkit hands on only what comes from outside.
  for (QWidget* target = &widgetAt(*widget_, at); target && !isDone; target = target->parentWidget()) {
    QWheelEvent event(target->mapFrom(widget_.get(), at), widget_->mapToGlobal(at),
                      QPoint(0, static_cast<int>(-distance)), {}, Qt::NoButton, Qt::NoModifier,
                      Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(target, &event);
    isDone = event.isAccepted();
  }
  settle();
}

// Keys

void ViewDriver::key(std::string_view keys, Line line) {
  lookFirst();
  keyAtOnce(keys, line);
}

void ViewDriver::keyTwice(std::string_view keys, Line line) {
  key(keys, line);
  keyAtOnce(keys, line);
}

void ViewDriver::hold(std::string_view keys, Line line) {
  keyAtOnce(keys, line, 3);
}

void ViewDriver::keyAtOnce(std::string_view keys, const Line& line, int repetitions) {
  settle();
  const QKeySequence sequence(QString::fromUtf8(keys.data(), static_cast<qsizetype>(keys.size())));
  if (sequence.isEmpty()) fail("There is no key \"" + std::string(keys) + "\"", line);
  const QKeyCombination combination = sequence[0];
  QWidget* target = widget_->focusWidget() ? widget_->focusWidget() : widget_.get();
  const QString text = combination.keyboardModifiers() == Qt::NoModifier && combination.key() < 0x100
                           ? QString(QChar(combination.key())).toLower()
                           : QString();
  ++time_;
  for (int press = 0; press <= repetitions; ++press) {
    for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease}) {
      QKeyEvent event(type, combination.key(), combination.keyboardModifiers(), text);
      // A repetition begins when the one before it ends.
      event.setTimestamp(type == QEvent::KeyPress ? time_ : ++time_);
      QCoreApplication::sendEvent(target, &event);
    }
  }
  settle();
}

void ViewDriver::type(std::string_view label, std::string_view text, Line line) {
  const views::Semantics field = find(label, line);
  if (!field.type) fail("\"" + std::string(label) + "\" takes no text", line);
  field.type(std::string(text));
  settle();
}

void ViewDriver::openMenu(std::string_view label, Line line) {
  const QPoint at = views::toQt(findInSight(label, line).bounds).center().toPoint();
  QContextMenuEvent event(QContextMenuEvent::Mouse, at, widget_->mapToGlobal(at));
  QCoreApplication::sendEvent(widget_.get(), &event);
  settle();
}

const QMenu& ViewDriver::openedMenu(const Line& line) {
  settle();
  const auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
  if (!menu) fail("No menu is open", line);
  return *menu;
}

std::vector<std::string> ViewDriver::menuItems(Line line) {
  std::vector<std::string> titles;
  for (const QAction* action : openedMenu(line).actions()) titles.push_back(titleOf(*action));
  return titles;
}

void ViewDriver::choose(std::string_view item, Line line) {
  const QMenu& menu = openedMenu(line);
  for (QAction* action : menu.actions()) {
    if (titleOf(*action) != item) continue;
    const_cast<QMenu&>(menu).close();
    action->trigger();
    return settle();
  }
  fail("The menu has no item \"" + std::string(item) + "\"", line);
}

void ViewDriver::act(std::string_view label, std::string_view action, Line line) {
  for (const Accessibility::Action& candidate : find(label, line).actions) {
    if (candidate.name != action) continue;
    candidate.run();
    return settle();
  }
  fail("\"" + std::string(label) + "\" has no action \"" + std::string(action) + "\"", line);
}

// Pictures

Image ViewDriver::picture(double scale) {
  settle();
  auto pixels = std::make_shared<Image::Pixels>();
  pixels->image = QImage((QSizeF(widget_->size()) * scale).toSize(), QImage::Format_ARGB32_Premultiplied);
  pixels->image.setDevicePixelRatio(scale);
  pixels->image.fill(Qt::white);
  widget_->render(&pixels->image);
  return Image(std::move(pixels));
}

Image ViewDriver::screen() {
  settle();
  auto pixels = std::make_shared<Image::Pixels>();
  pixels->image = widget_->screen()->grabWindow(widget_->winId()).toImage();
  return Image(std::move(pixels));
}

void ViewDriver::savePicture(const std::string& file, double scale) {
  picture(scale).pixels().image.save(QString::fromStdString(file));
}
