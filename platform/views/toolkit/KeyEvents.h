#pragma once

#include <QKeyEvent>

#include "views/tree/Element.h"

namespace views {

/// The first of these comes before the keys of menus act; when it's accepted, they don't.
inline bool isKeyEvent(const QEvent& event) {
  return event.type() == QEvent::ShortcutOverride || event.type() == QEvent::KeyPress
         || event.type() == QEvent::KeyRelease;
}

inline KeyEvent keyEvent(const QKeyEvent& event) {
  return {event.key(), static_cast<int>(event.modifiers()), event.text().toStdString(),
          event.type() == QEvent::KeyRelease, event.isAutoRepeat()};
}

}  // namespace views
