#pragma once

#include <vector>

#include "CleanerCore/Model/FileResourceIdentity.h"
#include "foundation/Numbers.h"

/// Something that lies directly in the Trash, as it was when it was measured or moved there.
struct TrashItem {
  Path url = {};
  FileResourceIdentity identity = {};
  std::int64_t sizeBytes = 0;     ///< What it and everything in it take on the disk.
  bool isSizeLowerBound = false;  ///< Part of it could not be measured.
  /// It holds a file under one more name that another item holds, too; only that one counts its bytes.
  bool excludesBytesCountedElsewhere = false;
  // Known of what was moved there from here
  std::optional<Path> originalURL = {};  ///< Where it came from.
  bool isPartlyDeleted = false;          ///< It's what a deletion left that was stopped or failed.

  /// Tells it from everything else that lies or lay in the Trash, whatever links lead to it, and stays the
  /// same when a part of it is deleted. Names alone won't do: there they are soon used again.
  std::string key() const;

  static constexpr auto fields() {
    return recordFields(field("url", &TrashItem::url), field("identity", &TrashItem::identity),
                        field("sizeBytes", &TrashItem::sizeBytes),
                        field("isSizeLowerBound", &TrashItem::isSizeLowerBound),
                        field("excludesBytesCountedElsewhere", &TrashItem::excludesBytesCountedElsewhere),
                        fieldOrDefault("originalURL", &TrashItem::originalURL),
                        fieldOrDefault("isPartlyDeleted", &TrashItem::isPartlyDeleted));
  }
  bool operator==(const TrashItem&) const = default;
};

inline std::int64_t trashItemsTotalBytes(const std::vector<TrashItem>& items) {
  return saturatingTotal(items, &TrashItem::sizeBytes);
}
