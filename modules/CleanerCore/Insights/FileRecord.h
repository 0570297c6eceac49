#pragma once

#include "CleanerCore/Insights/FileInsight.h"
#include "CleanerCore/Insights/SecuritySignal.h"
#include "foundation/FileStatus.h"

/// What an insight scan notes of a file, or of a folder that it measures as a whole. Only those that get into
/// a list become a `FileInsight`.
struct FileRecord {
  Path url = {};
  FileStatus status = {};  ///< The sizes of a folder are those of its contents.
  std::optional<SecuritySignal> signal = {};
  bool isInWorkplace = false;   ///< Where others may need it; see `Wholes.h`.
  bool isInToolFolder = false;  ///< What lies there is cleared away and made anew.

  FileInsight insight(FileInsightKind kind, std::string_view detail, CleanupSafety safety,
                      std::optional<FileResourceIdentity> identity) const;
  /// With the identity that it has now.
  FileInsight insight(FileInsightKind kind, std::string_view detail, CleanupSafety safety) const {
    return insight(kind, detail, safety, FileResourceIdentity::of(url));
  }
};

/// The largest first, then the oldest, then by path. Compares what pointers lead to.
struct RecordPrecedes {
  bool operator()(const auto& left, const auto& right) const { return precedes(*left, *right); }

 private:
  static bool precedes(const FileRecord& left, const FileRecord& right);
};
