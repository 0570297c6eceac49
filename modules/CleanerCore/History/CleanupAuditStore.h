#pragma once

#include "CleanerCore/History/CleanupAuditEntry.h"

/// Keeps the history of cleanups in one file, newest first, each entry linked to the one before it.
///
///     CleanupAuditStore store(CleanupAuditStore::defaultFileURL());
///     if (!store.appendReportingSuccess(entry)) tellThatNothingWasRecorded();
///
/// Stores of one file may be used by any thread and process at once. Every call waits for its turn and for
/// the disk, so it belongs off the main thread. At every moment, also when the program is killed or the
/// power fails, the file holds the history as it was before a call or after it.
///
/// A history that is damaged, too large or unreadable is never deleted: the next append keeps it beside the
/// new one, which begins with whatever entries could still be read. If it can't be kept, nothing is written.
class CleanupAuditStore {
 public:
  /// The number of entries that a history holds.
  static constexpr std::int64_t defaultLimit = 100;

  static Path defaultFileURL();

  explicit CleanupAuditStore(const Path& fileURL) : fileURL_(fileURL.standardized()) {}
  const Path& fileURL() const { return fileURL_; }

  /// The newest entries; none when there is no history or nothing of it can be read. Brings a sound file
  /// into the form that an append would give it.
  std::vector<CleanupAuditEntry> loadEntries(std::int64_t limit = defaultLimit) const;

  /// Something is there of which not all could be read. The next append keeps it beside the new history.
  bool isDamaged() const;

  struct Appended {
    std::vector<CleanupAuditEntry> entries = {};  ///< The history as written, or as it would have been.
    bool isWritten = false;                       ///< It's on the disk, and the new entry is in it.
  };
  /// Adds an entry at its time. With a limit below 1 it empties the history instead.
  Appended appendReturningEntries(const CleanupAuditEntry& entry, std::int64_t limit = defaultLimit) const;
  bool appendReportingSuccess(const CleanupAuditEntry& entry, std::int64_t limit = defaultLimit) const {
    return appendReturningEntries(entry, limit).isWritten;
  }
  std::vector<CleanupAuditEntry> append(const CleanupAuditEntry& entry,
                                        std::int64_t limit = defaultLimit) const {
    return appendReturningEntries(entry, limit).entries;
  }

  /// Makes `entries` the whole history, all linked anew. What the file held is gone.
  void replaceAll(std::vector<CleanupAuditEntry> entries, std::int64_t limit = defaultLimit) const;

 private:
  Path fileURL_;
};
