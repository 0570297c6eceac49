#pragma once

/// The desktop's own settings, where the user decides what programs may do.
class SystemSettings {
 public:
  enum class Page { fullDiskAccess, notifications };

  /// Whether there is such a page to show. What only leads there, or speaks of a permission that is given
  /// there, isn't shown without it. This desktop has none of them, since it asks for no such permissions.
  static bool has(Page page);
  /// Shows the page. False when there is none, and then nothing has happened.
  static bool open(Page page);
};
