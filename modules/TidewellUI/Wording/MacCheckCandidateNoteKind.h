#pragma once

#include "foundation/Enumeration.h"

/// What a candidate is marked with, so that people look twice.
enum class MacCheckCandidateNoteKind { running, changedToday, partlyUnread, lastChangeUnknown, quitFirst };
constexpr auto enumNames(MacCheckCandidateNoteKind) {
  return caseNames("running", "changedToday", "partlyUnread", "lastChangeUnknown", "quitFirst");
}
