#pragma once

#include <functional>
#include <string>

struct SessionHandlers {
  /// The program has to end: by signal, because the session ends, or because the computer goes down.
  /// Called only for what nobody can cancel any more.
  std::function<void()> end;
  /// The computer has woken from sleep.
  std::function<void()> wake;
};

/// Calls the handlers for as long as the program runs.
void followSession(const std::string& identifier, SessionHandlers handlers);

// Whether the desktop is one of these, each of which does some things unlike all others.
bool isGnome();
bool isKde();
bool isKdeOnWayland();
