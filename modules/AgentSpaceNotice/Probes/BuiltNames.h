#pragma once

#include "foundation/FolderWalk.h"

/// Tells by names whether tools wrote all that a folder of build output holds. Git was told to leave it out,
/// so what people put there may lie nowhere else.
class BuiltNames {
 public:
  explicit BuiltNames(const Path& folder = Path());

  /// Is to be called for everything in the folder, in the order of a walk.
  void look(const FolderWalk::Entry& entry);
  /// The rest of the folder can't be looked at.
  void missTheRest() { hasFoundOthers_ |= isNamedByPeopleToo_; }

  /// Whether something in it isn't called as tools call theirs, or is a repository, in which people may work.
  bool haveFoundOthers() const { return hasFoundOthers_; }
  bool haveFoundOnlyOthers() const { return hasFoundOthers_ && !hasFoundBuilt_; }

 private:
  bool isNamedByPeopleToo_;
  bool hasFoundOthers_ = false, hasFoundBuilt_ = false;
  int toolLevel_ = 0;  ///< That of the tool's folder that the walk is in; 0 outside of any.
};
