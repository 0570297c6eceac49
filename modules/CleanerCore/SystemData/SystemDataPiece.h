#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "CleanerCore/SystemData/SystemDataPieceKind.h"
#include "foundation/Volume.h"

/// How large something is, as far as that is known.
struct SystemDataMeasurement {
  enum class Kind {
    exact,           ///< Everything was read to its end.
    atLeast,         ///< Something was left out: a part could not be read, was held back or was too much.
    unknown,         ///< It's there, but nothing of it could be read.
    absent,          ///< There is no such thing here.
    notMeasuredYet,  ///< It may belong to other apps, and the user has not allowed a look yet.
  };
  using enum Kind;

  Kind kind = unknown;
  std::int64_t bytes = 0;  ///< Only with `exact` and `atLeast`.

  bool operator==(const SystemDataMeasurement&) const = default;
};

/// A part of a piece that people know by its name.
struct SystemDataChild {
  std::string name;
  SystemDataMeasurement measurement;

  bool operator==(const SystemDataChild&) const = default;
};

/// One piece as it was measured. Its roots are the folders that it is made of.
struct SystemDataPiece {
  SystemDataPieceKind kind = {};
  SystemDataMeasurement measurement = {};
  SystemDataAction action = {};
  /// The largest of what lies directly in its roots, for the kinds whose folders tell people something.
  std::vector<SystemDataChild> largestChildren = {};
  std::int64_t unreadableRootCount = 0;
  std::int64_t symlinkedRootCount = 0;  ///< Not read, since a link could lead anywhere.
  bool skippedProtectedContent = false;
  /// Some of its files have a name in an earlier piece, too, and count only there.
  bool hasFilesCountedElsewhere = false;
  std::int64_t deferredOtherAppDataRootCount = 0;  ///< Not looked at without the user's consent.
  /// Each root that was read, called "~/Library/Caches" or by its whole path.
  std::vector<SystemDataChild> rootMeasurements = {};

  bool operator==(const SystemDataPiece&) const = default;
};

struct SystemDataBreakdown {
  std::vector<SystemDataPiece> pieces;
  VolumeSpace disks = {};  ///< Those that the pieces lie on, together.

  bool operator==(const SystemDataBreakdown&) const = default;
};
