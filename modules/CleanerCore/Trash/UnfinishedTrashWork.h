#pragma once

#include "CleanerCore/History/CleanupAuditEntry.h"
#include "CleanerCore/Model/RestoreResult.h"
#include "CleanerCore/Model/TrashPurgeResult.h"
#include "foundation/FileLock.h"

/// What somebody has the program move to the Trash, put back or delete from there. It's noted on the disk
/// while that goes on, since a program that is killed can't record it any more: what had been done by then,
/// the disk tells afterwards.
struct UnfinishedTrashWork {
  Uuid id = Uuid::random();  ///< That of its entry in the history.
  Date startedAt = Date::now();
  CleanupAuditSource source = {};
  // One of these
  std::vector<CleanupCandidate> moving = {};
  std::vector<CleanedItem> restoring = {};
  std::vector<TrashItem> purging = {};
  TrashPurgeScope purgeScope = {};

  /// Takes out what lay on disks that aren't there now, as work of its own that can be looked at once they
  /// are.
  std::optional<UnfinishedTrashWork> takeOutOfReach();
  bool isEmpty() const { return moving.empty() && restoring.empty() && purging.empty(); }

  // Look at the disk for what is left of it.
  CleanResult moved() const;
  RestoreResult restored() const;
  TrashPurgeResult purged() const;

  static constexpr auto fields() {
    using T = UnfinishedTrashWork;
    return recordFields(fieldOrDefault("id", &T::id), field("startedAt", &T::startedAt),
                        field("source", &T::source), field("moving", &T::moving),
                        field("restoring", &T::restoring), field("purging", &T::purging),
                        field("purgeScope", &T::purgeScope));
  }
};

/// Such a note in a file of its own. As long as this object lives, nobody else takes the work for unfinished.
class TrashWorkNote {
 public:
  /// Nothing when the note can't be written.
  static std::optional<TrashWorkNote> write(const UnfinishedTrashWork& work, const Path& folder);
  /// Those of work that has ended without being recorded, because its program was killed or the disk was
  /// full.
  static std::vector<TrashWorkNote> leftovers(const Path& folder);

  /// Nothing when the note can't be read.
  std::optional<UnfinishedTrashWork> work() const;
  /// To be called once the work is recorded: else the note stays for the next start.
  void remove() const;
  /// Now it's about this work.
  void replace(const UnfinishedTrashWork& work) const;

 private:
  TrashWorkNote(Path file, FileLock lock) : file_(std::move(file)), lock_(std::move(lock)) {}

  Path file_;
  FileLock lock_;
};
