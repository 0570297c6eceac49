#include "CleanerCore/Trash/ManualTrashLedger.h"

#include <map>
#include <tuple>
#include <unordered_map>
#include <unordered_set>

namespace {

std::unordered_set<std::string> keysOf(const std::vector<TrashItem>& items) {
  std::unordered_set<std::string> keys;
  for (const TrashItem& item : items) keys.insert(item.key());
  return keys;
}

}  // namespace

ManualTrashLedgerEntry ManualTrashLedgerEntry::withRemainingIdentity(
    const FileResourceIdentity& remaining) const {
  ManualTrashLedgerEntry entry = *this;
  entry.identity = remaining;
  entry.sizeBytes = 0;
  entry.isSizeLowerBound = true;
  entry.isPartlyDeleted = true;
  return entry;
}

Json ManualTrashLedgerEntry::toJson() const {
  Json json = recordToJson(*this);
  if (!isPartlyDeleted) json.object()->erase("isPartlyDeleted");
  return json;
}

TrashItem ManualTrashLedgerEntry::trashItem() const {
  return {.url = Path(trashPath),
          .identity = identity,
          .sizeBytes = sizeBytes,
          .isSizeLowerBound = isSizeLowerBound,
          .originalURL = Path(originalPath),
          .isPartlyDeleted = isPartlyDeleted};
}

ManualTrashLedger::Entries ManualTrashLedger::entries(const std::vector<CleanedItem>& items,
                                                      CleanupAuditSource source, Date movedAt) {
  Entries entries;
  for (const CleanedItem& item : items) {
    if (!item.destinationURL || !item.restoreSourceIdentity) continue;
    const CleanupCandidate& candidate = item.candidate;
    entries.push_back({.id = Uuid::random(),
                       .source = source,
                       .categoryRawValue = std::string(rawValue(candidate.category)),
                       .originalPath = candidate.url.bytes(),
                       .trashPath = item.destinationURL->standardized().bytes(),
                       .identity = *item.restoreSourceIdentity,
                       .sizeBytes = candidate.sizeBytes,
                       .isSizeLowerBound = candidate.hasUnreadContent,
                       .movedAt = movedAt});
  }
  return entries;
}

ManualTrashLedger::Entries ManualTrashLedger::appending(Entries added, Entries ledger) {
  std::map<std::string, ManualTrashLedgerEntry> byPlace;
  for (Entries* entries : {&ledger, &added})
    for (ManualTrashLedgerEntry& entry : *entries) byPlace[entry.trashPath] = entry;

  Entries merged;
  for (auto& [place, entry] : byPlace) merged.push_back(std::move(entry));
  std::ranges::sort(merged, {},
                    [](const ManualTrashLedgerEntry& entry) { return std::tuple(entry.movedAt, entry.id); });
  if (merged.size() > maximumEntryCount)
    merged.erase(merged.begin(), merged.end() - static_cast<std::ptrdiff_t>(maximumEntryCount));
  return merged;
}

ManualTrashLedger::Entries ManualTrashLedger::removing(const std::vector<TrashItem>& gone, Entries ledger) {
  const auto keys = keysOf(gone);
  std::erase_if(ledger,
                [&](const ManualTrashLedgerEntry& entry) { return keys.contains(entry.trashItem().key()); });
  return ledger;
}

ManualTrashLedger::Entries ManualTrashLedger::replacingRemains(const std::vector<TrashPurgeFailure>& failures,
                                                               Entries ledger) {
  std::unordered_map<std::string, const TrashPurgeFailure*> remains;
  for (const TrashPurgeFailure& failure : failures)
    if (failure.remainingIdentity) remains[failure.item.key()] = &failure;
  for (ManualTrashLedgerEntry& entry : ledger) {
    const auto found = remains.find(entry.trashItem().key());
    if (found == remains.end()) continue;
    const auto& [key, failure] = *found;
    if (failure->isPartlyDeleted) entry = entry.withRemainingIdentity(*failure->remainingIdentity);
    entry.identity = *failure->remainingIdentity;
  }
  return ledger;
}
