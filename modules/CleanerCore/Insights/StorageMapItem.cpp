#include "CleanerCore/Insights/StorageMapItem.h"

#include <algorithm>

StorageMapItem StorageMapItem::make(StorageMapItem fields) {
  fields.url = fields.url.standardized();
  fields.id = fields.url.bytes();
  fields.sizeBytes = std::max<std::int64_t>(fields.sizeBytes, 0);
  fields.itemCount = std::max<std::int64_t>(fields.itemCount, 0);
  return fields;
}
