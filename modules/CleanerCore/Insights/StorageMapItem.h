#pragma once

#include <cstdint>

#include "foundation/Record.h"

/// How much one folder of the storage map holds.
struct StorageMapItem {
  std::string id = {};  ///< The path.
  Path url = {};
  std::string displayName = {};
  std::int64_t sizeBytes = 0;
  std::int64_t itemCount = 0;
  bool isTruncated = false;  ///< There is more than was counted.

  /// An item with these fields; the id follows from the path, and negative numbers are 0.
  static StorageMapItem make(StorageMapItem fields);

  /// A stored item is read as it was stored.
  static constexpr auto fields() {
    return recordFields(
        field("id", &StorageMapItem::id), field("url", &StorageMapItem::url),
        field("displayName", &StorageMapItem::displayName), field("sizeBytes", &StorageMapItem::sizeBytes),
        field("itemCount", &StorageMapItem::itemCount), field("isTruncated", &StorageMapItem::isTruncated));
  }
  bool operator==(const StorageMapItem&) const = default;
};
