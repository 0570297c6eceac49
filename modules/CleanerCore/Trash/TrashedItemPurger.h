#pragma once

#include <functional>
#include <set>

#include "CleanerCore/Model/TrashPurgeResult.h"
#include "CleanerCore/Trash/TrashContents.h"
#include "CleanerCore/Trash/TrashTreeRemover.h"
#include "foundation/Trash.h"

/// Deletes one item after the other from the Trash for good, on whatever volume they lie there. Made for one
/// run and not kept.
///
/// It takes only the very item that was measured or recorded, unchanged, and only where it lies directly in a
/// Trash of this user. No link is followed, nothing mounted inside is touched, and nothing that lies
/// elsewhere, or is moved out of the item meanwhile, goes with it.
class TrashedItemPurger {
 public:
  /// What happens to an item that is itself a link; where it leads to is never touched.
  enum class SymbolicLinkHandling { refuse, removeLinkItself };

  enum class Outcome {
    failed,
    purged,                  ///< Gone, and its note as well.
    missing,                 ///< There was nothing of its name.
    identityChanged,         ///< Another item has its name now, or it was changed.
    notAPurgeableTrashItem,  ///< It doesn't lie in a Trash that may be used, or it's a link to be refused.
  };

  struct Report {
    Outcome outcome = Outcome::failed;
    std::string reason = {};  ///< Of a failure, without any path.
    /// Of what lies there after a failure: with it the rest can be deleted later.
    std::optional<FileResourceIdentity> remainingIdentity = {};
    bool isPartlyDeleted = false;
    std::optional<TrashRemovalInterruption> interruption = {};
    ItemCause cause = {};  ///< Of a failure.

    bool operator==(const Report&) const = default;
  };

  /// With `expectedHome`, the home folder's Trash must still be the one that was measured.
  explicit TrashedItemPurger(SymbolicLinkHandling symbolicLinks,
                             std::optional<FolderIdentity> expectedHome = {})
      : symbolicLinks_(symbolicLinks), expectedHome_(expectedHome) {}

  /// The home folder's Trash; one that doesn't exist yet has no numbers. Fails with the reason when it can't
  /// be opened.
  static std::expected<FolderIdentity, std::string> rootAccess();

  /// `remover` empties folders. What is left when it's asked to stop stays in its place.
  Report purge(const TrashItem& item, const TrashTreeRemover& remover = TrashTreeRemover());

 private:
  Report purgeIfThere(const TrashItem& item, const TrashTreeRemover& remover);

  SymbolicLinkHandling symbolicLinks_;
  std::optional<FolderIdentity> expectedHome_;
  Trash home_ = Trash::ofHome();
  std::set<Path> tidiedTrashes_;
};
