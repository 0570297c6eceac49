#pragma once

#include <functional>
#include <optional>
#include <string>

#include "CleanerCore/Model/StorageScanProgress.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// Stops what goes on. It comes up close to what has begun that, so it is off at first.
View cancelOperationButton(const TidewellCopy& copy, std::function<void()> onCancel);

/// Fills a page while something goes on whose end isn't known.
struct OperationProgressView {
  std::string title;
  TidewellCopy copy;
  std::function<void()> onCancel;
  std::optional<Path> place = {};        ///< What is being looked at.
  std::optional<std::string> note = {};  ///< Why it takes longer.

  View body(ViewContext& context) const;
};

/// Fills the page of a group while a check goes on that was begun there. Its second half has no numbers:
/// their room stays empty, so that nothing moves.
struct ScanProgressView {
  std::optional<StorageScanProgress> progress;
  TidewellCopy copy;
  std::function<void()> onCancel;
  std::optional<Path> place = {};  ///< What is being looked at.

  View body(ViewContext& context) const;
};

/// How far a check is, as notes on its card. Its second half, the search for large and equal files, has no
/// numbers.
struct MacCheckScanningDetails {
  std::optional<StorageScanProgress> progress = {};
  TidewellCopy copy;
  std::optional<Path> place = {};  ///< What is being looked at. It moves on while the numbers stand still.

  View body(ViewContext& context) const;
};

/// "42%".
std::string percentText(const StorageScanProgress& progress);
