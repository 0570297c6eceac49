#include "views/toolkit/ScreenReader.h"

#include <QAccessibleWidget>
#include <QApplication>
#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusVariant>
#include <QTimer>
#include <algorithm>

#include "views/toolkit/ViewWidget.h"
#include "views/tree/Painting.h"

namespace views {

namespace {

QAccessible::Role toolkitRole(const Semantics& element) {
  if (element.isHeader) return QAccessible::Heading;
  switch (element.role) {
    case Role::text:
      return QAccessible::StaticText;
    case Role::button:
      return QAccessible::Button;
    case Role::menuButton:
      return QAccessible::ButtonMenu;
    case Role::checkBox:
      return QAccessible::CheckBox;
    case Role::radioButton:
      return QAccessible::RadioButton;
    case Role::textField:
      return QAccessible::EditableText;
    case Role::stepper:
      return QAccessible::SpinBox;
    case Role::image:
      return QAccessible::Graphic;
    case Role::group:
      return QAccessible::Grouping;
    case Role::list:
      return QAccessible::List;
    case Role::listItem:
      return QAccessible::ListItem;
    case Role::scrollArea:
      return QAccessible::Pane;
    case Role::dialog:
      return QAccessible::Dialog;
  }
  return QAccessible::NoRole;
}

/// The value is no part of the interfaces that buttons have, so it is read with the hint.
std::string descriptionOf(const Semantics& element) {
  if (element.value.empty() || element.isExpanded || element.range) return element.hint;
  return element.value + (element.hint.empty() ? "" : ". ") + element.hint;
}

int indexIn(const QAccessibleInterface& parent, const QAccessibleInterface* child) {
  for (int index = 0; index < parent.childCount(); ++index) {
    if (parent.child(index) == child) return index;
  }
  return -1;
}

/// The child that people see at a place of the screen; later ones lie above earlier ones.
QAccessibleInterface* topmostAt(const QAccessibleInterface& parent, int x, int y) {
  for (int index = parent.childCount() - 1; index >= 0; --index) {
    if (QAccessibleInterface* child = parent.child(index); child->rect().contains(x, y)) return child;
  }
  return nullptr;
}

/// One element, found again by its node each time it is asked: the tree may have changed meanwhile.
class ElementInterface final : public QAccessibleInterface,
                               public QAccessibleActionInterface,
                               public QAccessibleValueInterface {
 public:
  ElementInterface(ScreenReader& reader, std::uint64_t node) : reader_(reader), node_(node) {}

  bool isValid() const override { return element() != nullptr; }
  QObject* object() const override { return nullptr; }
  QWindow* window() const override { return reader_.widget().window()->windowHandle(); }

  QAccessibleInterface* parent() const override {
    const Semantics* outer = reader_.parentOf(node_);
    return outer ? reader_.interfaceOf(*outer) : QAccessible::queryAccessibleInterface(&reader_.widget());
  }
  int childCount() const override { return element() ? static_cast<int>(element()->children.size()) : 0; }
  QAccessibleInterface* child(int index) const override {
    if (index < 0 || index >= childCount()) return nullptr;
    return reader_.interfaceOf(element()->children[static_cast<size_t>(index)]);
  }
  int indexOfChild(const QAccessibleInterface* other) const override { return indexIn(*this, other); }
  QAccessibleInterface* childAt(int x, int y) const override { return topmostAt(*this, x, y); }

  QString text(QAccessible::Text kind) const override {
    if (!element()) return {};
    switch (kind) {
      case QAccessible::Name:
        return QString::fromStdString(element()->label);
      case QAccessible::Value:
        return QString::fromStdString(element()->value);
      case QAccessible::Description:
        return QString::fromStdString(descriptionOf(*element()));
      default:
        return {};
    }
  }
  void setText(QAccessible::Text kind, const QString& text) override {
    if (kind == QAccessible::Value && element() && element()->type) element()->type(text.toStdString());
  }
  QRect rect() const override {
    if (!element()) return {};
    const QRect place = toQt(element()->bounds).toAlignedRect();
    return {reader_.widget().mapToGlobal(place.topLeft()), place.size()};
  }
  QAccessible::Role role() const override {
    return element() ? toolkitRole(*element()) : QAccessible::NoRole;
  }
  QAccessible::State state() const override {
    QAccessible::State state;
    const Semantics* shown = element();
    if (!shown) {
      state.invalid = true;
      return state;
    }
    state.disabled = !shown->isEnabled;
    state.focusable = shown->takesFocus;
    state.focused = shown->isFocused;
    state.selectable = shown->isSelected || shown->role == Role::listItem;
    state.selected = shown->isSelected;
    state.checkable = shown->isOn.has_value();
    state.checked = shown->isOn.value_or(false) && !shown->isMixed;
    state.checkStateMixed = shown->isMixed;
    state.expandable = shown->isExpanded.has_value();
    state.expanded = shown->isExpanded.value_or(false);
    state.collapsed = shown->isExpanded && !*shown->isExpanded;
    state.modal = shown->role == Role::dialog;
    state.hasPopup = shown->role == Role::menuButton;
    return state;
  }

  void* interface_cast(QAccessible::InterfaceType type) override {
    if (type == QAccessible::ValueInterface && element() && element()->range)
      return static_cast<QAccessibleValueInterface*>(this);
    return type == QAccessible::ActionInterface ? static_cast<QAccessibleActionInterface*>(this) : nullptr;
  }

  QVariant currentValue() const override { return range().value; }
  QVariant minimumValue() const override { return range().least; }
  QVariant maximumValue() const override { return range().most; }
  QVariant minimumStepSize() const override { return range().step; }
  void setCurrentValue(const QVariant& value) override {
    if (element()) element()->step((value.toInt() - range().value) / range().step);
  }

  QStringList actionNames() const override {
    QStringList names;
    if (!element()) return names;
    if (element()->press) names << pressAction();
    if (element()->step) names << increaseAction() << decreaseAction();
    for (const auto& action : element()->actions) names << QString::fromStdString(action.name);
    return names;
  }
  /// In a turn of its own: it may open a panel, and whoever pressed would wait until that is answered.
  void doAction(const QString& name) override {
    QTimer::singleShot(0, &reader_.widget(),
                       [&reader = reader_, node = node_, name] { act(reader, node, name); });
  }
  QStringList keyBindingsForAction(const QString&) const override { return {}; }

 private:
  static void act(ScreenReader& reader, std::uint64_t node, const QString& name) {
    const Semantics* element = reader.find(node);
    if (!element) return;
    const Semantics shown = *element;  // The action may change the tree.
    if (name == pressAction() && shown.press) return shown.press();
    if (name == increaseAction() && shown.step) return shown.step(1);
    if (name == decreaseAction() && shown.step) return shown.step(-1);
    for (const auto& action : shown.actions) {
      if (QString::fromStdString(action.name) == name) return action.run();
    }
  }

  const Semantics* element() const { return reader_.find(node_); }
  Semantics::Range range() const {
    return element() ? element()->range.value_or(Semantics::Range()) : Semantics::Range();
  }

  ScreenReader& reader_;
  std::uint64_t node_;  ///< Its number.
};

class WindowInterface final : public QAccessibleWidget {
 public:
  explicit WindowInterface(ViewWidget& widget)
      : QAccessibleWidget(&widget, QAccessible::Client), reader_(widget.reader()) {}

  int childCount() const override { return static_cast<int>(reader_.elements().size()); }
  QAccessibleInterface* child(int index) const override {
    if (index < 0 || index >= childCount()) return nullptr;
    return reader_.interfaceOf(reader_.elements()[static_cast<size_t>(index)]);
  }
  /// The toolkit's own widgets call the window their parent, however deep they stand in it. Readers take what
  /// has no index for dead, and are silent about it.
  int indexOfChild(const QAccessibleInterface* other) const override {
    const auto& elements = reader_.elements();
    const auto found = std::ranges::find_if(
        elements, [&](const Semantics& element) { return holds(element, other->object()); });
    return found == elements.end() ? indexIn(*this, other) : static_cast<int>(found - elements.begin());
  }
  QAccessibleInterface* childAt(int x, int y) const override { return topmostAt(*this, x, y); }
  QAccessibleInterface* focusChild() const override {
    const Semantics* focused = reader_.focused();
    return focused ? reader_.interfaceOf(*focused) : nullptr;
  }

 private:
  static bool holds(const Semantics& element, const QObject* widget) {
    if (!widget) return false;
    return element.widget == widget || std::ranges::any_of(element.children, [&](const Semantics& child) {
             return holds(child, widget);
           });
  }

  ScreenReader& reader_;
};

/// A piece of news. Readers say whatever shows up with this role; nobody finds it among the elements.
class Notice final : public QAccessibleInterface {
 public:
  Notice(ScreenReader& reader, const std::string& text)
      : reader_(reader), text_(QString::fromStdString(text)) {}

  bool isValid() const override { return true; }
  QObject* object() const override { return nullptr; }
  QWindow* window() const override { return reader_.widget().window()->windowHandle(); }
  QAccessibleInterface* parent() const override {
    return QAccessible::queryAccessibleInterface(&reader_.widget());
  }
  int childCount() const override { return 0; }
  QAccessibleInterface* child(int) const override { return nullptr; }
  QAccessibleInterface* childAt(int, int) const override { return nullptr; }
  int indexOfChild(const QAccessibleInterface*) const override { return -1; }
  QString text(QAccessible::Text kind) const override {
    return kind == QAccessible::Name ? text_ : QString();
  }
  void setText(QAccessible::Text, const QString&) override {}
  QRect rect() const override { return {}; }
  QAccessible::Role role() const override { return QAccessible::Notification; }
  QAccessible::State state() const override { return {}; }

 private:
  ScreenReader& reader_;
  QString text_;
};

QAccessibleInterface* makeInterface(const QString&, QObject* object) {
  if (auto* widget = dynamic_cast<ViewWidget*>(object)) return new WindowInterface(*widget);
  // Our own windows, which hold such a widget, are plain ones to the toolkit. It would call them fillers,
  // whose titles no reader says.
  auto* widget = dynamic_cast<QWidget*>(object);
  const bool isOwnWindow = widget && widget->isWindow() && widget->metaObject() == &QWidget::staticMetaObject;
  return isOwnWindow ? new QAccessibleWidget(widget, QAccessible::Window) : nullptr;
}

}  // namespace

void ScreenReader::install() {
  static const bool isInstalled = (QAccessible::installFactory(makeInterface), true);
  (void)isInstalled;
}

ScreenReader::~ScreenReader() {
  for (const auto& [node, id] : interfaces_) QAccessible::deleteAccessibleInterface(id);
  for (const QAccessible::Id id : notices_) QAccessible::deleteAccessibleInterface(id);
}

const std::vector<Semantics>& ScreenReader::elements() {
  refresh();
  return elements_;
}

void ScreenReader::refresh() {
  ViewTree& tree = widget_.tree();
  if (std::exchange(seenTurn_, tree.turn()) == tree.turn()) return;
  elements_ = semanticsOf(tree.modal() ? *tree.modal() : tree.root());
  places_.clear();
  list(elements_, nullptr);
  std::erase_if(interfaces_, [&](const auto& entry) {
    if (places_.contains(entry.first)) return false;
    QAccessible::deleteAccessibleInterface(entry.second);
    return true;
  });
}

void ScreenReader::list(const std::vector<Semantics>& elements, const Semantics* parent) {
  for (const Semantics& element : elements) {
    places_.emplace(element.node->number(), Place{&element, parent});
    list(element.children, &element);
  }
}

const Semantics* ScreenReader::find(std::uint64_t node) {
  refresh();
  const auto place = places_.find(node);
  return place == places_.end() ? nullptr : place->second.element;
}

const Semantics* ScreenReader::parentOf(std::uint64_t node) {
  refresh();
  const auto place = places_.find(node);
  return place == places_.end() ? nullptr : place->second.parent;
}

QAccessibleInterface* ScreenReader::interfaceOf(const Semantics& element) {
  if (element.widget) return QAccessible::queryAccessibleInterface(element.widget);
  auto [known, isNew] = interfaces_.try_emplace(element.node->number());
  if (isNew)
    known->second =
        QAccessible::registerAccessibleInterface(new ElementInterface(*this, element.node->number()));
  return QAccessible::accessibleInterface(known->second);
}

const Semantics* ScreenReader::focused() {
  // The row of a list counts, not the list.
  const std::function<const Semantics*(const std::vector<Semantics>&)> innermost =
      [&](const std::vector<Semantics>& elements) -> const Semantics* {
    for (const Semantics& element : elements) {
      if (const Semantics* inside = innermost(element.children)) return inside;
      if (element.isFocused) return &element;
    }
    return nullptr;
  };
  return innermost(elements());
}

ScreenReader::Told ScreenReader::toldOf(const Semantics& element) {
  Told told = {.label = element.label, .description = descriptionOf(element), .range = element.range};
  told.states["selected"] = element.isSelected;
  told.states["enabled"] = told.states["sensitive"] = element.isEnabled;
  told.states["checked"] = element.isOn.value_or(false) && !element.isMixed;
  told.states["indeterminate"] = element.isMixed;
  told.states["expanded"] = element.isExpanded.value_or(false);
  told.states["collapsed"] = !element.isExpanded.value_or(true);
  return told;
}

void ScreenReader::tellChange(const Semantics& element, const Told& before, const Told& now) {
  QAccessibleInterface* source = interfaceOf(element);
  // The toolkit sends the element in place of its new words, and nobody says them.
  const auto tell = [&](const char* property, const std::string& words) {
    signal(*source, "PropertyChange", property, 0, QString::fromStdString(words));
  };
  if (before.label != now.label) tell("accessible-name", now.label);
  if (before.description != now.description) tell("accessible-description", now.description);
  if (before.range != now.range && now.range) {
    QAccessibleValueChangeEvent event(source, now.range->value);
    QAccessible::updateAccessibility(&event);
  }
  for (const auto& [name, isSet] : now.states) {
    // The toolkit passes only some of the states on.
    if (before.states.at(name) != isSet) signal(*source, "StateChanged", name, isSet, 0);
  }
}

void ScreenReader::treeChanged() {
  if (!QAccessible::isActive()) return;
  refresh();
  const auto before = std::exchange(told_, {});
  for (const auto& [node, place] : places_) {
    if (place.element->widget) continue;
    const Told& now = told_[node] = toldOf(*place.element);
    const auto known = before.find(node);
    if (known != before.end() && known->second != now) tellChange(*place.element, known->second, now);
  }
  // A panel without any control is heard all the same.
  const Semantics* focused = this->focused();
  const Node* attended = focused ? focused->node : widget_.tree().modal();
  const std::uint64_t number = attended ? attended->number() : 0;
  if (std::exchange(attended_, number) != number && attended) moveTo(*attended);
}

void ScreenReader::moveTo(const Node& node) {
  if (!QAccessible::isActive()) return;
  const std::function<const Semantics*(const std::vector<Semantics>&)> first =
      [&](const std::vector<Semantics>& elements) -> const Semantics* {
    for (const Semantics& element : elements) {
      for (const Node* outer = element.node; outer; outer = outer->parent()) {
        if (outer == &node) return &element;
      }
      if (const Semantics* found = first(element.children)) return found;
    }
    return nullptr;
  };
  const Semantics* element = first(this->elements());
  if (!element || element->widget) return;
  QAccessibleEvent event(interfaceOf(*element), QAccessible::Focus);
  QAccessible::updateAccessibility(&event);
}

void ScreenReader::say(const std::string& text) {
  constexpr size_t mostRemembered = 16;
  if (said_.size() == mostRemembered) said_.erase(said_.begin());
  said_.push_back(text);
  if (!QAccessible::isActive()) return;
  // A reader asks for the text a moment later, so the notice stays until many others have come.
  if (notices_.size() == mostRemembered) {
    QAccessible::deleteAccessibleInterface(notices_.front());
    notices_.erase(notices_.begin());
  }
  notices_.push_back(QAccessible::registerAccessibleInterface(new Notice(*this, text)));
  signal(*QAccessible::accessibleInterface(notices_.back()), "StateChanged", "showing", 1, 0);
}

/// For what the toolkit can't say yet. It goes out on the toolkit's own connection to the accessibility bus,
/// in its name.
void ScreenReader::signal(QAccessibleInterface& source, const char* name, const std::string& detail,
                          int value, const QVariant& content) {
  QDBusConnection bus("a11y");
  if (!bus.isConnected()) return;
  QDBusMessage message = QDBusMessage::createSignal(
      "/org/a11y/atspi/accessible/" + QString::number(QAccessible::uniqueId(&source)),
      "org.a11y.atspi.Event.Object", name);
  message << QString::fromStdString(detail) << value << 0 << QVariant::fromValue(QDBusVariant(content))
          << QVariantMap();
  bus.send(message);
}

}  // namespace views

void announce(const std::string& text) {
  ViewWidget* front = nullptr;
  for (QWidget* window : QApplication::topLevelWidgets()) {
    if (!window->isVisible()) continue;
    auto* shown = dynamic_cast<ViewWidget*>(window);
    for (QObject* child : window->findChildren<QWidget*>()) {
      if (!shown) shown = dynamic_cast<ViewWidget*>(child);
    }
    if (shown && (!front || window->isActiveWindow())) front = shown;
  }
  if (front) front->reader().say(text);
}
