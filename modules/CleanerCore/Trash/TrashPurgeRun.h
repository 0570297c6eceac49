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
  /// Called again and again within a large one, by several threads side by side, with the number of files
  /// that have gone since.
  std::function<void(std::int64_t count)> noteFiles = [](std::int64_t) {};

  TrashPurgeResult run(const std::vector<TrashItem>& items);
};
