#pragma once

#include <span>

#include "CleanerCore/Insights/DuplicateKeeperRecommendation.h"
#include "CleanerCore/Insights/FileInsight.h"

/// Files with the same content. The first one is to be kept, and each other one is a copy that may go.
///
/// No two of them are the same file under two names, so that removing all but one never removes the last.
struct DuplicateFileGroup {
  /// Begins with the SHA-256 of the content.
  std::string id = {};
  std::int64_t sizeBytes = 0;  ///< Of one copy.
  std::vector<FileInsight> files = {};

  /// A group with these fields: the files are put in order, and of those that are one file under several
  /// names only the first stays. A negative size is 0.
  static DuplicateFileGroup make(DuplicateFileGroup fields);

  /// Says in each file how many copies there are. For whenever their number has changed.
  void countInDetails();

  bool isOfContent(std::string_view digest) const { return id.starts_with(digest); }
  bool hasDuplicates() const { return files.size() > 1; }
  const FileInsight* keeper() const { return files.empty() ? nullptr : &files.front(); }
  std::span<const FileInsight> extraFiles() const;
  /// What removing the extra files frees. Those that have other names free nothing.
  std::int64_t reclaimableExtraBytes() const;
  std::int64_t hardLinkedExtraBytes() const;
  bool hasHardLinkedExtras() const;
  /// Whether each extra file is called a copy of one beside it, or is a download that was put away, so that
  /// nobody needs it where it lies. Of others only people know.
  bool hasClearOriginal() const;
  /// Whether something else may delete the copy some day: another device, or a backup that keeps only its
  /// latest days.
  static bool mayGoByItself(const FileInsight& copy);
  /// Nothing when there are no duplicates.
  std::optional<DuplicateKeeperRecommendation> keeperRecommendation() const;

  /// A stored group is read as it was stored.
  static constexpr auto fields() {
    return recordFields(field("id", &DuplicateFileGroup::id),
                        field("sizeBytes", &DuplicateFileGroup::sizeBytes),
                        field("files", &DuplicateFileGroup::files));
  }
  bool operator==(const DuplicateFileGroup&) const = default;
};
