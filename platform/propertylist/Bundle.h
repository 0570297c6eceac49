#pragma once

#include <optional>
#include <string_view>

#include "foundation/Path.h"
#include "propertylist/PropertyList.h"

/// A folder that holds a program ("Name.app") or things that go with one ("Name.bundle"). Nothing is read
/// before it is asked for.
class Bundle {
 public:
  /// That of the running program; for a program without one, the folder that it lies in.
  static const Bundle& main();
  explicit Bundle(Path path) : path_(std::move(path)) {}

  const Path& path() const { return path_; }
  /// What the bundle says about itself in "Contents/Info.plist"; without that file, an empty value.
  PropertyList info() const;
  /// The program that it says it has.
  std::optional<Path> executable() const;

  /// The folder of its texts, pictures and sounds.
  Path resources() const;
  /// The form for one language ("zh-Hant") of a file there, when it has one.
  std::optional<Path> resource(std::string_view name, std::string_view language) const;

 private:
  Path path_;
};
