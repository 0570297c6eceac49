#pragma once

#include <set>
#include <string>
#include <string_view>

#include "foundation/FolderNames.h"
#include "foundation/Path.h"

// Some things consist of several files whose names say nothing to people, and are lost without one of them:
// backups, encrypted folders, databases. Where files are offered one by one, these are left out.

/// Whether a folder in which all of these lie is such a thing, whatever it's called.
bool isWhole(const FolderNames& names);
/// Whether it is one, or one lies directly in it beside other things.
bool holdsWhole(const FolderNames& names);
/// Whether the folder is one or lies in one. The user's own, such as Downloads, are none.
bool isInWhole(const Path& folder);

/// The files among others in a folder that are nothing, or not the same, without another one.
class PiecesOfWholes {
 public:
  /// `names` are those of all that lies in the folder.
  explicit PiecesOfWholes(const FolderNames& names);

  bool hold(std::string_view name) const;

 private:
  std::set<std::string, std::less<>> withCompanions_;
};
