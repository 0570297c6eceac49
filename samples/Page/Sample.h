#pragma once

#include <functional>
#include <optional>
#include <string>

#include "TidewellUI/Language/AppLanguage.h"
#include "views/Geometry.h"
#include "views/View.h"

/// One state of one screen, with the name that it has in the gallery, in its pictures and in tests:
///
///     std::vector<Sample> trashSamples() {
///       return {{"Trash, empty", [](AppLanguage language) { return trashPage(emptyTrash, language); }}, …
struct Sample {
  std::string name;
  std::function<View(AppLanguage)> content;
  /// That of the pane in which the screen stands. Without it, the content takes the height that it needs.
  std::optional<Size> size = {};

  /// The detail pane of the dashboard in its smallest window, with the margins around the page.
  static constexpr Size smallPane = {824, 700};
};
