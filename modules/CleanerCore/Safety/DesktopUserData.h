#pragma once

#include <cstddef>
#include <string_view>

/// What is never looked into, offered or removed because it holds people's data on this desktop: keys,
/// mail, browser profiles, virtual machines, and what programs keep among the caches that is none.
///
/// Says so for one place after the other on the way down from "/".
class DesktopUserDataTrail {
 public:
  DesktopUserDataTrail();

  /// That of the item called `name`, in lower case, in this place.
  DesktopUserDataTrail below(std::string_view name) const;

  bool isProtected() const { return isProtected_; }
  /// Whether all that isn't a folder is protected here: only folders are on the way to something open.
  bool isOpenToFoldersOnly() const;
  /// Whether something that lies directly in it may be protected by its name.
  bool mayHoldProtected() const;
  /// Whether names mean something further down that mean nothing elsewhere.
  bool leadsToProtected() const;
  /// Whether it lies in a cache folder, in something of which nobody knows that it is a cache.
  bool isInUnknownCache() const { return levelsInUnknownCache_ > 0; }
  /// Whether it's part of other people's programs, as a tool has installed them for some work.
  bool isInLibrary() const { return isInLibrary_; }

 private:
  struct Place;
  struct Places;

  const Place* place_;
  const Place* fixedPlace_;        ///< Among those with a whole path; null once off their ways.
  size_t stepsToMovedCaches_ = 0;  ///< How much of the way to a cache folder that was moved lies behind.
  bool isProtected_ = false;
  int levelsInUnknownCache_ = 0;
  bool isInLibrary_ = false;
};
