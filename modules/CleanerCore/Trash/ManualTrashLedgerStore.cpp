#include "CleanerCore/Trash/ManualTrashLedgerStore.h"

#include "foundation/FileLock.h"
#include "foundation/HostFolders.h"
#include "foundation/RecordFile.h"
#include "foundation/SerialQueue.h"

namespace {

constexpr std::int64_t currentSchemaVersion = 1;
constexpr double lockTimeout = 5;

struct LedgerFile {
  std::int64_t schemaVersion = currentSchemaVersion;
  ManualTrashLedger::Entries entries = {};

  static constexpr auto fields() {
    return recordFields(fieldOrDefault("schemaVersion", &LedgerFile::schemaVersion),
                        field("entries", &LedgerFile::entries));
  }
};

std::unexpected<ManualTrashLedgerStoreError> failure(ManualTrashLedgerStoreError::Kind kind,
                                                     const FileError& cause = {}) {
  return std::unexpected(ManualTrashLedgerStoreError{kind, cause});
}

}  // namespace

std::string ManualTrashLedgerStoreError::text() const {
  switch (kind) {
    case unreadableFileInPlace:
      return "unreadableFileInPlace";
    case lockUnavailable:
      return "lockUnavailable";
    case failed:
      break;
  }
  return "NSPOSIXErrorDomain " + std::to_string(cause.code);
}

std::optional<ManualTrashLedgerStore> ManualTrashLedgerStore::standard() {
  const auto ownData = HostFolders().ownData();
  if (!ownData) return std::nullopt;
  return ManualTrashLedgerStore{*ownData};
}

ManualTrashLedgerLoad ManualTrashLedgerStore::load() const {
  auto stored = loadRecord<LedgerFile>(file());
  if (!stored || stored->schemaVersion > currentSchemaVersion) return std::nullopt;
  return std::move(stored->entries);
}

std::expected<void, ManualTrashLedgerStoreError> ManualTrashLedgerStore::update(
    const std::function<ManualTrashLedger::Entries(ManualTrashLedger::Entries)>& change) const {
  using enum ManualTrashLedgerStoreError::Kind;
  // The lock only keeps others out; this keeps our own threads in order.
  static SerialQueue& queue = *new SerialQueue;
  return queue.run([&]() -> std::expected<void, ManualTrashLedgerStoreError> {
    if (!load()) return failure(unreadableFileInPlace);
    if (const auto made = files::makeFolders(directory); !made) return failure(failed, made.error());
    const auto lock = FileLock::take(directory / "manual-trash-ledger.lock", lockTimeout);
    if (!lock) return failure(lockUnavailable, lock.error());

    auto entries = load();  // Others may have written since.
    if (!entries) return failure(unreadableFileInPlace);
    const auto text = toJson(LedgerFile{.entries = change(*std::move(entries))}).write({.pretty = true});
    if (!text) return failure(failed, {EINVAL});
    const auto written = files::write(file(), *text);
    if (!written) return failure(failed, written.error());
    return {};
  });
}
