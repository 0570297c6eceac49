/*
 * Keeps the home folder bookmark in step with the settings and publishes it together with the last
 * error. A new grant is checked, then saved, then published. `resolvedBookmark` may change state:
 * it revokes a bookmark that no longer works.
 */
#include "TidewellUI/Session/HomeAccessBookmarkStore.h"

#include "foundation/HostFolders.h"

HomeAccessBookmarkStore::HomeAccessBookmarkStore(Settings& settings, std::string_view storageKey)
    : document_(settings, storageKey) {
  const auto saved = document_.load();
  bookmark = saved.value;
  if (!saved.fault) return;
  // The fault's text is captured by value, since the message is worded later, when a
  // `TidewellCopy` is at hand.
  lastErrorMessage = Message([fault = saved.fault->message()](const TidewellCopy& copy) {
    return copy.homeAccessLoadFailed(fault);
  });
  document_.settle(std::nullopt);
}

bool HomeAccessBookmarkStore::grantAccess(const Path& chosen) {
  const auto refuse = [&](const std::string& reason) {
    lastErrorMessage =
        Message([reason](const TidewellCopy& copy) { return copy.homeAccessSaveFailed(reason); });
    return false;
  };
  auto granted = HomeAccessBookmark::of(chosen, HostFolders().home());
  if (!granted) return refuse(granted.error().message());
  // Saved before it is published, so a failure at either step leaves the earlier bookmark in
  // place.
  if (const auto saved = document_.save(*granted); !saved) return refuse(saved.error().message());
  bookmark = *std::move(granted);
  lastErrorMessage = std::nullopt;
  return true;
}

void HomeAccessBookmarkStore::revokeAccess() {
  bookmark = std::nullopt;
  document_.remove();
  lastErrorMessage = std::nullopt;
}

std::optional<ResolvedHomeAccessBookmark> HomeAccessBookmarkStore::resolvedBookmark() {
  // The first `*` reaches the optional inside the published value; the check is on that optional.
  if (!*bookmark) return std::nullopt;
  auto resolved = (*bookmark)->resolve(HostFolders().home());
  if (resolved && !resolved->bookmarkWasStale) return *std::move(resolved);
  // Comes before the message is set, because `revokeAccess` clears the last error.
  revokeAccess();
  // No fault here means that the bookmark resolved but was stale, which gets the message about
  // expiry.
  const auto fault = resolved ? std::nullopt : std::optional(resolved.error().message());
  lastErrorMessage = Message([fault](const TidewellCopy& copy) {
    return fault ? copy.homeAccessResolveFailed(*fault) : copy.homeAccessExpiredMessage();
  });
  return std::nullopt;
}

void HomeAccessBookmarkStore::clearError() {
  lastErrorMessage = std::nullopt;
}
