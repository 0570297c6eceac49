/*
 * Turns scan locations into roots that remember which folder they were, and later judges paths by
 * them. A question about a path first finds the innermost root around it, then asks that root's
 * rules about the direct child in which the path lies. Cleaning up also needs the same folder to
 * be there still, and a real file where extensions count; putting back needs just some folder at
 * that path.
 */
#include "CleanerCore/Safety/CleanupEligibilityPolicy.h"

#include <algorithm>
#include <functional>
#include <limits>

#include "CleanerCore/Safety/ProtectedUserData.h"
#include "CleanerCore/Safety/SafePathPolicy.h"
#include "foundation/FileStatus.h"

namespace {

/// Those that don't count are looked at as well, so there may be many more.
std::int64_t traversalLimitFor(std::int64_t descendants) {
  // 1000 gives 4000. Above a quarter of the largest number the product would overflow, so the
  // largest itself is used.
  constexpr std::int64_t largest = std::numeric_limits<std::int64_t>::max();
  return descendants > largest / 4 ? largest : 4 * descendants;
}

}  // namespace

CleanupEligibilityPolicy::CleanupEligibilityPolicy(const std::vector<ScanLocation>& locations,
                                                   std::int64_t maximumDescendantItems,
                                                   std::optional<std::int64_t> maximumTraversalItems) {
  const std::int64_t descendants = std::max<std::int64_t>(maximumDescendantItems, 1);
  // Never below the descendants, or the walk would end before their own limit could be reached.
  const std::int64_t traversal =
      std::max(maximumTraversalItems.value_or(traversalLimitFor(descendants)), descendants);
  const Path home = HostFolders().home();
  const std::set<Path> criticalPathKeys = SafePathPolicy::criticalPathKeys();

  for (const ScanLocation& location : locations) {
    if (!SafePathPolicy::isAcceptableRoot(location, home, criticalPathKeys)) continue;
    const Path path = location.rootURL.standardized();
    const auto identity = rootIdentity(path);
    // Without an identity nothing could show later that the folder is still the same.
    if (!identity) continue;
    CleanupValidationOptions options = {.includesHiddenFiles = location.includesHiddenFiles,
                                        .includesPackageDescendants = location.includesPackageDescendants,
                                        .protectsRepositories = location.protectsRepositories,
                                        .maximumDescendantItems = descendants,
                                        .maximumTraversalItems = traversal};
    if (location.maximumInventoryItems) {
      options.maximumDescendantItems = std::max<std::int64_t>(*location.maximumInventoryItems, 1);
      // A location's own limit can raise this one but not lower it: with 4000 in general, a limit
      // of 10 leaves 4000, and 5000 makes it 20000.
      options.maximumTraversalItems = std::max(traversalLimitFor(options.maximumDescendantItems), traversal);
    }
    roots_.push_back({path, *identity, options, ChildRules(location)});
  }
}

void CleanupEligibilityPolicy::add(const CleanupEligibilityPolicy& other) {
  // Appended at the end, because `find` prefers the earlier of two roots with the same path if
  // both admit the item.
  for (const Root& root : other.roots_)
    if (std::ranges::find(roots_, root) == roots_.end()) roots_.push_back(root);
}

std::optional<CleanupValidationOptions> CleanupEligibilityPolicy::validationOptions(const Path& path) const {
  if (isProtected(path)) return std::nullopt;
  const Path key = path.standardized();
  const Root* root = find(key, &Root::isLive);
  // `find` judged the name only; whether a regular file bears it takes a look at the disk.
  if (!root || !root->isFileIfNeeded(key)) return std::nullopt;
  return root->validationOptions;
}

std::set<Path> CleanupEligibilityPolicy::eligiblePathKeys(const std::vector<Path>& paths) const {
  // Asked once for all paths.
  std::set<const Root*> live;
  // The pointers stay valid since `roots_` doesn't change during the call.
  for (const Root& root : roots_)
    if (root.isLive()) live.insert(&root);

  std::set<Path> keys;
  for (const Path& path : paths) {
    if (isProtected(path)) continue;
    Path key = path.standardized();
    const Root* root = find(key, [&](const Root& each) { return live.contains(&each); });
    if (root && root->isFileIfNeeded(key)) keys.insert(std::move(key));
  }
  return keys;
}

bool CleanupEligibilityPolicy::allowsRestore(const Path& path) const {
  // No test for a regular file here, as the item isn't at its old place yet.
  return !isProtected(path) && find(path.standardized(), &Root::takesBack);
}

bool CleanupEligibilityPolicy::hasLostFolderOf(const Path& path) const {
  // Lets every root pass, so that one whose folder is gone is found too and can be tested
  // afterwards.
  const Root* root = find(path.standardized(), [](const Root&) { return true; });
  return root && !root->isLive();
}

template <class IsLive>
const CleanupEligibilityPolicy::Root* CleanupEligibilityPolicy::find(const Path& path, IsLive isLive) const {
  const Root* innermost = nullptr;
  for (const Root& root : roots_) {
    // For /a/b/c with roots /a and /a/b, the latter decides, wherever it stands in the list. If it
    // refuses c, /a isn't asked; only another root at /a/b can still admit it.
    const bool decides = !innermost || innermost->path.strictlyHolds(root.path)
                         || (innermost->path == root.path && !innermost->admits(path));
    // The disk is asked last, only for roots that could win.
    if (decides && root.path.strictlyHolds(path) && std::invoke(isLive, root)) innermost = &root;
  }
  return innermost && innermost->admits(path) ? innermost : nullptr;
}

bool CleanupEligibilityPolicy::isProtected(const Path& path) const {
  return isProtectedUserDataPath(path) || trashes_.touch(path);
}

std::optional<FolderIdentity> CleanupEligibilityPolicy::rootIdentity(const Path& path) {
  const auto status = FileStatus::of(path);
  if (!status || !status->isFolder()) return std::nullopt;
  return FolderIdentity::of(*status);
}

std::string CleanupEligibilityPolicy::Root::childHolding(const Path& item) const {
  // For the root /a, both /a/b and /a/b/c/d give b.
  const std::string_view way = path.relativeName(item).value_or("");
  return std::string(way.substr(0, way.find('/')));
}

bool CleanupEligibilityPolicy::Root::isFileIfNeeded(const Path& item) const {
  return includedExtensionChildIsRegularFile(path / childHolding(item), children.includedExtensions);
}
