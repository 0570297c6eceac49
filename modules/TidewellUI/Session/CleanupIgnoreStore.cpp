/*
 * Keeps the hidden candidates as a sorted list, in memory and in a settings document. Changes
 * build a new list and pass it through `replaceItems`, which publishes it only after it was saved.
 * The constructor sets what it loads directly, and turns a fault, a damaged or an unreadable
 * settings file into an untold loss. While that loss stands, expired items aren't pruned;
 * `noteLossWasTold` ends this state.
 */
#include "TidewellUI/Session/CleanupIgnoreStore.h"

#include <algorithm>

#include "TidewellUI/Session/StoredCopy.h"
#include "TidewellUI/Wording/SkippedItemTexts.h"
#include "text/Collation.h"

namespace {

void sortLatestFirst(std::vector<IgnoredCleanupItem>& items, AppLanguage language) {
  const auto byPath = Collation::likeFileManager(rawValue(language));
  std::ranges::stable_sort(items, [&](const IgnoredCleanupItem& left, const IgnoredCleanupItem& right) {
    // Things hidden at the same moment need a second order, so they go by path in the collation of
    // the stored language.
    if (left.ignoredAt != right.ignoredAt) return left.ignoredAt > right.ignoredAt;
    return byPath(left.path, right.path);
  });
}

}  // namespace

CleanupIgnoreStore::CleanupIgnoreStore(Settings& settings, std::string_view storageKey)
    : document_(settings, storageKey) {
  auto saved = document_.load();
  if (saved.value) {
    sortLatestFirst(*saved.value, storedCopy(settings).language);
    items = *std::move(saved.value);
  }
  if (saved.fault) {
    // `items` has been set by now, so it tells what was rescued: with 3 readable items the text
    // speaks of some, with none of the whole list.
    noteLoss([isAllLost = items->empty(), fault = saved.fault->message()](const auto& copy) {
      return isAllLost ? copy.ignoreListLoadFailed(fault)
                       : copy.text("숨긴 항목 가운데 일부를 불러오지 못했습니다. 저장된 목록은 백업했습니다.",
                                   "Some hidden items could not be loaded. The saved list was backed up.");
    });
  } else if (const auto damaged = settings.damagedFile()) {
    noteLoss([file = *damaged](const auto& copy) {
      return copy.text("설정 파일이 손상되어 새로 만들었습니다. 손상된 파일은 여기에 있습니다: {}",
                       "The settings were damaged, so Pebblo made new ones. The damaged file is here: {}",
                       tildeAbbreviatedPath(file));
    });
  } else if (const auto unreadable = settings.unreadableFile()) {
    noteLoss([file = *unreadable](const auto& copy) {
      return copy.text("지금은 설정을 읽지 못합니다. 설정 파일은 여기에 있습니다: {}",
                       "The settings can't be read now. Their file is here: {}", tildeAbbreviatedPath(file));
    });
  } else {
    pruneExpired();
  }
}

void CleanupIgnoreStore::noteLoss(Message::Words what) {
  // Kept twice, because a later change replaces or clears `lastErrorMessage`, while `untoldLoss_`
  // has to last until `noteLossWasTold`.
  untoldLoss_ = Message([what = std::move(what)](const TidewellCopy& copy) {
    return what(copy) + "\n"
           + copy.text("숨겼던 것이 다시 보일 수 있어 아무것도 골라 두지 않았습니다.",
                       "What you had hidden may be offered again, so nothing was chosen for you.");
  });
  lastErrorMessage = untoldLoss_;
}

std::vector<IgnoredCleanupItem> CleanupIgnoreStore::activeItems(Date now) const {
  std::vector<IgnoredCleanupItem> active;
  std::ranges::copy_if(*items, std::back_inserter(active),
                       [&](const IgnoredCleanupItem& item) { return item.isActive(now); });
  return active;
}

std::set<std::string> CleanupIgnoreStore::activeIDs(Date now) const {
  std::set<std::string> ids;
  for (const IgnoredCleanupItem& item : *items)
    if (item.isActive(now)) ids.insert(item.id);
  return ids;
}

bool CleanupIgnoreStore::ignore(const CleanupCandidate& candidate, CleanupIgnoreDuration duration, Date now) {
  const auto options = ignoreDurationOptions(candidate);
  if (std::ranges::find(options, duration) == options.end()) return false;
  // Starting from the active items means that hiding something also drops what has expired.
  auto changed = activeItems(now);
  // An earlier entry for the same candidate gives way, so hiding it again renews the time and the
  // duration and lists it once.
  std::erase_if(changed, [&](const IgnoredCleanupItem& item) { return item.id == candidate.id; });
  changed.push_back(IgnoredCleanupItem::of(candidate, now, duration));
  sortLatestFirst(changed, storedCopy(document_.settings()).language);
  if (!replaceItems(std::move(changed))) return false;
  // This has to follow `replaceItems`, which clears the message when it succeeds. The item counts
  // as hidden even if the settings still have to reach the disk.
  if (document_.settings().hasUnsavedChanges()) warnUntilSaved();
  return true;
}

void CleanupIgnoreStore::warnUntilSaved() {
  const Message warning(&TidewellCopy::changesNotSavedWarning);
  lastErrorMessage = warning;
  savings_ = document_.settings().observe([this, warning] {
    // Another message may have taken the place of the warning meanwhile, and that one has to stay.
    if (!document_.settings().hasUnsavedChanges() && *lastErrorMessage == warning)
      lastErrorMessage = std::nullopt;
  });
}

bool CleanupIgnoreStore::removeItem(const std::string& id) {
  // Works on the whole list, so expired items stay. An unknown id leaves the list equal, which
  // `replaceItems` answers with false.
  auto changed = *items;
  std::erase_if(changed, [&](const IgnoredCleanupItem& item) { return item.id == id; });
  return replaceItems(std::move(changed));
}

bool CleanupIgnoreStore::removeAll() {
  return replaceItems({});
}

bool CleanupIgnoreStore::pruneExpired(Date now) {
  if (untoldLoss_) return false;  // The next start would find no fault any more, and nobody would hear of it.
  return replaceItems(activeItems(now));
}

void CleanupIgnoreStore::noteLossWasTold() {
  // The exchange clears the loss and tells whether there was one, so a second call does nothing.
  if (!std::exchange(untoldLoss_, std::nullopt)) return;
  document_.settle(items->empty() ? std::nullopt : std::optional(*items));
  document_.settings().forgetDamagedFile();
}

bool CleanupIgnoreStore::replaceItems(std::vector<IgnoredCleanupItem> changed) {
  // An equal list is neither saved nor counted as a change, and a message that is showing stays.
  if (changed == *items) return false;
  // Saving comes first: when it fails, `items` still has the old list and only the message
  // changes.
  if (const auto saved = document_.save(changed); !saved) {
    lastErrorMessage = Message([reason = saved.error().message()](const TidewellCopy& copy) {
      return copy.ignoreListSaveFailed(reason);
    });
    return false;
  }
  items = std::move(changed);
  lastErrorMessage = std::nullopt;
  return true;
}
