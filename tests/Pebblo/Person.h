#pragma once

#include <csignal>
#include <memory>
#include <string>
#include <string_view>

#include "foundation/Json.h"
#include "foundation/Path.h"

/// Uses the real program on a display of its own, as somebody does who only hears what a screen reader says:
///
///     Person person;
///     person.startProgram();
///     person.press("Check Storage");
///     person.waitFor("Caches and logs");
///
/// A name counts when it begins with the words. What can't be found in time throws, with all that is there in
/// the message. The program's home is the test's.
class Person {
 public:
  Person();
  ~Person();
  Person(const Person&) = delete;
  Person& operator=(const Person&) = delete;

  /// While it runs, this is a second start, which the first one hears of.
  void startProgram(std::string_view argument = {});
  Path program = Path(PROGRAM_UNDER_TEST);

  /// Gives back the whole name.
  std::string waitFor(std::string_view name, double seconds = 20);
  void waitWhile(std::string_view name, double seconds = 20);
  void press(std::string_view name, double seconds = 20);
  /// With the keyboard alone: Tab to get there, then Space.
  void pressByKeyboard(std::string_view name, double seconds = 20);
  /// The title of the next one that the program has the desktop show.
  std::string waitForNotification();
  /// One line for each element: role, name, states.
  std::string hear();
  /// Together with Control.
  void controlKey(char key);

  /// Whether "Quit" in GNOME's dash reaches the program.
  bool offersQuit();

  /// Until the program is there, with or without a window.
  void waitUntilUp();
  void signal(int number);
  bool isRunning();
  /// The program's exit status.
  int waitForEnd(double seconds = 40);

 private:
  Json ask(Json::Array request);

  int process_ = 0;
  std::FILE* requests_ = nullptr;
  std::FILE* answers_ = nullptr;
};
