"""Uses a window as somebody does who hears the screen: with the keyboard, and with the desktop's own screen reader.

Starts the bus, a virtual display, the reader and the program given as arguments. Fails, and tells what was said
instead, as soon as a key doesn't do as expected.
"""

import os
import sys
import time

import gi

sys.path.append(os.path.join(os.path.dirname(__file__), "../support"))
from ScreenReader import (Orca, elements, start_accessibility_bus, start_display, start_program, stop_all,
                          wait_until)

KEYS = {"Tab": 0xFF09, "Shift+Tab": 0xFE20, "Return": 0xFF0D, "Escape": 0xFF1B, "Space": 0x20, "Right": 0xFF53, "Up": 0xFF52, "Down": 0xFF54}

# Each reader has its own words for what things are, so only ours are compared.
STEPS = [
    # On a busy machine the reader hears of the window late, and then says nothing of what is around the first thing.
    ("Tab", ["Clean"]),
    ("Down", ["Records"]),
    ("Tab", ["Name"]),
    ("Shift+Tab", ["Navigation", "Records"]),
    ("Tab", ["Name"]),
    ("Tab", ["Start", "9:05"]),
    ("Tab", ["Records page", "Days", "30"]),
    ("Up", ["31"]),
    ("Tab", ["Light", "selected"]),
    ("Right", ["Dark", "not selected"]),
    ("Space", ["selected"]),
    ("Tab", ["Caches", "not checked"]),
    ("Space", ["checked"]),
    ("Tab", ["More", "collapsed"]),
    ("Space", ["expanded"]),
    ("Tab", ["Move"]),
    ("Space", ["Moved to Trash", "Undo"]),
    ("Tab", ["Ask"]),
    ("Space", ["Delete?", "Gone for good.", "Cancel"]),
]


def use_window(program):
    gi.require_version("Atspi", "2.0")
    from gi.repository import Atspi

    orca = Orca()
    start_program(*program)

    def named(name):
        return wait_until(lambda: next((each for each in elements(Atspi.get_desktop(0)) if each.get_name() == name), None), name)

    named("Navigation")
    for key, words in STEPS:
        Atspi.generate_keyboard_event(KEYS[key], None, Atspi.KeySynthType.SYM)
        for each in words:
            orca.wait_for(each)

    cancel, before = named("Cancel"), time.monotonic()
    cancel.do_action(0)
    if time.monotonic() - before > 2:
        raise TimeoutError("whoever pressed had to wait for what that does")


try:
    start_display()
    start_accessibility_bus()
    use_window(sys.argv[1:])
finally:
    stop_all()
