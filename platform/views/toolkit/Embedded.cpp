#include "views/toolkit/Embedded.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QMouseEvent>

#include "views/toolkit/InputEvents.h"
#include "views/tree/FocusRing.h"
#include "views/tree/Painting.h"
#include "views/tree/ViewTree.h"

namespace views {

namespace {

/// Tells the tree when the widget gets the focus, and takes Tab from it. The widget stands a little longer
/// than its view.
class FocusWatcher final : public QObject {
 public:
  FocusWatcher(QWidget& widget, Node& node) : QObject(&widget), node_(node.life()) {
    widget.installEventFilter(this);
    widget.setFocusPolicy(Qt::StrongFocus);  // Some would take the focus from the wheel, too.
  }

  bool eventFilter(QObject*, QEvent* event) override {
    const auto life = node_.lock();
    if (!life) return false;
    Node* node = *life;
    Interaction& interaction = node->tree().interaction();
    if (event->type() == QEvent::FocusIn) interaction.focus(node);
    if (event->type() == QEvent::FocusOut && interaction.focused() == node) {
      const auto reason = static_cast<QFocusEvent*>(event)->reason();
      // A menu or another window only borrows the focus, and a disabled field gets it back.
      if (reason != Qt::PopupFocusReason && reason != Qt::ActiveWindowFocusReason && isEnabled(*node))
        interaction.focus(nullptr);
    }
    if (event->type() == QEvent::Wheel) {
      // Scrolling the page past a field isn't meant to change what is in it.
      event->ignore();
      return true;
    }
    if (!isKeyEvent(*event)) return false;
    if (interaction.swallows(keyEvent(*static_cast<QKeyEvent*>(event)))) {
      event->accept();
      return true;
    }
    if (event->type() != QEvent::KeyPress) return false;
    const int key = static_cast<QKeyEvent*>(event)->key();
    if (key != Qt::Key_Tab && key != Qt::Key_Backtab) return false;
    interaction.moveFocus(key == Qt::Key_Tab);
    return true;
  }

 private:
  std::weak_ptr<Node*> node_;
};

/// The widget alone, without a ground.
QPixmap pictureOf(QWidget& widget) {
  const qreal scale = widget.devicePixelRatio();
  QPixmap picture(widget.size() * scale);
  picture.setDevicePixelRatio(scale);
  picture.fill(Qt::transparent);
  widget.render(&picture, {}, {}, QWidget::DrawChildren);
  return picture;
}

}  // namespace

QWidget* Embedded::widgetOf(const Node& node) {
  const Held* held = node.existingData<Held>();
  return held ? held->widget.data() : nullptr;
}

/// The toolkit gives the widget the presses of the pointer itself, so this is a finger's.
void Embedded::pointer(Node& node, const PointerEvent& event) const {
  QWidget* widget = widgetOf(node);
  if (!widget) return;
  const QWidget* window = node.tree().surface();
  const QPointF at(event.position.x, event.position.y);
  QWidget* part = widget->childAt(widget->mapFrom(window, at).toPoint());
  QWidget* target = part ? part : widget;
  const bool isDown = event.kind == PointerEvent::Kind::down;
  if (isDown) widget->setFocus(Qt::MouseFocusReason);
  QMouseEvent press(isDown ? QEvent::MouseButtonPress : QEvent::MouseButtonRelease,
                    target->mapFrom(window, at), window->mapToGlobal(at), Qt::LeftButton,
                    isDown ? Qt::LeftButton : Qt::NoButton, Qt::NoModifier);
  QCoreApplication::sendEvent(target, &press);
}

bool Embedded::takesFocus(const Node& node) const {
  return node.value(isFocusableKey);
}

void Embedded::focus(Node& node, bool isInside) const {
  QWidget* widget = widgetOf(node);
  if (!widget) return;
  if (isInside) {
    if (!widget->hasFocus()) widget->setFocus(Qt::TabFocusReason);
  } else if (widget->hasFocus()) {
    node.tree().surface()->setFocus(Qt::OtherFocusReason);
  }
}

void Embedded::appeared(Node& node) const {
  QWidget* widget = create(node);
  widget->setParent(node.tree().surface());
  node.data<Held>().widget = widget;
  node.data<Held>().watcher = new FocusWatcher(*widget, node);
  widget->setVisible(true);
  painted(node);
  if (node.tree().interaction().focused() == &node) widget->setFocus(Qt::OtherFocusReason);
}

void Embedded::painted(Node& node) const {
  QWidget* widget = widgetOf(node);
  if (!widget) return;
  const QRect place = toQt(node.bounds()).toAlignedRect();
  if (widget->geometry() != place) widget->setGeometry(place);
  const QRect seen = toQt(node.clip()).toAlignedRect().intersected(place);
  if (seen == place) {
    widget->clearMask();
  } else {
    widget->setMask(seen.isEmpty() ? QRegion(-1, -1, 1, 1) : QRegion(seen.translated(-place.topLeft())));
  }
  if (widget->isEnabled() != isEnabled(node)) {
    const bool isFocused = node.tree().interaction().focused() == &node;
    // The toolkit would hand the focus of a disabled one on.
    if (isFocused) node.tree().surface()->setFocus(Qt::OtherFocusReason);
    widget->setEnabled(isEnabled(node));
    if (isFocused && isEnabled(node)) widget->setFocus(Qt::OtherFocusReason);
  }
  show(node, *widget);
  const bool isCovered = !node.tree().interaction().reaches(node);
  if (isCovered == widget->isHidden()) return;
  node.data<Held>().standIn = isCovered ? pictureOf(*widget) : QPixmap();
  widget->setVisible(!isCovered);
  if (node.tree().interaction().focused() == &node) widget->setFocus(Qt::OtherFocusReason);
  node.lookChanged();
}

void Embedded::paint(Node& node, Painting& painting) const {
  const QPixmap& standIn = node.data<Held>().standIn;
  if (!standIn.isNull())
    painting.painter().drawPixmap(toQt(node.bounds()).toAlignedRect().topLeft(), standIn);
}

std::function<void()> Embedded::farewell(Node& node) const {
  return [held = node.data<Held>()] {
    if (!held.widget) return;
    // Hiding would hand the focus on, of which a view that has gone can't be told.
    delete held.watcher;
    held.widget->disconnect();
    held.widget->clearFocus();
    held.widget->hide();
    held.widget->deleteLater();
  };
}

void Embedded::describe(Node& node, std::vector<Semantics>& elements) const {
  QWidget* widget = widgetOf(node);
  if (!widget) return;
  Semantics field = semantics(node, *widget);
  field.node = &node;
  field.widget = widget;
  field.bounds = node.bounds();
  field.isEnabled = isEnabled(node);
  field.isFocused = node.tree().interaction().focused() == &node;
  field.takesFocus = field.isEnabled && takesFocus(node);
  elements.push_back(std::move(field));
}

}  // namespace views
