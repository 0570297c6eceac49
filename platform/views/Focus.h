#pragma once

#include <optional>

#include "views/Binding.h"
#include "views/View.h"

/// Ties keyboard focus to a value: it is true while a control in the view has the focus, and
/// setting it moves the focus there, in sight, or takes it away. What was clicked counts once people use the
/// keyboard; a text field counts at once.
Modifier focused(Binding<bool> isFocused);

/// The same for one of several controls that share a value, which names the one in focus.
template <class Target>
Modifier focused(Binding<std::optional<Target>> focus, Target target) {
  return focused(Binding<bool>([=] { return focus.get() == target; },
                               [=](bool isFocused) {
                                 if (isFocused) {
                                   focus.set(target);
                                 } else if (focus.get() == target) {
                                   focus.set(std::nullopt);
                                 }
                               }));
}

/// For controls that show their focus themselves.
Modifier withoutFocusRing();
/// How they do: the view is seen only while the control that it stands in has the focus and people use the
/// keyboard.
Modifier seenInFocus();

/// Tab stops only once in the view, at what is chosen there. The arrow keys go from one control to the next.
Modifier oneTabStop();

/// Where the focus goes on when what had it is gone and people can't be taken back to where they came from:
/// here rather than to a neighbour, also when this is off. Where it is off, or what had the focus was, people
/// are on no way back: work has begun or ended, and this comes first.
Modifier inheritsFocus(bool isHeir = true);

/// Keeps the controls in the view out of the order in which Tab goes.
Modifier notFocusable();
