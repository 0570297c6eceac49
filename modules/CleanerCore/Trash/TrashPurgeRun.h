#pragma once

#include "CleanerCore/Trash/TrashedItemPurger.h"

/// Deletes one item from the Trash after the other.
///
///     const TrashedItemPurger purger(TrashedItemPurger::SymbolicLinkHandling::removeLinkItself,
///                                    contents.rootIdentity);
///     const TrashPurgeResult result =
///         TrashPurgeRun{purger, isStopRequested, showProgress}.run(contents.items);
///
/// What fails is left, and the rest goes on.
struct TrashPurgeRun {
  TrashedItemPurger purger;
  /// Asked before each item and again and again within a large one; once it says so, the run ends there.
  std::function<bool()> shouldStop;
  std::function<void(std::int64_t done, std::int64_t total)> progress;  ///< Called after each item.

  TrashPurgeResult run(const std::vector<TrashItem>& items);
};
