#pragma once

/// The desktop's own settings, where the user decides what programs may do.
class SystemSettings {
 public:
  enum class Page { fullDiskAccess, notifications, loginItems };

  /// Shows the page. False when the desktop doesn't have it, and then nothing has happened: this one has
  /// none of them, since it asks for no such permissions.
  static bool open(Page page);
};
