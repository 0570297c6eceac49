#pragma once

#include <vector>

#include "CleanerCore/SystemData/SystemDataPieceKind.h"
#include "foundation/Path.h"

/// What one piece consists of. None of its folders need exist.
struct SystemDataPieceDefinition {
  SystemDataPieceKind kind = {};
  std::vector<Path> roots = {};
  /// Folders inside the roots that another piece measures.
  std::vector<Path> excludedSubpaths = {};
  SystemDataAction action = {};
  /// Those of the roots that hold the data of other apps.
  std::vector<Path> otherAppDataRoots = {};

  /// One for each kind, in their order.
  static std::vector<SystemDataPieceDefinition> definitions(const Path& homeDirectory,
                                                            const Path& systemRoot);

  bool operator==(const SystemDataPieceDefinition&) const = default;
};
