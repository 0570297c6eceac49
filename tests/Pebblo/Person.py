"""Does what `Person` in the tests asks for, one JSON list a line, and answers each with a JSON value.

A failure comes as {"failure": "…"}, with all that a reader finds at that moment.
"""

import ctypes
import json
import os
import sys
import time

import gi
from gi.repository import Gio, GLib

sys.path.append(os.path.join(os.path.dirname(__file__), "../support"))
import ScreenReader

NOTIFICATIONS = """<node><interface name="org.freedesktop.Notifications">
  <method name="GetCapabilities"><arg type="as" direction="out"/></method>
  <method name="Notify">
    <arg type="s"/><arg type="u"/><arg type="s"/><arg type="s"/><arg type="s"/><arg type="as"/><arg type="a{sv}"/>
    <arg type="i"/><arg type="u" direction="out"/>
  </method>
</interface></node>"""
SAID = ["CHECKED", "EXPANDED", "FOCUSED", "SELECTED"]


class Person:
    def __init__(self, atspi):
        self.atspi = atspi
        self.program = None
        self.notifications = []
        session = Gio.bus_get_sync(Gio.BusType.SESSION)
        session.register_object("/org/freedesktop/Notifications",
                                Gio.DBusNodeInfo.new_for_xml(NOTIFICATIONS).interfaces[0], self.notify)
        Gio.bus_own_name_on_connection(session, "org.freedesktop.Notifications", 0)

    def notify(self, _connection, _sender, _path, _interface, method, words, call):
        """Plays the desktop, which shows notifications."""
        if method == "Notify":
            self.notifications.append(words[3])
            call.return_value(GLib.Variant("(u)", [len(self.notifications)]))
        else:
            call.return_value(GLib.Variant("(as)", [[]]))

    def wait_for_notification(self):
        return ScreenReader.wait_until(lambda: self.notifications and self.notifications.pop(0), "a notification")

    def showing(self):
        """What a reader finds, in order; what isn't on the screen is left out with all in it."""
        def walk(parent, depth):
            for index in range(parent.get_child_count()):
                child = parent.get_child_at_index(index)
                if child is None:
                    continue
                if depth == 0 or child.get_state_set().contains(self.atspi.StateType.SHOWING):
                    yield child, depth
                    yield from walk(child, depth + 1)
        for item, depth in walk(self.atspi.get_desktop(0), 0):
            if depth > 0:
                yield item, depth

    def find(self, name, fits=lambda item: True):
        """By its whole name, else by its beginning."""
        items = [item for item, _ in self.showing() if (item.get_name() or "").startswith(name) and fits(item)]
        return next((item for item in items if item.get_name() == name), items[0] if items else None)

    def can_be_pressed(self, item):
        return item.get_state_set().contains(self.atspi.StateType.ENABLED) and item.get_n_actions() > 0

    def start(self, *command):
        """While one runs, the second reaches it, and one of them ends."""
        earlier, later = self.program, ScreenReader.start_program(*command)
        if not self.is_running():
            self.program = later
            return
        ended = ScreenReader.wait_until(lambda: next((each for each in (earlier, later) if each.poll() is not None), None),
                                        "one of two starts to end")
        if ended.returncode != 0:
            raise RuntimeError(f"one of two starts ended with {ended.returncode}")
        if ended is earlier:
            self.program = later

    def wait_until_up(self):
        """The program is there, with or without a window."""
        ScreenReader.wait_until(lambda: self.atspi.get_desktop(0).get_child_count(), "the program")

    def hear(self):
        lines = []
        for item, depth in self.showing():
            states = [state.lower() for state in SAID
                      if item.get_state_set().contains(getattr(self.atspi.StateType, state))]
            lines.append("  " * depth + " ".join([item.get_role_name(), json.dumps(item.get_name() or "", ensure_ascii=False), *states]))
        return "\n".join(lines)

    def wait_for(self, name, seconds):
        return ScreenReader.wait_until(lambda: self.find(name), f"“{name}”", seconds).get_name()

    def wait_while(self, name, seconds):
        ScreenReader.wait_until(lambda: not self.find(name), f"“{name}” to go", seconds)

    def press(self, name, seconds):
        found = lambda: self.find(name, self.can_be_pressed)
        ScreenReader.wait_until(found, f"“{name}” to press", seconds).do_action(0)

    def focused(self):
        """The innermost, since a window in front is in focus, too."""
        names = [item.get_name() or "" for item, _ in self.showing()
                 if item.get_state_set().contains(self.atspi.StateType.FOCUSED)]
        return names[-1] if names else ""

    def reach(self, name, seconds):
        """Goes there with the Tab key, which takes a turn of the program each time."""
        if self.focused().startswith(name):
            time.sleep(0.8)  # What has come into focus by itself, people see before they press it.
            return
        before = None
        def is_there():
            nonlocal before
            now = self.focused()
            if now.startswith(name):
                return True
            if now != before:
                before = now
                self.key(0xFF09, False)
            return False
        ScreenReader.wait_until(is_there, f"the focus to reach “{name}”", seconds)

    def key(self, keysym, control):
        """Through the display's own keyboard."""
        hold, release = self.atspi.KeySynthType.PRESS, self.atspi.KeySynthType.RELEASE
        control_key = 37
        if control:
            self.atspi.generate_keyboard_event(control_key, None, hold)
        self.atspi.generate_keyboard_event(keysym, None, self.atspi.KeySynthType.SYM)
        if control:
            self.atspi.generate_keyboard_event(control_key, None, release)

    def offers_quit(self):
        """GNOME's "Quit" asks whom a window names for it."""
        x11 = ctypes.CDLL("libX11.so.6")
        x11.XOpenDisplay.restype = ctypes.c_void_p
        x11.XDefaultRootWindow.restype = x11.XInternAtom.restype = ctypes.c_ulong
        x11.XListProperties.restype = ctypes.POINTER(ctypes.c_ulong)
        display = ctypes.c_void_p(x11.XOpenDisplay(None))
        name = ctypes.c_ulong(x11.XInternAtom(display, b"_GTK_UNIQUE_BUS_NAME", False))
        root = ctypes.c_ulong(x11.XDefaultRootWindow(display))
        windows, count, other = ctypes.POINTER(ctypes.c_ulong)(), ctypes.c_uint(), ctypes.c_ulong()
        x11.XQueryTree(display, root, ctypes.byref(other), ctypes.byref(other), ctypes.byref(windows),
                       ctypes.byref(count))
        names = []
        for window in windows[:count.value]:
            length = ctypes.c_int()
            properties = x11.XListProperties(display, ctypes.c_ulong(window), ctypes.byref(length))
            names += properties[:length.value]
        x11.XCloseDisplay(display)
        return name.value in names

    def signal(self, number):
        self.program.send_signal(number)

    def wait_for_end(self, seconds):
        return self.program.wait(seconds)

    def is_running(self):
        return self.program is not None and self.program.poll() is None


try:
    ScreenReader.start_display()
    ScreenReader.start_accessibility_bus()
    gi.require_version("Atspi", "2.0")
    from gi.repository import Atspi
    person = Person(Atspi)
    for line in sys.stdin:
        verb, *words = json.loads(line)
        try:
            answer = getattr(person, verb)(*words)
        except Exception as error:
            state = "runs" if person.is_running() else f"has ended with {person.program.returncode}"
            answer = {"failure": f"{error}; the program {state}\n{person.hear()}"}
        print(json.dumps(answer), flush=True)
finally:
    ScreenReader.stop_all()
