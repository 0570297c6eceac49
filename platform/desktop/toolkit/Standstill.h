#pragma once

#include <QApplication>
#include <QEvent>
#include <QTimer>

/// Lets nobody press anything in the program's windows, as a dialog of its own would. One that nobody sees
/// won't do for that: the toolkit would hand it the focus that the desktop gives back to the window.
class Standstill final : public QObject {
 public:
  Standstill() { qApp->installEventFilter(this); }

  bool eventFilter(QObject*, QEvent* event) override {
    switch (event->type()) {
      case QEvent::Close:
        event->ignore();
        return true;
      case QEvent::KeyPress:
      case QEvent::KeyRelease:
      case QEvent::Shortcut:
      case QEvent::ShortcutOverride:
      case QEvent::MouseButtonPress:
      case QEvent::MouseButtonRelease:
      case QEvent::MouseButtonDblClick:
      case QEvent::ContextMenu:
      case QEvent::Wheel:
      case QEvent::TouchBegin:
        return true;
      default:
        return false;
    }
  }
};

/// People double-click out of habit. Once a panel's button has been pressed, the second press is meant
/// neither for what lies behind the panel nor for a question that has come up.
inline void dropSecondPress() {
  class Filter final : public QObject {
    bool eventFilter(QObject*, QEvent* event) override {
      return event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseButtonDblClick
             || event->type() == QEvent::TouchBegin;
    }
  };
  auto* filter = new Filter;
  qApp->installEventFilter(filter);
  QTimer::singleShot(QApplication::doubleClickInterval(), filter, &QObject::deleteLater);
}
