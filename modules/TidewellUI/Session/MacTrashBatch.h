#pragma once

#include <memory>

#include "CleanerCore/Model/CleanResult.h"

/// Things of a move that lie in the Trash. There can be many thousands, so whoever needs them shares this.
struct MacTrashBatch {
  std::vector<CleanedItem> items = {};
  std::int64_t bytes = 0;
  bool isBytesLowerBound = false;
  std::int64_t restorableCount = 0;

  /// Of what was moved, those that went to the Trash.
  static std::shared_ptr<const MacTrashBatch> of(const std::vector<CleanedItem>& moved);
};
