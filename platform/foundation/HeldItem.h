#pragma once

#include <memory>

#include "foundation/Descriptor.h"
#include "foundation/FileStatus.h"

/// A name in a folder that is held open. It stays in that very folder, whatever is put in the way to it
/// meanwhile. Nothing need have the name.
class HeldPlace {
 public:
  /// Fails when a step of the way to the folder can't be taken, and names that step; with ELOOP when the
  /// step is a link.
  static std::expected<HeldPlace, FileError> at(const Path& path);

  /// Another name in the same folder.
  HeldPlace beside(std::string_view name) const;

  /// As it was when the folder was opened.
  const Path& path() const { return path_; }
  const char* name() const { return path_.c_str() + path_.bytes().size() - path_.name().size(); }
  int folder() const { return folder_->get(); }

  /// What has the name now; a link is a link.
  std::expected<FileStatus, FileError> status() const;

 private:
  HeldPlace(std::shared_ptr<const Descriptor> folder, Path path)
      : folder_(std::move(folder)), path_(std::move(path)) {}

  std::shared_ptr<const Descriptor> folder_;
  Path path_;
};

/// An item that is held on to, so that what was checked is what is moved or removed afterwards:
///
///     const auto item = HeldItem::at(path);
///     if (item && isUnwanted(item->status())) files::remove(*item);
///
/// Its name may go to another item at any time, but never its number, as long as this object lives.
class HeldItem {
 public:
  /// The item at `path` itself, which may be a link; fails when a link leads to its folder, as
  /// `HeldPlace::at` does.
  static std::expected<HeldItem, FileError> at(const Path& path);
  static std::expected<HeldItem, FileError> at(HeldPlace place);

  const HeldPlace& place() const { return place_; }
  const Path& path() const { return place_.path(); }
  const Descriptor& descriptor() const { return item_; }

  /// Of the item, wherever it is now.
  std::expected<FileStatus, FileError> status() const;
  /// Whether the item is what has the name of `place`.
  bool isAt(const HeldPlace& place) const;

 private:
  HeldItem(HeldPlace place, Descriptor item) : place_(std::move(place)), item_(std::move(item)) {}

  HeldPlace place_;
  Descriptor item_;
};
