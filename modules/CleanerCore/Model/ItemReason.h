#pragma once

#include <string>
#include <string_view>

#include "foundation/FileError.h"

/// Why something was left alone, or stayed where it was: by kinds that people can do something about, and for
/// which pages have words.
enum class ItemCause {
  other,  ///< Only the text tells.

  // What it is
  missing,  ///< It isn't there, or not any more.
  empty,
  freesNothing,  ///< All of its files have names elsewhere, too.
  protectedData,
  underVersionControl,
  symbolicLink,
  outsideScope,  ///< Nothing may be cleaned up there.
  scanRoot,      ///< The folder that was to be looked through, which isn't offered itself.
  deviceFiles,   ///< It holds those of phones, which are handled on a page of their own.
  otherVolume,   ///< Another disk, subvolume or network folder begins there.

  // What happened to it
  recentlyModified,
  writtenBySession,  ///< A log that is never old enough to be offered, since the session writes to it.
  changed,           ///< Another one than was looked at before.
  inUse,             ///< Its program is running.
  nameTaken,         ///< A new one is where it came from.
  folderMissing,     ///< The folder it came from isn't there any more.
  keptCopyMissing,   ///< The copy that was to stay isn't there any more, or was changed.
  partlyDeleted,     ///< A part of it was deleted, and the rest is there.

  // What people have to allow, or a scan has to do without
  noAccess,
  closedFolder,      ///< Its permissions keep what lies in it from being moved or deleted.
  folderNotGranted,  ///< The user's leave for the folder it lies in doesn't count any more.
  unreadable,
  diskMissing,  ///< Its disk isn't there, can't be read, or doesn't answer.
  tooLarge,     ///< For looking through it in one go.
  notCompared,  ///< It's offered, but perhaps not among the duplicates: that would have taken too long.
  noTime,       ///< The search had to come to an end.

  // What stops everything on its disk
  diskFull,
  diskReadOnly,
  noTrash,
  trashOfAdministrator,  ///< The home's own Trash belongs to root.
};

/// Nothing else can be done on that disk either until somebody has mended it.
constexpr bool stopsEverything(ItemCause cause) {
  return cause == ItemCause::diskFull || cause == ItemCause::diskReadOnly || cause == ItemCause::noTrash
         || cause == ItemCause::trashOfAdministrator;
}

/// Whether a scan may have missed something for it. The rest follows from the rules for safe cleanups, or
/// from what is there.
constexpr bool isAccessProblem(ItemCause cause) {
  switch (cause) {
    case ItemCause::missing:
    case ItemCause::empty:
    case ItemCause::freesNothing:
    case ItemCause::protectedData:
    case ItemCause::underVersionControl:
    case ItemCause::symbolicLink:
    case ItemCause::scanRoot:
    case ItemCause::deviceFiles:
    case ItemCause::recentlyModified:
    case ItemCause::writtenBySession:
    case ItemCause::changed:
    case ItemCause::inUse:
    case ItemCause::diskReadOnly:
    case ItemCause::noTrash:
    case ItemCause::trashOfAdministrator:
      return false;
    default:
      return true;
  }
}

/// That of one of the `errno` numbers.
ItemCause itemCause(int errorCode);

/// A cause with the text that files and exports keep of it, in English.
struct ItemReason {
  ItemCause cause = {};
  std::string text = {};

  /// What the system said.
  static ItemReason of(const FileError& error);

  bool operator==(const ItemReason&) const = default;
};

/// One that is always the same.
struct FixedReason {
  ItemCause cause;
  std::string_view text;

  operator ItemReason() const { return {cause, std::string(text)}; }
  constexpr operator std::string_view() const { return text; }
};
