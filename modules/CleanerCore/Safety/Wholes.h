#pragma once

#include <set>
#include <string>
#include <string_view>

#include "foundation/FolderWalk.h"

// Some things consist of several files whose names say nothing to people, and are lost without one of them:
// backups, encrypted folders, databases. Where files are offered one by one, these are left out.

/// Whether a folder in which all of these lie is such a thing, whatever it's called.
bool isWhole(const FolderNames& names);
/// Whether a file of a megabyte or more is one by itself: a mailbox, an encrypted disk or that of a virtual
/// machine. People call them as they like, so where the name leaves it open, the first bytes tell.
bool isWhole(const FolderWalk::Entry& file);
/// Whether it is one, or one lies directly in it beside other things.
bool holdsWhole(const FolderNames& names);
/// Whether the folder is one or lies in one. The user's own, such as Downloads, are none.
bool isInWhole(const Path& folder);

/// The files among others in a folder that are nothing, or not the same, without another one, or without
/// which others can't be opened.
class PiecesOfWholes {
 public:
  /// `itemAmongThem` is any of them.
  explicit PiecesOfWholes(const FolderWalk::Entry& itemAmongThem);

  /// By its name alone.
  bool hold(std::string_view name) const;
  /// By its size and what it holds. Some have to be read for that, so ask it only of what would be offered.
  bool holdForItsContent(const FolderWalk::Entry& file) const;

 private:
  std::set<std::string> withCompanions_;  ///< In lower case.
  bool areNamedByProgram_ = false;
};

/// Whether people or programs work in a folder in which these lie, and so in all below: a clone, sources, an
/// environment, books that a program has sorted. Files need each other there as well, though people may do
/// without a large one. So only those are offered, and nothing as a mere copy of something elsewhere.
bool isWorkplace(const FolderNames& names);
