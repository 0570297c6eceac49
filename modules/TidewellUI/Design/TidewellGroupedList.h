#pragma once

#include <optional>
#include <string>

#include "views/View.h"

/// Rows on a common ground, with lines between them and a title above:
///
///     TidewellGroupedList{.title = "Folders",
///                         .rows = forEach(folders, &Folder::path, [](const Folder& folder) {
///                           return TidewellGroupedRow{.title = folder.name};
///                         })}
struct TidewellGroupedList {
  std::optional<std::string> title = {};
  /// For long lists: rows are made as they come into view. `forEachInView` spares their descriptions, too.
  bool isLazy = false;
  View rows;

  View body(ViewContext& context) const;
};
