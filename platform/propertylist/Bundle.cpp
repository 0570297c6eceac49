#include "propertylist/Bundle.h"

#include "foundation/CurrentProcess.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"

const Bundle& Bundle::main() {
  static const Bundle bundle = [] {
    const Path folder = CurrentProcess::program().parent();
    const bool isInBundle = folder.parent().name() == "Contents";
    return Bundle(isInBundle ? folder.parent().parent() : folder);
  }();
  return bundle;
}

PropertyList Bundle::info() const {
  constexpr std::uint64_t largestFile = 1 << 20;
  const auto bytes = files::read(path_ / "Contents" / "Info.plist", largestFile);
  return bytes ? PropertyList::parse(*bytes).value_or(PropertyList()) : PropertyList();
}

std::optional<Path> Bundle::executable() const {
  const PropertyList info = this->info();
  const PropertyList* name = info.member("CFBundleExecutable");
  if (!name || !name->text()) return std::nullopt;
  return path_ / "Contents" / "MacOS" / *name->text();
}

Path Bundle::resources() const {
  const Path contents = path_ / "Contents";
  return itemExists(contents) ? contents / "Resources" : path_;
}

std::optional<Path> Bundle::resource(std::string_view name, std::string_view language) const {
  const Path file = resources() / (std::string(language) + ".lproj") / name;
  if (!itemExists(file)) return std::nullopt;
  return file;
}
