#pragma once

#include <functional>
#include <string>

#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Wording/TidewellCopy.h"

class Window;
struct MacTrashPurgeRequest;

/// The last question before things are deleted for good.
struct MacPermanentDeleteConfirmation {
  std::string title;
  std::string message;
  std::string cancelTitle;
  std::string deleteTitle;

  static MacPermanentDeleteConfirmation of(const MacTrashPurgeRequest& request, const TidewellCopy& copy);

  /// Asks in front of `window`, or in a window of its own without one. Only the button that says so runs
  /// `deleteItems`: Return and Escape cancel.
  void present(Window* window, const TidewellLook& look, std::function<void()> deleteItems) const;

  bool operator==(const MacPermanentDeleteConfirmation&) const = default;
};
