#pragma once

#include <QEventPoint>
#include <QObject>

#include "views/tree/Interaction.h"

class QScroller;
class QTouchEvent;
class QWidget;

namespace views {

/// Lets people use a window with a finger, which either scrolls, as the wheel does, or presses.
class Fingers final : public QObject {
 public:
  Fingers(QWidget& window, Interaction& interaction);

  /// Takes the window's touches: true when it was one.
  bool take(const QEvent& event);
  /// Hears how far the toolkit's scroller glides on once a finger has left.
  bool event(QEvent* event) override;

 private:
  void follow(const QTouchEvent& event);
  void comeDown(Point place, const QTouchEvent& event);
  Press pressOf(const QTouchEvent& event) const;
  const Node* scrollAreaAt(Point place) const;

  QWidget& window_;
  Interaction& interaction_;
  QScroller& scroller_;
  int finger_ = 0;         ///< The first one. Others do nothing.
  Point start_;            ///< Where it came down.
  double height_ = 0;      ///< Where it is now.
  double scrolledTo_ = 0;  ///< On the way that the scroller is told of.
};

}  // namespace views
