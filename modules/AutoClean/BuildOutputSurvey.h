#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "foundation/Date.h"
#include "foundation/Path.h"

/// What a folder takes on the disk, as far as it could be read.
struct PileSize {
  enum class Kind {
    exact,
    atLeast,  ///< Part of it could not be read, or it holds too much.
    unknown,  ///< Nothing of it could be read.
  };
  Kind kind = Kind::unknown;
  std::int64_t bytes = 0;

  static PileSize exact(std::int64_t bytes) { return {Kind::exact, bytes}; }
  static PileSize atLeast(std::int64_t bytes) { return {Kind::atLeast, bytes}; }
  static PileSize unknown() { return {}; }

  std::optional<std::int64_t> knownBytes() const {
    return kind == Kind::unknown ? std::nullopt : std::optional(bytes);
  }
  bool operator==(const PileSize&) const = default;
};

/// A folder of things that can be made again.
struct StoragePile {
  enum class Kind {
    workspaceBuildOutput,  ///< In a folder where an agent worked.
    derivedData,           ///< Of one of Xcode's projects.
    sessionTemp,           ///< What an agent's session wrote for itself.
  };

  Kind kind = {};
  std::string path = {};  ///< Tells piles apart.
  PileSize size = {};
  std::optional<Date> lastModified = {};
  /// What others than tools may have written in it, as `BuiltNames::other` has it. Then only people clear it.
  std::optional<std::string> otherFile = {};

  /// Nothing for a folder that is gone or shows another volume.
  static std::optional<StoragePile> of(Kind kind, const Path& folder);

  /// Largest first, those of unknown size at the end, and equals by their paths.
  static std::vector<StoragePile> sortedBySize(std::vector<StoragePile> piles);

  bool operator==(const StoragePile&) const = default;
};

/// How much build output lies in the folders where agents worked.
struct BuildOutputSurvey {
  std::vector<StoragePile> piles = {};  ///< Sorted by size.
  /// Searched in part, or not at all though they seem to be in a repository: more may be there.
  std::set<std::string> incompleteFolders = {};
  std::set<std::string> surveyedFolders = {};

  bool isComplete() const { return incompleteFolders.empty(); }
  bool operator==(const BuildOutputSurvey&) const = default;
};
