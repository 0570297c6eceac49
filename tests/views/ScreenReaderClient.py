"""Uses a window as a screen reader does, through the desktop's accessibility bus.

Starts the bus, a virtual display and the program given as arguments, presses the button in its
window, and prints what it finds before and after, and what is announced. The program has to move the
reader's attention to what has changed.
"""

import os
import signal
import subprocess
import sys
import time

import gi
from gi.repository import Gio, GLib

started = []


def start(*command, **options):
    # In groups of their own, so that what they start can be stopped with them.
    started.append(subprocess.Popen(command, start_new_session=True, stdout=subprocess.DEVNULL,
                                    stderr=subprocess.DEVNULL, **options))


def wait_until(check, what):
    deadline = time.monotonic() + 20
    while time.monotonic() < deadline:
        GLib.MainContext.default().iteration(False)
        if found := check():
            return found
        time.sleep(0.02)
    print("gave up waiting for", what)
    sys.exit(1)


def start_display():
    reading, writing = os.pipe()
    start("Xvfb", "-displayfd", str(writing), "-nolisten", "tcp", pass_fds=[writing])
    os.environ["DISPLAY"] = ":" + os.read(reading, 16).decode().strip()


def start_accessibility_bus():
    start("/usr/libexec/at-spi-bus-launcher", "--launch-immediately")
    session = Gio.bus_get_sync(Gio.BusType.SESSION)
    has_owner = ("org.freedesktop.DBus", "/org/freedesktop/DBus", "org.freedesktop.DBus", "NameHasOwner",
                 GLib.Variant("(s)", ["org.a11y.Bus"]), None, Gio.DBusCallFlags.NONE, -1, None)
    wait_until(lambda: session.call_sync(*has_owner)[0], "the accessibility bus")


def elements(parent):
    for index in range(parent.get_child_count()):
        child = parent.get_child_at_index(index)
        if child is not None:
            yield child
            yield from elements(child)


def use_window(program):
    gi.require_version("Atspi", "2.0")
    from gi.repository import Atspi

    announced = []
    listener = Atspi.EventListener.new(lambda event: announced.append(event.any_data))
    listener.register("object:announcement")
    changed = []

    def note_state(event):
        if event.detail1:
            changed.append((event.source.get_name(), event.type.rpartition(":")[2]))

    states = Atspi.EventListener.new(note_state)
    states.register("object:state-changed")
    start(*program, env={**os.environ, "QT_QPA_PLATFORM": "xcb", "QT_LINUX_ACCESSIBILITY_ALWAYS_ON": "1"})

    def named(name):
        return wait_until(lambda: next((each for each in elements(Atspi.get_desktop(0)) if each.get_name() == name), None), name)

    button = named("Count")
    print(button.get_role_name(), "Count:", button.get_action_name(0))
    button.do_action(0)
    print(named("Pressed once").get_role_name(), "Pressed once")
    print("announced:", *wait_until(lambda: announced, "an announcement"))
    wait_until(lambda: ("Pressed once", "focused") in changed, "the reader's attention")

    def press(name, expected, state):
        named(name).do_action(0)
        wait_until(lambda: (expected, state) in changed, f"{expected} to be {state}")
        element = named(expected)
        if not element.get_state_set().contains(getattr(Atspi.StateType, state.upper())):
            print(expected, "says that it isn't", state)
        return f"{element.get_role_name()} {expected} is {state}"

    print(press("Caches", "Caches", "checked"))
    print(press("More", "More", "expanded"))
    answer = press("Ask", "Cancel", "focused")
    dialog = named("Cancel").get_parent()
    print(f"{answer}, in {dialog.get_role_name()} {dialog.get_name()}")


try:
    start_display()
    start_accessibility_bus()
    use_window(sys.argv[1:])
finally:
    for process in reversed(started):
        os.killpg(process.pid, signal.SIGKILL)
        process.wait()
