"""A virtual display with its accessibility bus, for programs that are used from outside as a screen reader
does. Runs within a session bus of its own: `dbus-run-session -- /usr/bin/python3 …`."""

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
                                    **{"stderr": subprocess.DEVNULL, **options}))
    return started[-1]


def start_program(*command, **options):
    environment = {**os.environ, "QT_QPA_PLATFORM": "xcb", "QT_LINUX_ACCESSIBILITY_ALWAYS_ON": "1"}
    return start(*command, env=environment, **options)


def stop_all():
    for process in reversed(started):
        try:
            os.killpg(process.pid, signal.SIGKILL)
        except ProcessLookupError:
            pass
        process.wait()


def wait_until(check, what, seconds=20):
    deadline = time.monotonic() + seconds
    while time.monotonic() < deadline:
        GLib.MainContext.default().iteration(False)
        if found := check():
            return found
        time.sleep(0.02)
    raise TimeoutError(f"gave up waiting for {what}")


def start_display():
    reading, writing = os.pipe()
    # It would start anew, and refuse others meanwhile, each time the last program has left it.
    start("Xvfb", "-displayfd", str(writing), "-noreset", "-nolisten", "tcp", "-screen", "0", "1600x1000x24",
          pass_fds=[writing])
    os.environ["DISPLAY"] = ":" + os.read(reading, 16).decode().strip()


def start_accessibility_bus():
    start("/usr/libexec/at-spi-bus-launcher", "--launch-immediately")
    session = Gio.bus_get_sync(Gio.BusType.SESSION)
    has_owner = ("org.freedesktop.DBus", "/org/freedesktop/DBus", "org.freedesktop.DBus", "NameHasOwner",
                 GLib.Variant("(s)", ["org.a11y.Bus"]), None, Gio.DBusCallFlags.NONE, -1, None)
    wait_until(lambda: session.call_sync(*has_owner)[0], "the accessibility bus")


class Orca:
    """What people hear who don't see the screen."""

    def __init__(self):
        self.words = os.path.join(os.environ["HOME"], "said")
        open(self.words, "w").close()
        self.heard = 0
        start("/usr/bin/python3", "-W", "ignore", os.path.join(os.path.dirname(__file__), "Orca.py"), self.words)
        self.wait_for("Screen reader on.")

    def wait_for(self, words):
        """Until these are said, one after the other, after all that was waited for before."""
        def is_said():
            with open(self.words) as said:
                found = said.read().find(words, self.heard)
            if found >= 0:
                self.heard = found + len(words)
            return found >= 0
        try:
            wait_until(is_said, words)
        except TimeoutError as error:
            with open(self.words) as said:
                raise TimeoutError(f"{error}; since then was said:\n{said.read()[self.heard:]}") from None


def elements(parent):
    for index in range(parent.get_child_count()):
        child = parent.get_child_at_index(index)
        if child is not None:
            yield child
            yield from elements(child)
