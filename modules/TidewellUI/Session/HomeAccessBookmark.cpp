/*
 * Turns a folder the user chose into a bookmark that can be stored, and a stored bookmark back
 * into a folder to use. Both ways, the folder must be the current home or its "Library", which
 * `isReallyHomeOrLibrary` checks. Choosing fails with an error if it isn't; resolving succeeds but
 * marks the bookmark as stale.
 */
#include "TidewellUI/Session/HomeAccessBookmark.h"

#include "foundation/Bookmark.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"

namespace {

bool isHomeOrLibrary(const Path& path, const Path& currentHome) {
  const Path home = currentHome.standardized();
  // Without this, a home of "/" would let the root and "/Library" pass.
  if (home.isEmpty() || home == Path("/")) return false;
  // For a home of "/Users/me", this accepts "/Users/me" and "/Users/me/Library", but not
  // "/Users/me/Documents".
  return path.standardized() == home || path.standardized() == home / "Library";
}

/// Whether the folder is that place itself, and no link that leads there or elsewhere.
bool isReallyHomeOrLibrary(const Path& folder, const Path& currentHome) {
  const auto status = FileStatus::of(folder);
  // The path is checked as given and again with its links resolved, so a link higher up that leads
  // elsewhere is caught too.
  return status && !status->isLink() && isHomeOrLibrary(folder, currentHome)
         && isHomeOrLibrary(files::resolvingLinks(folder), currentHome);
}

}  // namespace

std::expected<HomeAccessBookmark, ChosenFolderError> HomeAccessBookmark::of(const Path& selected,
                                                                            const Path& currentHome) {
  using enum ChosenFolderError::Kind;
  const Path chosen = selected.standardized();
  // Started before the first look at the folder and held until the return, so it covers the checks
  // and the making of the bookmark.
  const auto access = ScopedAccess::start(chosen);
  if (!folderExists(chosen)) return std::unexpected(ChosenFolderError{notFolder, chosen});
  if (!isReallyHomeOrLibrary(chosen, currentHome))
    return std::unexpected(ChosenFolderError{notCurrentUserHome, chosen});
  auto bookmark = Bookmark::remember(chosen);
  // Keeps the underlying error, unlike the two refusals above, which have none.
  if (!bookmark) return std::unexpected(ChosenFolderError{unreachable, chosen, bookmark.error()});
  return HomeAccessBookmark{.fallbackPath = chosen.bytes(),
                            .effectiveHomeFallbackPath = currentHome.standardized().bytes(),
                            .bookmarkData = *std::move(bookmark),
                            .createdAt = Date::now()};
}

std::expected<ResolvedHomeAccessBookmark, FileError> HomeAccessBookmark::resolve(
    const Path& currentHome) const {
  const auto bookmark = Bookmark::resolve(bookmarkData);
  if (!bookmark) return std::unexpected(bookmark.error());
  const Path granted = bookmark->place.standardized();
  // Tested against the home of today, not the stored one, as the folder may have moved since.
  return ResolvedHomeAccessBookmark{
      .grantedURL = granted,
      .effectiveHomeDirectory = currentHome.standardized(),
      .bookmarkWasStale = bookmark->isStale || !isReallyHomeOrLibrary(granted, currentHome),
      .originalBookmark = *this};
}

std::expected<HomeAccessBookmark, JsonError> HomeAccessBookmark::fromJson(const Json& json) {
  auto bookmark = recordFromJson<HomeAccessBookmark>(json);
  // A missing field reads as an empty string, so the JSON itself is asked whether it was there.
  if (bookmark && !json.member("effectiveHomeFallbackPath"))
    bookmark->effectiveHomeFallbackPath = bookmark->fallbackPath;
  return bookmark;
}
