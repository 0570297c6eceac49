#pragma once

#include <functional>
#include <string>

#include "views/Binding.h"
#include "views/View.h"

// Controls in which something is entered. Each shows what its binding says, not what it was given:
// when a change is refused, the old value is there again. `label` is spoken, not shown.

struct TextField {
  std::string label;
  Binding<std::string> text;
  /// Return was pressed.
  std::function<void()> onSubmit = {};
};
/// One line of text without a frame, in the font, colour and alignment around it.
View textField(TextField field);

struct Stepper {
  std::string label;
  Binding<int> value;
  int least = 0;
  int most = 100;
  int step = 1;
};
/// A minus and a plus that move a whole number within its range, again and again while they are held. A value
/// outside of it stays as it is until one of them is pressed.
View stepper(Stepper stepper);

struct TimeOfDay {
  int hour = 0;
  int minute = 0;
  bool operator==(const TimeOfDay&) const = default;
};
/// Hours and minutes as the interface language writes them, to be typed or stepped through.
View timeField(std::string label, Binding<TimeOfDay> time);
