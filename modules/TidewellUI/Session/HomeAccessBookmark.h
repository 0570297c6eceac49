#pragma once

#include "foundation/FileError.h"
#include "foundation/Record.h"

/// Why an item can't stand for access to the user's home.
struct HomeAccessBookmarkError {
  enum class Kind {
    notDirectory,
    notCurrentUserHome,
    unreachable,  ///< The system refused; see `cause`.
  };
  using enum Kind;

  Kind kind;
  Path path = {};
  FileError cause = {};

  /// In English.
  std::string message() const;

  bool operator==(const HomeAccessBookmarkError&) const = default;
};

struct ResolvedHomeAccessBookmark;

/// The user's leave to look into the home folder, given by choosing that folder or its "Library".
struct HomeAccessBookmark {
  std::string fallbackPath = {};  ///< The chosen folder.
  std::string effectiveHomeFallbackPath = {};
  Data bookmarkData = {};
  Date createdAt = {};

  static std::expected<HomeAccessBookmark, HomeAccessBookmarkError> of(const Path& selected,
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
