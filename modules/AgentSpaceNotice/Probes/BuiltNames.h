#pragma once

#include <map>
#include <set>
#include <string>

#include "foundation/FolderWalk.h"

/// Tells by names whether tools wrote all that a folder of build output holds. Git was told to leave it out,
/// so what people put there may lie nowhere else.
class BuiltNames {
 public:
  explicit BuiltNames(const Path& folder = Path());

  /// Is to be called for everything in the folder, in the order of a walk.
  void look(const FolderWalk::Entry& entry);
  /// The rest of the folder can't be looked at.
  void missTheRest() { hasFoundOthers_ |= !isToolsOwn_; }

  /// Whether surely nothing there is people's.
  bool areAllBuilt() const;

 private:
  Path folder_;
  bool isToolsOwn_;
  bool hasFoundOthers_ = false;
  int toolLevel_ = 0;  ///< That of the tool's folder that the walk is in; 0 outside of any.
  std::map<std::string, size_t> programs_ = {};            ///< How many there are of each name.
  std::multiset<std::string, std::less<>> recorded_ = {};  ///< What tools made programs from.
};
