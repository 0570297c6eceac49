#include "desktop/toolkit/TitleScheme.h"

#include <QGuiApplication>
#include <QWidget>
#include <cstdlib>
#include <memory>
#include <string_view>
#include <xcb/xcb.h>

namespace {

xcb_atom_t atom(xcb_connection_t& display, std::string_view name) {
  const auto question = xcb_intern_atom(&display, 0, static_cast<std::uint16_t>(name.size()), name.data());
  const std::unique_ptr<xcb_intern_atom_reply_t, decltype(&std::free)> reply(
      xcb_intern_atom_reply(&display, question, nullptr), std::free);
  return reply ? reply->atom : xcb_atom_t{XCB_ATOM_NONE};
}

}  // namespace

void setTitleScheme(QWidget& window, std::optional<ColorScheme> scheme) {
  const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
  // Without a screen, the toolkit plays X11 and has no connection.
  if (!x11 || !x11->connection()) return;
  xcb_connection_t& display = *x11->connection();
  const auto place = static_cast<xcb_window_t>(window.winId());
  const xcb_atom_t variant = atom(display, "_GTK_THEME_VARIANT");
  if (scheme) {
    const std::string_view name = *scheme == ColorScheme::dark ? "dark" : "light";
    xcb_change_property(&display, XCB_PROP_MODE_REPLACE, place, variant, atom(display, "UTF8_STRING"), 8,
                        static_cast<std::uint32_t>(name.size()), name.data());
  } else {
    xcb_delete_property(&display, place, variant);
  }
  xcb_flush(&display);
}
