#include "AgentSpaceNotice/Probes/RepositoryPlaces.h"

#include "foundation/Files.h"
#include "foundation/Parts.h"

namespace {

constexpr std::uint64_t largestFile = 64 << 10;

Path placeSeenFrom(const Path& folder, std::string_view place) {
  return (place.starts_with('/') ? Path(std::string(place)) : folder / place).standardized();
}

}  // namespace

std::optional<Path> repositoryBehind(const Path& gitFile) {
  constexpr std::string_view start = "gitdir: ";
  const std::string text = files::read(gitFile, largestFile).value_or("");
  if (!text.starts_with(start)) return std::nullopt;
  return placeSeenFrom(gitFile.parent(),
                       std::string_view(text).substr(start.size(), text.find('\n') - start.size()));
}

std::vector<Path> lendersTo(const Path& objects) {
  const std::string lines = files::read(objects / "info/alternates", largestFile).value_or("");
  std::vector<Path> lenders;
  for (const std::string_view line : partsOf(lines, "\n")) lenders.push_back(placeSeenFrom(objects, line));
  return lenders;
}
