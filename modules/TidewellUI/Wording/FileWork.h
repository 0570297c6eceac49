#pragma once

#include "TidewellUI/Wording/TidewellCopy.h"
#include "foundation/Path.h"

/// Work with the user's files, of which not everything can go on at the same time.
enum class FileWork {
  check,    ///< Or any part of one.
  move,     ///< What a check found goes to the Trash.
  restore,  ///< It comes back from there.
  purge,    ///< It's deleted from there.
  dailyCleanup,
};

/// Whether `wanted` may begin while `running` goes on. What does, `OngoingFileWork` knows.
///
/// Only one thing at a time may change files: a duplicate that goes relies on the copy that stays, which
/// could be what another move takes. A check would offer what is on its way.
constexpr bool mayBeginBeside(FileWork wanted, FileWork running) {
  // What comes back takes nobody's place.
  if (wanted == FileWork::restore) return running == FileWork::restore;
  // The daily cleanup goes on for minutes, and a move finds out by itself what has gone since the check.
  if (wanted == FileWork::check) return running == FileWork::dailyCleanup;
  return false;
}

/// Said of work that goes on once a disk has answered.
std::string awaitedPlaceText(const Path& place, const TidewellCopy& copy);
/// Said while a move has to read duplicates first.
std::string comparingCopiesText(const TidewellCopy& copy);

/// What goes on, for a button that is off meanwhile.
std::string fileWorkText(FileWork running, const TidewellCopy& copy);
