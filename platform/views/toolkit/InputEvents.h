#pragma once

#include <QKeyEvent>

#include "foundation/Clock.h"
#include "views/tree/Haste.h"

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

/// Some input methods give no time, and the toolkit none for keys while a screen reader listens.
inline Press pressOf(const QInputEvent& event) {
  constexpr std::uint64_t millisecond = 1'000'000;
  const std::uint64_t now = Clock::uptime() / millisecond;
  return {.time = event.timestamp() > 0 ? event.timestamp() : now, .arrival = now};
}

}  // namespace views
