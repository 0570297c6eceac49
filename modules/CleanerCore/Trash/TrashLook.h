#pragma once

#include <map>
#include <set>

#include "CleanerCore/Model/TrashItem.h"
#include "foundation/HeldItem.h"
#include "foundation/Volume.h"

/// What has become of something that was moved to the Trash. What can be done with it, and what people read
/// about it, follows from this alone.
///
/// | It is | Put back | Delete |
/// |---|---|---|
/// | whole | yes | yes |
/// | changed, unidentified | no | no: the file manager's Trash can do both |
/// | partlyDeleted | no | yes |
/// | blocked | once its place is free | yes |
/// | folderMissing | once that folder is there | yes |
/// | outOfReach | not now | not now |
/// | back, gone | – | – |
enum class TrashedState {
  whole,
  changed,        ///< Somebody has written to it since it was moved.
  partlyDeleted,  ///< What a deletion left that was stopped or failed.
  blocked,        ///< There is something newer in the place that it came from.
  folderMissing,  ///< The folder that it came from isn't there any more.
  outOfReach,     ///< Nobody can tell now: its disk isn't there, or can't be read.
  unidentified,   ///< It can't be told from others, since nobody could ask what it is when it was moved.
  back,           ///< It's in the place that it came from, changed or not.
  gone,
};

constexpr bool canBePutBack(TrashedState state) {
  return state == TrashedState::whole;
}
constexpr bool canBeDeleted(TrashedState state) {
  return state == TrashedState::whole || state == TrashedState::partlyDeleted
         || state == TrashedState::blocked || state == TrashedState::folderMissing;
}
/// It was seen there, be it changed or not.
constexpr bool isInTrash(TrashedState state) {
  return canBeDeleted(state) || state == TrashedState::changed;
}
constexpr bool hasLeftTrash(TrashedState state) {
  return state == TrashedState::back || state == TrashedState::gone;
}

/// Looks at things that were moved to the Trash, on whatever volume. It opens each Trash once, so it's made
/// for one look and not kept:
///
///     TrashLook look;
///     for (const TrashItem& item : moved | std::views::reverse)
///       if (canBePutBack(look.at(item))) offer(item);
///
/// It looks at the things themselves, not at what is in them. Whoever moves or deletes one takes hold of it
/// first, and asks again.
class TrashLook {
 public:
  /// Ask once for each, the latest first: of several from one place, only that one can go back.
  TrashedState at(const TrashItem& item);
  /// The place in which `at` has just found `item`, in the Trash that it holds.
  HeldPlace placeOf(const TrashItem& item) const;
  /// Has the disk keep what has left the Trash in which `at` looked for `item`. False when it can't: then all
  /// of that may lie there again once the disk is back.
  bool settle(const TrashItem& item) const;

  /// Whether `found`, which has the name of `item` in its Trash, is that very item, changed or not.
  static bool isItself(const TrashItem& item, const FileResourceIdentity& found);

  /// Another disk in its place doesn't count. But that of the home's own Trash is always there: where it has
  /// another number, the home was copied to a new disk or restored, and its things are others now.
  static bool isDiskThere(const TrashItem& item);

 private:
  struct Folder {
    HeldPlace anyPlace;
    Descriptor readable;
    Volume volume;
    std::optional<bool> isSettled = {};  ///< Asked once something has left.
  };
  /// Nothing when it's no Trash, or can't be read: then nobody knows what has gone from it.
  static std::optional<Folder> openTrashAround(const Path& item);

  std::map<Path, std::optional<Folder>> folders_;
  std::set<Path> placesToReturnTo_;
};
