#pragma once

#include <optional>
#include <set>
#include <string_view>
#include <vector>

#include "CleanerCore/Model/FolderIdentity.h"
#include "CleanerCore/Safety/ChildRules.h"
#include "CleanerCore/Safety/CleanupValidation.h"
#include "CleanerCore/Safety/TrashPlaces.h"

/// Which things a scan of certain folders could have offered, for the moment when they are cleaned up or put
/// back.
///
/// It's made together with the scan and remembers the folders themselves: one that was replaced since, or
/// that is a link by now, no longer counts. Of folders inside each other the innermost decides alone; where
/// several locations share a folder, any of them may admit an item.
class CleanupEligibilityPolicy {
 public:
  /// Folders in which nothing may be cleaned up are left out. `maximumDescendantItems` is the limit for
  /// locations without one of their own.
  explicit CleanupEligibilityPolicy(const std::vector<ScanLocation>& locations,
                                    std::int64_t maximumDescendantItems,
                                    std::optional<std::int64_t> maximumTraversalItems = {});

  /// Lets through what either of the two does. Folders that both know keep the rules of this one.
  void add(const CleanupEligibilityPolicy& other);

  /// How to look through the item at `path` before it's cleaned up; nothing when it may not be.
  std::optional<CleanupValidationOptions> validationOptions(const Path& path) const;
  bool isEligible(const Path& path) const { return validationOptions(path).has_value(); }
  /// The standardized paths of those that may be cleaned up.
  std::set<Path> eligiblePathKeys(const std::vector<Path>& paths) const;

  /// Whether something that came from `path` may go back there. The folder that was scanned may have been
  /// made anew since; whoever puts things back asks whose it is.
  bool allowsRestore(const Path& path) const;
  /// Whether the folder in which a scan found `path` has gone, or is another one by now. Then nobody can say
  /// what became of the things in it.
  bool hasLostFolderOf(const Path& path) const;

 private:
  struct Root {
    Path path;
    FolderIdentity identity;
    CleanupValidationOptions validationOptions;
    ChildRules children;

    bool operator==(const Root&) const = default;
    /// Whether it's still the folder that was scanned.
    bool isLive() const { return rootIdentity(path) == identity; }
    bool takesBack() const { return rootIdentity(path).has_value(); }
    /// The name in this folder under which `item` lies.
    std::string childHolding(const Path& item) const;
    /// Whether that name is one that counts here.
    bool admits(const Path& item) const { return children.admitName(childHolding(item)); }
    /// Whether, where only certain files count, it's really a file.
    bool isFileIfNeeded(const Path& item) const;
  };

  static std::optional<FolderIdentity> rootIdentity(const Path& path);
  /// The root that decides about `path`, if it admits it.
  template <class IsLive>
  const Root* find(const Path& path, IsLive isLive) const;

  bool isProtected(const Path& path) const;

  std::vector<Root> roots_;
  TrashPlaces trashes_;
};
