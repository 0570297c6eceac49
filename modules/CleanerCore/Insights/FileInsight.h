#pragma once

#include "CleanerCore/Model/CleanupCandidate.h"

/// What made a file worth a look.
enum class FileInsightKind { largeFile, download, duplicate, securitySignal };
constexpr auto enumNames(FileInsightKind) {
  return caseNames("largeFile", "download", "duplicate", "securitySignal");
}

/// A file that an insight scan points out to the user.
///
///     auto insight = FileInsight::make(
///         {.url = file, .sizeBytes = size, .kind = FileInsightKind::largeFile});
///
/// A scan fills it in `FileRecord::insight`, from what the disk says of the file.
struct FileInsight {
  /// The kind and the place: a file that is both large and a download is two insights.
  std::string id = {};
  Path url = {};
  std::string displayName = {};
  std::string parentPath = {};
  std::int64_t sizeBytes = 0;
  std::optional<Date> lastModified = {};
  std::optional<FileResourceIdentity> resourceIdentity = {};  ///< As it was when the file was found.
  Date changed = {};                                          ///< `FileStatus::changed` of then. Not stored.
  bool mayVanish = false;  ///< Of a copy: another device, such as a phone, may clear it. Not stored.
  std::optional<std::int64_t> linkCount = {};  ///< Names that the file has.
  FileInsightKind kind = {};
  std::string detail = {};  ///< In English. Others tell the cases apart by the exact text.
  CleanupSafety safety = CleanupSafety::manualReview;

  /// An insight with these fields; id, names and parent follow from the path. A negative size is 0.
  static FileInsight make(FileInsight fields);

  /// Removing it frees its bytes, as no other name leads to them.
  bool isSingleLinked() const { return linkCount.value_or(1) < 2; }

  /// Whether it's still the very file that was found. Asks the disk.
  bool isUnchanged() const;

  /// The file as something to clean up. It never starts out selected.
  CleanupCandidate cleanupCandidate(CleanupCategory category) const;

  /// A stored insight is read as it was stored.
  static constexpr auto fields() {
    return recordFields(
        field("id", &FileInsight::id), field("url", &FileInsight::url),
        field("displayName", &FileInsight::displayName), field("parentPath", &FileInsight::parentPath),
        field("sizeBytes", &FileInsight::sizeBytes), field("lastModified", &FileInsight::lastModified),
        field("resourceIdentity", &FileInsight::resourceIdentity),
        field("linkCount", &FileInsight::linkCount), field("kind", &FileInsight::kind),
        field("detail", &FileInsight::detail), field("safety", &FileInsight::safety));
  }
  bool operator==(const FileInsight&) const = default;
};

/// The order in which people see files: the largest first, then the oldest, then by path.
bool insightFilePrecedes(const FileInsight& left, const FileInsight& right);
