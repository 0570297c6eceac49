#include "desktop/toolkit/QuitAction.h"

// The toolkit can't send what GNOME wants to hear: that the action takes no value is an empty signature,
// which it refuses. GNOME's own library comes with the toolkit anyway. It has to be read first, since it has
// a member with the name of a word of the toolkit.
#include <gio/gio.h>

#include "desktop/toolkit/X11.h"

namespace {

struct Offer {
  std::string busName, path;
  std::function<void()> quit;
};
Offer& offer() {
  static Offer& offer = *new Offer;
  return offer;
}

}  // namespace

void offerQuit(const std::string& path, std::function<void()> quit) {
  GDBusConnection* bus = g_bus_get_sync(G_BUS_TYPE_SESSION, nullptr, nullptr);
  if (!bus) return;
  g_dbus_connection_set_exit_on_close(bus, FALSE);
  GSimpleAction* action = g_simple_action_new("quit", nullptr);
  g_signal_connect(action, "activate", G_CALLBACK(+[] { offer().quit(); }), nullptr);
  GSimpleActionGroup* group = g_simple_action_group_new();
  g_action_map_add_action(G_ACTION_MAP(group), G_ACTION(action));
  // All of this stays for as long as the program runs.
  if (g_dbus_connection_export_action_group(bus, path.c_str(), G_ACTION_GROUP(group), nullptr) == 0) return;
  offer() = {g_dbus_connection_get_unique_name(bus), path, std::move(quit)};
}

void showQuitOffer(QWidget& window) {
  if (offer().busName.empty()) return;
  x11::setProperty(window, "_GTK_UNIQUE_BUS_NAME", offer().busName);
  x11::setProperty(window, "_GTK_APPLICATION_OBJECT_PATH", offer().path);
}
