#pragma once

#include <functional>
#include <string>

/// What others ask of the running program.
struct ProgramRequests {
  /// It was started once more. False says that it's about to end, and that the new one takes its place. At a
  /// login nobody wants to see anything.
  std::function<bool(bool isAtLogin)> startAgain;
  std::function<void()> quit;
};

/// Makes this process the one that goes by `identifier` in the user's session, and which hears the requests.
///
/// When there is such a process already, that one is told and this one ends. One that is about to end is
/// waited for. Without a bus in the session, every process is the only one. `startupId` is what the desktop
/// calls this start: until it hears of it again, it says "loading".
void becomeTheOnlyOne(const std::string& identifier, const std::string& startupId, ProgramRequests requests);

/// Asks the process that goes by `identifier` to quit, if there is one.
void quitTheOnlyOne(const std::string& identifier);
