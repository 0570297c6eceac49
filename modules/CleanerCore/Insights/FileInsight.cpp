#include "CleanerCore/Insights/FileInsight.h"

#include <algorithm>

#include "CleanerCore/Insights/FileOrder.h"
#include "foundation/Utf8.h"

FileInsight FileInsight::make(FileInsight fields) {
  fields.url = fields.url.standardized();
  fields.id = std::string(rawValue(fields.kind)) + ":" + fields.url.bytes();
  fields.displayName = validUtf8(fields.url.name());
  fields.parentPath = fields.url.parent().bytes();
  fields.sizeBytes = std::max<std::int64_t>(fields.sizeBytes, 0);
  return fields;
}

bool FileInsight::isUnchanged() const {
  return resourceIdentity && FileResourceIdentity::of(url) == resourceIdentity;
}

CleanupCandidate FileInsight::cleanupCandidate(CleanupCategory category) const {
  return CleanupCandidate::make({.url = url,
                                 .displayName = displayName,
                                 .category = category,
                                 .sizeBytes = sizeBytes,
                                 .lastModified = lastModified,
                                 .resourceIdentity = resourceIdentity,
                                 .safety = safety});
}

bool insightFilePrecedes(const FileInsight& left, const FileInsight& right) {
  return fileOrderKey(left.sizeBytes, left.lastModified, left.url)
         < fileOrderKey(right.sizeBytes, right.lastModified, right.url);
}
