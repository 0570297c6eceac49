#pragma once

#include <functional>

#include "CleanerCore/Trash/ManualTrashLedger.h"
#include "foundation/FileError.h"

/// Why the ledger was not changed. What was stored before stays as it is.
struct ManualTrashLedgerStoreError {
  enum class Kind {
    unreadableFileInPlace,  ///< Something is there that this program can't read, so it isn't replaced.
    lockUnavailable,        ///< Another one held the lock for too long.
    failed,                 ///< The system refused; see `cause`.
  };
  using enum Kind;

  Kind kind;
  FileError cause = {};

  /// For the log, without paths: "lockUnavailable", "NSPOSIXErrorDomain 28".
  std::string text() const;

  bool operator==(const ManualTrashLedgerStoreError&) const = default;
};

/// Nothing when the ledger can't be read.
using ManualTrashLedgerLoad = std::optional<ManualTrashLedger::Entries>;

/// Keeps the list of what the user moved to the Trash in a file.
///
///     store.update([&](auto ledger) {
///       return ManualTrashLedger::removing(result.purged, std::move(ledger));
///     });
///
/// Every call reads the disk anew and may come from any thread and process. The file is replaced whole, so
/// readers need no lock. One that can't be read, or was written by a later version, is never touched.
struct ManualTrashLedgerStore {
  Path directory;

  /// The one beside the history of cleanups; nothing for a user without a home folder.
  static std::optional<ManualTrashLedgerStore> standard();

  Path file() const { return directory / "manual-trash-ledger.json"; }
  /// An empty ledger when there is none yet.
  ManualTrashLedgerLoad load() const;

  /// Writes what `change` makes of the ledger, while nobody else can change it. Waits its turn.
  std::expected<void, ManualTrashLedgerStoreError> update(
      const std::function<ManualTrashLedger::Entries(ManualTrashLedger::Entries)>& change) const;
};
