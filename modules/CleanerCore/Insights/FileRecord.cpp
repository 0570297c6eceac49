#include "CleanerCore/Insights/FileRecord.h"

#include "CleanerCore/Insights/FileOrder.h"

namespace {

auto orderKey(const FileRecord& record) {
  return fileOrderKey(record.status.allocatedSize, record.status.modified, record.url);
}

}  // namespace

FileInsight FileRecord::insight(FileInsightKind kind, std::string_view detail, CleanupSafety safety,
                                std::optional<FileResourceIdentity> identity) const {
  return FileInsight::make(
      {.url = url,
       .sizeBytes = status.allocatedSize,
       .lastModified = status.modified,
       .resourceIdentity = std::move(identity),
       .changed = status.changed,
       .linkCount = status.isFile() ? std::optional<std::int64_t>(status.linkCount) : std::nullopt,
       .kind = kind,
       .detail = std::string(detail),
       .safety = safety});
}

bool RecordPrecedes::precedes(const FileRecord& left, const FileRecord& right) {
  return orderKey(left) < orderKey(right);
}
