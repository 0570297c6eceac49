#pragma once

#include "CleanerCore/Safety/DesktopUserData.h"
#include "CleanerCore/Safety/LinkedUserData.h"
#include "foundation/FileStatus.h"

/// The place in lower case. Rules that go by the names of folders look at its `components()`.
Path standardizedLowercasedPath(const Path& path);

/// Whether the place is or lies in something that is never looked into, offered or removed: keychains,
/// mail, messages, cloud storage, the containers of the system's own apps, media libraries, backups and
/// the disks of virtual machines. Goes by the names alone, in any letter case. `DesktopUserData` has what
/// belongs to this desktop, and `LinkedUserData` where links in such places lead.
bool isProtectedUserDataPath(const Path& path);

/// The same question for walks, where every item costs a look at its own name instead of its whole path:
///
///     const ProtectedUserDataTrail folder(path);
///     if (folder.below("Mail").isProtected()) …
class ProtectedUserDataTrail {
 public:
  explicit ProtectedUserDataTrail(const Path& path = {});
  /// The same place, where what is or holds a repository is protected if `areProtected`.
  ProtectedUserDataTrail withRepositories(bool areProtected) const;

  /// That of the item called `name` in this place.
  ProtectedUserDataTrail below(std::string_view name) const;
  bool isProtected() const {
    return isProtected_ || place_ == Place::cloudDocuments || desktop_.isProtected();
  }
  /// The same of the item that was found here.
  bool protects(const FileStatus& status) const {
    return isProtected() || isOfSomebodyElse(status) || isListenedTo(status)
           || (!status.isFolder() && desktop_.isOpenToFoldersOnly());
  }
  /// It's protected as a repository, or as something in one.
  bool isInRepository() const { return isInRepository_; }
  /// Among what may be caches, a running program listens to what is neither file nor folder.
  bool isListenedTo(const FileStatus& status) const {
    return status.kind == FileStatus::Kind::other && desktop_.isInUnknownCache();
  }
  /// Whether it's part of other people's programs, as a tool has installed them for some work.
  bool isInLibrary() const { return desktop_.isInLibrary(); }
  /// Whether something that lies directly in it may be protected by its name alone.
  bool mayHoldProtected() const { return desktop_.mayHoldProtected(); }
  /// Whether the rules know names somewhere below it.
  bool leadsToProtected() const { return place_ != Place::anywhere || desktop_.leadsToProtected(); }

 private:
  /// What the last names mean to the rules; all but the first lie in a "library" folder.
  enum class Place : unsigned char {
    anywhere,
    library,
    containers,
    groupContainers,
    applicationSupport,
    cloudDocuments,
  };
  Place placeBelow(std::string_view name) const;
  bool protects(std::string_view name) const;
  /// What other people own would end in this user's Trash, where they can't find it. What the system made
  /// here is the user's all the same.
  bool isOfSomebodyElse(const FileStatus& status) const { return status.owner != user_ && status.owner != 0; }

  DesktopUserDataTrail desktop_;
  const LinkedUserData* linked_ = &LinkedUserData::top();  ///< Null once off the ways to such places.
  Place place_ = Place::anywhere;
  bool isProtected_ = false;
  bool isInRepository_ = false;
  bool isInCloudTrash_ = false;
  bool protectsRepositories_ = false;
  std::uint32_t user_;
};
