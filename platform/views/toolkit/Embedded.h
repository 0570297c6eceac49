#pragma once

#include <QPixmap>
#include <QPointer>
#include <QWidget>

#include "views/tree/Element.h"
#include "views/tree/Semantics.h"

namespace views {

/// A view that is a widget of the toolkit, where the toolkit has the real thing. The widget lies on
/// the window's surface, follows the view's place, and shares the keyboard focus with the views.
/// Widgets lie above all views, so while something modal covers this one, a picture stands in.
class Embedded : public Element {
 public:
  Difference differenceFrom(const Element&) const override { return Difference::none; }

  bool paints() const override { return true; }
  void paint(Node& node, Painting& painting) const override;
  bool takesPointer(const Node&, Point) const override { return true; }
  void pointer(Node& node, const PointerEvent& event) const override;
  bool takesFocus(const Node& node) const override;
  void focus(Node& node, bool isInside) const override;

  bool followsLife() const override { return true; }
  void appeared(Node& node) const override;
  void painted(Node& node) const override;
  std::function<void()> farewell(Node& node) const override;

  void describe(Node& node, std::vector<Semantics>& elements) const override;

 protected:
  static QWidget* widgetOf(const Node& node);

 private:
  /// Makes the widget. Its signals find the present element through `node`.
  virtual QWidget* create(Node& node) const = 0;
  /// Makes the widget show what the element says.
  virtual void show(Node& node, QWidget& widget) const = 0;
  virtual Semantics semantics(Node& node, QWidget& widget) const = 0;

  struct Held {
    QPointer<QWidget> widget;
    QPointer<QObject> watcher;
    QPixmap standIn;
  };
};

}  // namespace views
