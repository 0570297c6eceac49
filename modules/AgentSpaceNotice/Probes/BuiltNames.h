#pragma once

#include <map>
#include <optional>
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
  void missTheRest() {
    if (!isToolsOwn_ && !other_) other_.emplace();
  }

  /// The name of what may be people's; empty for what nobody has seen. Nothing when surely all is tools'.
  std::optional<std::string> other() const;
  bool areAllBuilt() const { return !other(); }

 private:
  Path folder_;
  bool isToolsOwn_;
  std::optional<std::string> other_ = {};
  int toolLevel_ = 0;  ///< That of the tool's folder that the walk is in; 0 outside of any.
  /// Programs that compilers' lists name, and others beside Cargo's lock.
  std::set<std::string> listed_ = {}, handedOut_ = {};
  std::map<std::string, size_t> programs_ = {};            ///< How many there are of each name.
  std::multiset<std::string, std::less<>> recorded_ = {};  ///< What tools made programs from.
};
