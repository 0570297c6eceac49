#pragma once

#include "TidewellUI/Session/ChosenFolderError.h"
#include "foundation/Record.h"

struct ResolvedHomeAccessBookmark;

/// The user's leave to look into the home folder, given by choosing that folder or its "Library".
struct HomeAccessBookmark {
  std::string fallbackPath = {};  ///< The chosen folder.
  std::string effectiveHomeFallbackPath = {};
  Data bookmarkData = {};
  Date createdAt = {};

  static std::expected<HomeAccessBookmark, ChosenFolderError> of(const Path& selected,
                                                                 const Path& currentHome);
  std::expected<ResolvedHomeAccessBookmark, FileError> resolve(const Path& currentHome) const;

  static constexpr auto fields() {
    return recordFields(
        field("fallbackPath", &HomeAccessBookmark::fallbackPath),
        fieldOrDefault("effectiveHomeFallbackPath", &HomeAccessBookmark::effectiveHomeFallbackPath),
        field("bookmarkData", &HomeAccessBookmark::bookmarkData),
        field("createdAt", &HomeAccessBookmark::createdAt));
  }
  /// Older ones don't name the home.
  static std::expected<HomeAccessBookmark, JsonError> fromJson(const Json& json);
  bool operator==(const HomeAccessBookmark&) const = default;
};

struct ResolvedHomeAccessBookmark {
  Path grantedURL = {};  ///< What to hold access to during a scan.
  Path effectiveHomeDirectory = {};
  bool bookmarkWasStale = false;  ///< The folder is no longer the user's home: don't use it.
  HomeAccessBookmark originalBookmark = {};

  bool operator==(const ResolvedHomeAccessBookmark&) const = default;
};
