#pragma once

#include <map>
#include <optional>

#include "CleanerCore/Model/FileResourceIdentity.h"
#include "foundation/HeldItem.h"

enum class TrashItemPresence {
  present,
  gone,     ///< Nothing has its name any more, or another item has.
  unknown,  ///< Nobody can tell now, for example because its volume isn't there.
};

/// Tells whether these very items still lie in the Trash, changed or not, on whatever volume. It opens each
/// Trash once, so it is made for one look and not kept.
///
///     TrashPresence presence;
///     for (const TrashItem& item : moved)
///       if (presence.of(item.url, item.identity) == TrashItemPresence::gone) forget(item);
class TrashPresence {
 public:
  TrashItemPresence of(const Path& item, const FileResourceIdentity& identity);

 private:
  struct Folder {
    HeldPlace anyPlace;
    std::uint64_t volume;
  };
  /// Nothing when it's no Trash, or can't be read: then nobody knows what has gone from it.
  static std::optional<Folder> openTrashAround(const Path& item);

  std::map<Path, std::optional<Folder>> folders_;
};
