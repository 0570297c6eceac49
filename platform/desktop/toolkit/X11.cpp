#include "desktop/toolkit/X11.h"

#include <QAbstractNativeEventFilter>
#include <QGuiApplication>
#include <QWidget>
#include <QWindow>
#include <algorithm>
#include <array>
#include <cstdint>
#include <cstdlib>
#include <memory>
#include <xcb/xcb.h>

namespace {

/// Null without X11, also where the toolkit plays it because there is no screen.
xcb_connection_t* display() {
  const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
  return x11 ? x11->connection() : nullptr;
}

xcb_atom_t atom(xcb_connection_t* display, std::string_view name) {
  const auto question = xcb_intern_atom(display, 0, static_cast<std::uint16_t>(name.size()), name.data());
  const std::unique_ptr<xcb_intern_atom_reply_t, decltype(&std::free)> reply(
      xcb_intern_atom_reply(display, question, nullptr), std::free);
  return reply ? reply->atom : xcb_atom_t{XCB_ATOM_NONE};
}

xcb_window_t rootWindow(xcb_connection_t* display) {
  return xcb_setup_roots_iterator(xcb_get_setup(display)).data->root;
}

/// Asks something of the desktop that concerns the window.
void ask(xcb_connection_t* display, xcb_window_t window, std::string_view request) {
  xcb_client_message_event_t message = {};
  message.response_type = XCB_CLIENT_MESSAGE;
  message.format = 32;
  message.window = window;
  message.type = atom(display, request);
  xcb_send_event(display, 0, rootWindow(display),
                 XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY,
                 reinterpret_cast<const char*>(&message));
  xcb_flush(display);
}

/// Hears of each change of the settings that all programs on the display share.
class ResourceWatcher final : public QAbstractNativeEventFilter {
 public:
  explicit ResourceWatcher(std::function<void()> handler) : handler_(std::move(handler)) {}

  bool nativeEventFilter(const QByteArray&, void* message, qintptr*) override {
    const auto* event = static_cast<const xcb_property_notify_event_t*>(message);
    constexpr int kind = 0x7F;  // The rest says who has sent it.
    if ((event->response_type & kind) == XCB_PROPERTY_NOTIFY && event->atom == XCB_ATOM_RESOURCE_MANAGER)
      handler_();
    return false;
  }

 private:
  std::function<void()> handler_;
};

}  // namespace

void x11::setProperty(QWidget& window, std::string_view property, std::optional<std::string_view> text) {
  xcb_connection_t* const display = ::display();
  if (!display) return;
  window.winId();  // Makes its handle, which alone knows that a closed window has to be made anew.
  const auto place = static_cast<xcb_window_t>(window.windowHandle()->winId());
  if (text) {
    xcb_change_property(display, XCB_PROP_MODE_REPLACE, place, atom(display, property),
                        atom(display, "UTF8_STRING"), 8, static_cast<std::uint32_t>(text->size()),
                        text->data());
  } else {
    xcb_delete_property(display, place, atom(display, property));
  }
  xcb_flush(display);
}

void x11::leaveOutOfTaskbar(QWidget& window) {
  xcb_connection_t* const display = ::display();
  if (!display) return;
  const std::array states = {atom(display, "_NET_WM_STATE_SKIP_TASKBAR"),
                             atom(display, "_NET_WM_STATE_SKIP_PAGER")};
  xcb_change_property(display, XCB_PROP_MODE_REPLACE, static_cast<xcb_window_t>(window.winId()),
                      atom(display, "_NET_WM_STATE"), XCB_ATOM_ATOM, 32, states.size(), states.data());
}

bool x11::hasDesktopAnswered() {
  xcb_connection_t* const display = ::display();
  if (!display) return true;
  // Desktops say of a window that nobody has seen yet how wide its frame would be.
  static const xcb_window_t unseen = [=] {
    const xcb_window_t window = xcb_generate_id(display);
    xcb_create_window(display, XCB_COPY_FROM_PARENT, window, rootWindow(display), 0, 0, 1, 1, 0,
                      XCB_WINDOW_CLASS_COPY_FROM_PARENT, XCB_COPY_FROM_PARENT, 0, nullptr);
    return window;
  }();
  constexpr bool takesItAway = true;
  const auto question = xcb_get_property(display, takesItAway, unseen, atom(display, "_NET_FRAME_EXTENTS"),
                                         XCB_ATOM_CARDINAL, 0, 4);
  const std::unique_ptr<xcb_get_property_reply_t, decltype(&std::free)> answer(
      xcb_get_property_reply(display, question, nullptr), std::free);
  ask(display, unseen, "_NET_REQUEST_FRAME_EXTENTS");
  const bool hasAnswered = answer && answer->type != XCB_ATOM_NONE;
  // Window managers end, and others take their place.
  const std::unique_ptr<xcb_get_selection_owner_reply_t, decltype(&std::free)> manager(
      xcb_get_selection_owner_reply(display, xcb_get_selection_owner(display, atom(display, "WM_S0")),
                                    nullptr),
      std::free);
  const xcb_window_t present = manager ? manager->owner : XCB_NONE;
  static std::optional<xcb_window_t> asked, answering;
  if (hasAnswered) answering = asked;
  asked = present;
  return hasAnswered || present != answering;
}

std::optional<double> x11::textDensity() {
  xcb_connection_t* const display = ::display();
  if (!display) return std::nullopt;
  constexpr std::uint32_t mostWords = 16'384;
  const auto question = xcb_get_property(display, 0, rootWindow(display), XCB_ATOM_RESOURCE_MANAGER,
                                         XCB_ATOM_STRING, 0, mostWords);
  const std::unique_ptr<xcb_get_property_reply_t, decltype(&std::free)> reply(
      xcb_get_property_reply(display, question, nullptr), std::free);
  if (!reply) return std::nullopt;
  const std::string settings(static_cast<const char*>(xcb_get_property_value(reply.get())),
                             static_cast<size_t>(xcb_get_property_value_length(reply.get())));
  constexpr std::string_view name = "Xft.dpi:";
  const size_t start = settings.find(name);
  if (start == settings.npos) return std::nullopt;
  const double density = std::strtod(settings.c_str() + start + name.size(), nullptr);
  return density > 0 ? std::optional(density) : std::nullopt;
}

void x11::followTextDensity(std::function<void()> handler) {
  if (display()) qApp->installNativeEventFilter(new ResourceWatcher(std::move(handler)));
}

void x11::endStart(std::string_view startupId) {
  xcb_connection_t* const display = ::display();
  if (!display || startupId.empty()) return;
  std::string message = "remove: ID=\"";
  for (const char each : startupId) {
    if (each == '"' || each == '\\') message += '\\';
    message += each;
  }
  message += '"';

  // Everybody who listens at the root window gets it in parts, the last of which has a zero at its end.
  const xcb_window_t root = rootWindow(display);
  xcb_client_message_event_t part = {};
  part.response_type = XCB_CLIENT_MESSAGE;
  part.format = 8;
  part.window = root;
  part.type = atom(display, "_NET_STARTUP_INFO_BEGIN");
  for (size_t at = 0; at <= message.size(); at += sizeof part.data.data8) {
    std::ranges::fill(part.data.data8, 0);
    message.copy(reinterpret_cast<char*>(part.data.data8), sizeof part.data.data8, at);
    xcb_send_event(display, 0, root, XCB_EVENT_MASK_PROPERTY_CHANGE, reinterpret_cast<const char*>(&part));
    part.type = atom(display, "_NET_STARTUP_INFO");
  }
  xcb_flush(display);
}
