#pragma once

#include <QKeyEvent>

#include "views/tree/Element.h"

namespace views {

inline KeyEvent keyEvent(const QKeyEvent& event) {
  return {event.key(), static_cast<int>(event.modifiers()), event.text().toStdString(),
          event.type() == QEvent::KeyRelease, event.isAutoRepeat()};
}

}  // namespace views
