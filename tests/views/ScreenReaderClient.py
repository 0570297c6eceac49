"""Uses a window as a screen reader does, through the desktop's accessibility bus.

Starts the bus, a virtual display and the program given as arguments, presses the button in its
window, and prints what it finds before and after, and what is announced. The program has to move the
reader's attention to what has changed.
"""

import os
import sys
import time

import gi

sys.path.append(os.path.join(os.path.dirname(__file__), "../support"))
from ScreenReader import (elements, start_accessibility_bus, start_display, start_program, stop_all,
                          wait_until)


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
    start_program(*program)

    def role(element):
        return element.get_role_name().removeprefix("push ")  # Older systems say "push button".

    def named(name):
        return wait_until(lambda: next((each for each in elements(Atspi.get_desktop(0)) if each.get_name() == name), None), name)

    button = named("Count")
    print(role(button), "Count:", button.get_action_name(0))
    button.do_action(0)
    print(role(named("Pressed once")), "Pressed once")
    print("announced:", *wait_until(lambda: announced, "an announcement"))
    wait_until(lambda: ("Pressed once", "focused") in changed, "the reader's attention")

    def press(name, expected, state):
        named(name).do_action(0)
        wait_until(lambda: (expected, state) in changed, f"{expected} to be {state}")
        element = named(expected)
        if not element.get_state_set().contains(getattr(Atspi.StateType, state.upper())):
            print(expected, "says that it isn't", state)
        return f"{role(element)} {expected} is {state}"

    print(press("Caches", "Caches", "checked"))
    print(press("More", "More", "expanded"))
    answer = press("Ask", "Cancel", "focused")
    dialog = named("Cancel").get_parent()
    print(f"{answer}, in {role(dialog)} {dialog.get_name()}")
    cancel, before = named("Cancel"), time.monotonic()
    cancel.do_action(0)
    if time.monotonic() - before < 2:
        print("nobody waits for what a press does")


try:
    start_display()
    start_accessibility_bus()
    use_window(sys.argv[1:])
finally:
    stop_all()
