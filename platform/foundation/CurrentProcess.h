#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Path.h"

/// The running program itself: who it is, and what it reads and prints.
namespace CurrentProcess {

int id();
std::uint32_t userId();
/// The file that it runs, all links followed. Ask before it could be replaced.
Path program();
/// Whether that file has been replaced or removed since, as an update does.
bool isProgramReplaced();
/// What it was started with, without its name.
std::vector<std::string> arguments();

/// From here on a write fails where it would have ended the program: to a pipe that nobody reads any more, or
/// past a limit to the size of files. Programs that it starts are not affected.
void surviveFailedWrites();

/// Before the first thread. By itself, each thread may in the end keep 64 MB of what was freed, which not
/// even `giveBackFreedMemory` gets.
void keepLittleFreedMemory();

/// What was freed stays with the program, for whatever it needs next. This gives it back to the system.
/// Whoever needs memory meanwhile waits, many milliseconds after large work, so not while a page is being
/// built.
void giveBackFreedMemory();

/// All of standard input. Empty when that is a terminal or fails, and when there are more than `maximumSize`
/// bytes or no end within `seconds`.
std::string readInput(std::size_t maximumSize, double seconds);
/// The same for whatever else is open under this number.
std::string readInput(int descriptor, std::size_t maximumSize, double seconds);

/// What can't be written is dropped: there is nobody to tell.
void writeOutput(std::string_view text);
void writeErrors(std::string_view text);

}  // namespace CurrentProcess
